/** `WalletService`: the chain, the wallet's transactions and their notifications, and sending. */
import { status } from "@grpc/grpc-js";
import { MAINNET } from "#app/constants/quelmont.ts";
import { rawHashToHex, rawToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import type { ConstructTransactionRequest_OutputDestination, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { ConstructTransactionRequest_OutputSelectionAlgorithm } from "#proto/gen/walletrpc_pb.ts";
import { addressScript, output, serialize } from "#simnet/chain/build.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { blockDetails, transactionDetails } from "../details.ts";
import { encodeBlock } from "../encode.ts";
import { heights } from "../range.ts";
import type { Session } from "../session.ts";
import { asDraft, construct, newScript, sign, spendableCoins } from "../spending.ts";
import type { Event } from "../wallet.ts";
import { readTransaction } from "./others.ts";

const NETWORKS = { mainnet: 3652452601, testnet: 2979310197 };

/** The number of blocks between two progress reports of a rescan. */
const RESCAN_STEP = 2000;

export const transactionFunctions = (session: Session) => {
  const { network } = session;

  // A script in the request takes precedence over the address. The address is converted only if
  // the script is empty, and a bad one is reported as an invalid argument.
  const scriptOf = ({ address, script }: ConstructTransactionRequest_OutputDestination): Uint8Array => {
    if (script.length > 0) return script;
    try {
      return addressScript(address, network.params);
    } catch (error) {
      throw new Failure((error as Error).message, status.INVALID_ARGUMENT);
    }
  };

  const publish = async (bytes: Uint8Array): Promise<string> => {
    // Called for its check alone. It stands outside the `try`, so that malformed bytes are
    // reported as an invalid argument and not as a rejection by the network.
    readTransaction(bytes);
    try {
      // The `await` is needed: without it the promise would leave the `try` before it is rejected,
      // and the `catch` would not add its text.
      return await network.ask("publish", rawToHex(bytes));
    } catch (error) {
      throw new Failure(`transaction rejected by network: ${(error as Error).message}`, status.FAILED_PRECONDITION);
    }
  };

  return {
    bestBlock: () => {
      // The wallet's height and not the chain's tip, as the wallet may be behind until it has
      // synchronised.
      const { height } = session.wallet;
      return { height, hash: strHashToRaw(network.chain.blocks[height].hash) };
    },
    // Every network other than the main one reports the number of the test network.
    network: () => ({ activeNetwork: NETWORKS[network.name === MAINNET ? "mainnet" : "testnet"] }),
    getPeerInfo: () => {
      const { height } = session.wallet;
      const peer = { addrLocal: "127.0.0.1", services: "full node", version: 11, subVer: "/vava:2.1.0/" };
      const addresses = ["127.0.0.1:19108", "127.0.0.1:19109", "127.0.0.1:19110"];
      return { peerInfo: addresses.map((addr, id) => ({ ...peer, id, addr, startingHeight: BigInt(height) })) };
    },
    loadActiveDataFilters: () => {
      void session.wallet;
    },
    discoverUsage: ({ gapLimit }) => {
      const { wallet } = session;
      // The limit can only grow: a request for 10 leaves a limit of 20 as it is. The order of the
      // steps matters: the accounts are added to the book again under the new limit, and only then
      // can the rescan take the additional addresses into account.
      wallet.book.gapLimit = Math.max(gapLimit, wallet.book.gapLimit);
      for (const account of wallet.record.accounts) wallet.book.addAccount(account);
      wallet.rescan();
    },
    rescan: async ({ beginHeight, beginHash }, { send, signal }) => {
      const { wallet } = session;
      // The hash takes precedence over the height. An unknown hash gives `undefined` and is
      // refused below, as is a height beyond the wallet's own.
      const begin = beginHash.length > 0 ? network.chain.blockByHash(rawHashToHex(beginHash))?.height : beginHeight;
      if (begin === undefined || begin < 0 || begin > wallet.height) {
        throw new Failure("block to begin with is not in the main chain", status.NOT_FOUND);
      }
      // The rescan is complete before the first report and does not depend on `begin`, which only
      // determines the reported progress.
      wallet.rescan();
      // From 1000 in a wallet at height 4500, the reports are 3000 and 4500. If `begin` is the
      // wallet's height already, the stream ends without a report.
      for (let through = begin; !signal.aborted && through < wallet.height; ) {
        through = Math.min(through + RESCAN_STEP, wallet.height);
        await send({ rescannedThrough: through });
      }
    },

    getTransactions: async (request, { send, signal }) => {
      const { wallet } = session;
      const range = heights(network.chain, wallet.height, request);
      // All unmined transactions go into one message, and none is sent if there are none. They do
      // not count towards the target.
      const unmined = (): Promise<void> => {
        const transactions = wallet.history.unmined();
        return transactions.length > 0
          ? send({ unminedTransactions: transactions.map(transactionDetails) })
          : Promise.resolve();
      };
      let count = 0;
      if (range.unmined === "first") await unmined();
      for (const height of range.blocks) {
        const held = wallet.history.at(height).length;
        // Blocks without transactions of the wallet send nothing and can not reach the target.
        if (held === 0) continue;
        await send(encodeBlock(wallet, height));
        count += held;
        // Blocks are sent whole: with a target of 10 and blocks that hold 6 and 7 transactions,
        // the caller gets 13. A target of 0 sends the whole range.
        if (signal.aborted || (request.targetTransactionCount > 0 && count >= request.targetTransactionCount)) return;
      }
      if (range.unmined === "last") await unmined();
    },
    getTransaction: ({ transactionHash }) => {
      const { history, height } = session.wallet;
      const transaction = history.transactions.get(rawHashToHex(transactionHash));
      if (!transaction) throw new Failure("item does not exist", status.NOT_FOUND);
      // Not found for an unmined transaction, whose height is negative; `blockHash` is then unset.
      const block = network.chain.blocks[transaction.chain.height];
      return {
        transaction: transactionDetails(transaction),
        confirmations: history.confirmations(transaction.chain, height),
        blockHash: block && strHashToRaw(block.hash),
      };
    },
    unspentOutputs: async ({ account, targetAmount, requiredConfirmations }, { send }) => {
      let sum = 0n;
      for (const { transaction, index, value } of spendableCoins(session.wallet, account, requiredConfirmations)) {
        // Checked before a coin is sent, so the coin that reaches the target is still included:
        // for a target of 100 and coins of 60, 50 and 30, the first two are sent. A target of 0
        // sends them all.
        if (sum >= targetAmount && targetAmount > 0n) return;
        await send({ transactionHash: strHashToRaw(transaction.hash), outputIndex: index, amount: BigInt(value) });
        sum += BigInt(value);
      }
    },
    transactionNotifications: async (_request, { send, signal }) => {
      const { wallet } = session;
      const notify = (event: Event): void => {
        if (event.type === "account") return;
        // Each message carries the complete list of unmined hashes as it is after the event, not
        // just the changes.
        const unminedTransactionHashes = wallet.history.unmined().map(({ chain }) => strHashToRaw(chain.hash));
        if (event.type === "attached") {
          void send({ attachedBlocks: [blockDetails(wallet, event.height)], unminedTransactionHashes });
        } else if (event.type === "unmined") {
          void send({ unminedTransactions: [transactionDetails(event.transaction)], unminedTransactionHashes });
        } else {
          // What remains is a detached block. Its header is built from the event itself, since the
          // chain can no longer be asked for that block by its height.
          const { height, timestamp } = event;
          const hash = strHashToRaw(event.hash);
          const header = { hash, height, prevBlock: strHashToRaw(event.previousHash), timestamp: BigInt(timestamp) };
          void send({ detachedBlocks: [hash], detachedBlockHeaders: [header], unminedTransactionHashes });
        }
      };
      // `wallet.on` runs at once, while the argument of `finally` is evaluated, so events are
      // received from the start. What it returns ends the subscription when the stream closes.
      await session.staysOpen(signal).finally(wallet.on(notify));
    },

    constructTransaction: (request) => {
      const { wallet } = session;
      const { sourceAccount, requiredConfirmations, feePerKb, changeDestination } = request;
      const all = request.outputSelectionAlgorithm === ConstructTransactionRequest_OutputSelectionAlgorithm.ALL;
      // Each output needs a destination and an amount above 0; one bad output refuses the whole
      // request.
      const outputs = request.nonChangeOutputs.map(({ destination, amount }) => {
        if (amount <= 0n || !destination) {
          throw new Failure("output amount must be positive and have a destination", status.INVALID_ARGUMENT);
        }
        return output(Number(amount), scriptOf(destination));
      });
      // No outputs are allowed only when all coins are spent, as everything can then go to the
      // change.
      if (outputs.length === 0 && !all) throw new Failure("transaction has no outputs", status.INVALID_ARGUMENT);
      const change = changeDestination && scriptOf(changeDestination);
      // `changeScript` is a function so that a new script on branch 1 is requested only if
      // `construct` calls for it and the caller named no destination. A fee rate of 0 is passed as
      // `undefined`, which leaves the rate to `construct`.
      const made = construct({
        coins: spendableCoins(wallet, sourceAccount, requiredConfirmations),
        outputs,
        changeScript: () => change ?? newScript(wallet, sourceAccount, 1, false),
        changeScriptSize: change?.length,
        all,
        feePerKb: feePerKb || undefined,
      });
      return {
        unsignedTransaction: serialize(made.transaction),
        totalPreviousOutputAmount: BigInt(made.inputAtoms),
        totalOutputAmount: BigInt(made.outputAtoms),
        estimatedSignedSize: made.signedSize,
        changeIndex: made.changeIndex,
      };
    },
    signTransaction: ({ serializedTransaction, passphrase }) => {
      const transaction = asDraft(session.wallet, readTransaction(serializedTransaction));
      // Signs the draft in place, which is why `transaction` is serialized afterwards. Inputs that
      // could not be signed are reported by index, so the caller has to check that list before
      // publishing.
      const unsignedInputIndexes = sign(session.wallet, transaction, session.wallet.currentPassphrase(passphrase));
      return { transaction: serialize(transaction), unsignedInputIndexes };
    },
    publishTransaction: async ({ signedTransaction }) => {
      void session.wallet;
      return { transactionHash: strHashToRaw(await publish(signedTransaction)) };
    },
    publishUnminedTransactions: async () => {
      // One after another; the first rejection ends the call, and the remaining transactions are
      // not sent.
      for (const { chain } of session.wallet.history.unmined()) await publish(chain.raw);
    },
    abandonTransaction: async ({ transactionHash }) => {
      const { history } = session.wallet;
      const transaction = history.transactions.get(rawHashToHex(transactionHash));
      if (!transaction) throw new Failure("item does not exist", status.NOT_FOUND);
      // Mined transactions have a height of 0 or more, unmined ones a negative height.
      if (transaction.chain.height >= 0) {
        throw new Failure("transaction is mined and can not be abandoned", status.INVALID_ARGUMENT);
      }
      // The network is asked to drop the transaction; the wallet's history is not changed here.
      await network.ask("drop", transaction.chain.hash);
    },
  } satisfies Partial<Functions<typeof WalletService>>;
};
