/** Creates, opens, closes and synchronises the wallet. */

import { setTimeout as pause } from "node:timers/promises";
import type { MessageInitShape } from "@bufbuild/protobuf";
import { status } from "@grpc/grpc-js";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { SpvSyncResponseSchema, WalletLoaderService } from "#proto/gen/walletrpc_pb.ts";
import { SyncNotificationType as Type } from "#proto/gen/walletrpc_pb.ts";
import { payToKey } from "#simnet/chain/build.ts";
import { hash160, readExtendedKey } from "#simnet/chain/keys.ts";
import type { Functions, Sender } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { hashKey } from "../addressBook.ts";
import { payeeOf } from "../history.ts";
import { probeNode } from "../node.ts";
import type { Session } from "../session.ts";
import type { NewWallet } from "../wallet.ts";
import { createRecord, openRecord, Wallet } from "../wallet.ts";

/** The coins that each new wallet receives, enough to buy several tickets. */
const FIRST_PAYMENT = [300, 120.5, 75.25, 4.25].map((coins) => coins * UNIT_DIVISOR);

/** The delay between two notifications, so that the progress is visible. */
const STEP_MS = 15;

/** Both synchronisation streams send the same notifications. */
type Notification = Omit<MessageInitShape<typeof SpvSyncResponseSchema>, "$typeName" | "$unknown">;

/**
 * The handlers share one session. `createWallet` and `createWatchingOnlyWallet` end in `create`,
 * both synchronisation streams end in `synchronise`, and the handlers read `session.wallet` at the
 * time of the call, because another wallet may have been opened since.
 */
export const loaderFunctions = (session: Session): Functions<typeof WalletLoaderService> => {
  const { network, options } = session;

  // Both checks come before anything is written, so neither an open wallet nor one already stored
  // in `session.file` is replaced. A watching-only wallet comes here with an empty private
  // passphrase.
  const create = async (wallet: NewWallet, privatePassphrase: Uint8Array): Promise<void> => {
    if (session.isOpen) throw new Failure("wallet already opened", status.FAILED_PRECONDITION);
    if (openRecord(session.file, wallet.publicPassphrase)) {
      throw new Failure("wallet already exists", status.ALREADY_EXISTS);
    }
    const record = createRecord(network, wallet, privatePassphrase);
    const opened = session.start(new Wallet(session.file, network, record, options.gapLimit));
    // Saved before the payment is requested, so a failing `welcome` does not prevent the save.
    opened.save();
    await welcome(opened);
  };

  /** Only for a wallet without transactions in the chain: a restored one has its history. */
  const welcome = async (wallet: Wallet): Promise<void> => {
    const account = wallet.account(0);
    // One address per payment: indexes 0 to 3 of branch 0 in account 0.
    const hashes = FIRST_PAYMENT.map((_, index) => hash160(wallet.book.at(account, 0, index).publicKey));
    // The first address stands for all four, because the payments are requested together. If a
    // transaction in the chain already pays it, `welcome` ends without asking for coins, and the
    // wallet is not paid twice.
    const first = hashKey(hashes[0]);
    for (const { raw } of network.chain.transactions.values()) {
      if (decodeRawTransaction(raw).outputs.some(({ script }) => payeeOf(script) === first)) return;
    }
    const script = (i: number): string => Buffer.from(payToKey(hashes[i])).toString("hex");
    await network.ask(
      "pay",
      FIRST_PAYMENT.map((atoms, i) => ({ script: script(i), atoms })),
    );
  };

  // Holds the wallet and not a mere flag: a wallet opened after another one was closed can
  // synchronise even while the stream of the earlier one is still ending.
  let synchronising: Wallet | undefined;
  const synchronise = async (
    out: Sender<Notification>,
    before: readonly Notification[],
    discover: () => void,
  ): Promise<void> => {
    const { wallet } = session;
    // The mark stays for as long as the stream is open, not just until `SYNCED`, so a second
    // stream for the same wallet is refused during all that time.
    if (synchronising === wallet) {
      throw new Failure("wallet is loaded and already synchronizing", status.FAILED_PRECONDITION);
    }
    synchronising = wallet;
    try {
      await follow(wallet, out, before, discover);
    } finally {
      // Uses the local `wallet`, since the session may hold another one by now. For the same
      // reason the mark is cleared only if it still belongs to this wallet; otherwise a newer
      // synchronisation would lose its protection against a second stream.
      wallet.unfollow();
      if (synchronising === wallet) synchronising = undefined;
    }
  };

  const follow = async (
    wallet: Wallet,
    { send, signal }: Sender<Notification>,
    before: readonly Notification[],
    discover: () => void,
  ): Promise<void> => {
    const { chain } = network;
    const from = wallet.height;
    // Four heights between the wallet and the tip. From 100 to a tip of 110 they are 103, 105, 108
    // and 110, as 2.5 and 7.5 are rounded up. If the wallet is at the tip already, all four equal
    // `from`.
    const steps = [0.25, 0.5, 0.75, 1].map((part) => from + Math.round((chain.tip.height - from) * part));
    // Stops silently when the caller has cancelled. It does not throw, so code after a `tell` has
    // to look at `signal` itself where that matters.
    const tell = async (...notifications: Notification[]): Promise<void> => {
      for (const notification of notifications) {
        if (signal.aborted) return;
        await send(notification);
        await pause(STEP_MS);
      }
    };
    // The header counts are relative to `from`: in the example above 3, 5, 8 and 10, whereas the
    // rescan further down reports the heights themselves.
    await tell(
      ...before,
      { notificationType: Type.FETCHED_HEADERS_STARTED },
      ...steps.map((height) => ({
        notificationType: Type.FETCHED_HEADERS_PROGRESS,
        fetchHeaders: { fetchedHeadersCount: height - from, lastHeaderTime: BigInt(chain.blocks[height].timestamp) },
      })),
      { notificationType: Type.FETCHED_HEADERS_FINISHED },
      { notificationType: Type.DISCOVER_ADDRESSES_STARTED },
    );
    // Runs between the started and the finished notification. If it throws, the stream fails here,
    // before the rescan, and `synchronise` cleans up.
    discover();
    await tell(
      { notificationType: Type.DISCOVER_ADDRESSES_FINISHED },
      { notificationType: Type.RESCAN_STARTED },
      ...steps.map((rescannedThrough) => ({
        notificationType: Type.RESCAN_PROGRESS,
        rescanProgress: { rescannedThrough },
      })),
    );
    // `tell` may have returned early, and a wallet whose caller is gone must not begin to follow
    // the chain.
    if (signal.aborted) return;
    // Comes before the last two notifications, so that the wallet already follows the chain when
    // the caller reads `SYNCED`.
    wallet.follow();
    await tell({ notificationType: Type.RESCAN_FINISHED }, { notificationType: Type.SYNCED, synced: true });
    // Keeps the stream open. When this wait ends, the `finally` in `synchronise` stops the
    // following.
    await session.staysOpen(signal);
  };

  // Returns a function, so that the passphrase is not used before `follow` reaches the discovery.
  // For a watching-only wallet the request is ignored without an error.
  const discovering = (wanted: boolean, passphrase: Uint8Array) => (): void => {
    if (wanted && !session.wallet.isWatchingOnly) session.wallet.discoverAccounts(passphrase);
  };

  return {
    createWallet: ({ seed, publicPassphrase, privatePassphrase }) => {
      if (seed.length < 16 || seed.length > 64) {
        throw new Failure("seed must have 16 to 64 bytes", status.INVALID_ARGUMENT);
      }
      if (privatePassphrase.length === 0) {
        throw new Failure("private passphrase is required", status.INVALID_ARGUMENT);
      }
      return create({ seed, publicPassphrase }, privatePassphrase);
    },
    createWatchingOnlyWallet: ({ extendedPubKey, publicPassphrase }) => {
      try {
        // A private key is refused through the same `catch` as an unreadable one, so the caller
        // gets one answer for both.
        if (readExtendedKey(extendedPubKey, network.params).privateKey) throw new Error("private");
      } catch {
        throw new Failure("not an extended public key", status.INVALID_ARGUMENT);
      }
      return create({ extendedPublicKey: extendedPubKey, publicPassphrase }, new Uint8Array());
    },
    openWallet: async ({ publicPassphrase }) => {
      if (session.isOpen) throw new Failure("wallet already opened", status.FAILED_PRECONDITION);
      const record = openRecord(session.file, publicPassphrase);
      if (!record) throw new Failure("missing database file", status.NOT_FOUND);
      const wallet = session.start(new Wallet(session.file, network, record, options.gapLimit));
      // the network may have been reset
      if (wallet.history.transactions.size === 0) await welcome(wallet);
      return { watchingOnly: wallet.isWatchingOnly };
    },
    closeWallet: () => {
      if (!session.isOpen) throw new Failure("wallet is not loaded", status.FAILED_PRECONDITION);
      session.close();
    },
    rescanPoint: () => {
      const { height } = session.wallet;
      // The first block that the wallet has not processed: block 101 for a wallet at height 100.
      // At the tip there is none, and the field stays unset.
      const next = network.chain.blocks[height + 1];
      return { rescanPointHash: next && strHashToRaw(next.hash) };
    },
    spvSync: ({ discoverAccounts, privatePassphrase, spvConnect }, out) => {
      // Without requested peers a single local one is reported. `peerCount` is a running number:
      // two addresses give 1, then 2.
      const peers = spvConnect.length > 0 ? spvConnect : ["127.0.0.1"];
      const { height } = session.wallet;
      return synchronise(
        out,
        [
          ...peers.map((address, i) => ({
            notificationType: Type.PEER_CONNECTED,
            peerInformation: { peerCount: i + 1, address },
          })),
          { notificationType: Type.FETCHED_MISSING_CFILTERS_STARTED },
          {
            notificationType: Type.FETCHED_MISSING_CFILTERS_PROGRESS,
            fetchMissingCfilters: { fetchedCfiltersStartHeight: 0, fetchedCfiltersEndHeight: height },
          },
          { notificationType: Type.FETCHED_MISSING_CFILTERS_FINISHED },
        ],
        discovering(discoverAccounts, privatePassphrase),
      );
    },
    rpcSync: async ({ discoverAccounts, privatePassphrase, ...node }, out) => {
      // Awaited first: if the node is refused, the call fails before a notification is sent and
      // before the wallet is marked as synchronising.
      await probeNode(node);
      await synchronise(out, [], discovering(discoverAccounts, privatePassphrase));
    },
  };
};
