/** `WalletService`: accounts with their balances, keys and locks, addresses and messages. */

import { status } from "@grpc/grpc-js";
import { checkEncode } from "#app/helpers/addresses.ts";
import { rawToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import { extractPkScriptAddrs } from "#app/helpers/scripts.ts";
import { isMixTx } from "#app/helpers/transactions.ts";
import type { DecodedTransaction_ScriptClass, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { ChangePassphraseRequest_Key, NextAddressRequest_GapPolicy } from "#proto/gen/walletrpc_pb.ts";
import { addressScript } from "#simnet/chain/build.ts";
import { readPrivateKey, signMessage } from "#simnet/chain/keys.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { Owner } from "../addressBook.ts";
import { IMPORTED_ACCOUNT } from "../addressBook.ts";
import { balances, noBalance } from "../balance.ts";
import { payeeOf } from "../history.ts";
import type { Session } from "../session.ts";
import type { Wallet } from "../wallet.ts";

/**
 * The imported account is not among the wallet's account records, so its name is fixed here and
 * handled apart wherever accounts are looked up.
 */
const IMPORTED = "imported";

/** The properties of an account in lists and notifications. */
const properties = ({ record }: Wallet, number: number) => {
  // Imported keys belong to no branch, so their number is reported instead of the two address
  // counts.
  if (number === IMPORTED_ACCOUNT) {
    return { accountNumber: number, accountName: IMPORTED, importedKeyCount: record.imported.length };
  }
  const { name, next } = required(
    record.accounts.find((account) => account.number === number),
    `account ${number}`,
  );
  // The index of the next new address equals the number of addresses before it: with next [3, 1]
  // the account reports 3 external and 1 internal keys.
  return { accountNumber: number, accountName: name, externalKeyCount: next[0], internalKeyCount: next[1] };
};

/**
 * The functions read session.wallet when they are called, not when they are created, because the
 * daemon sets up its handlers before a client has created or opened a wallet.
 */
export const accountFunctions = (session: Session) => {
  /** The wallet's key for an address, if there is one. */
  const ownerOf = (address: string): Owner | undefined => {
    const { book, params } = session.wallet;
    // The way leads from the address to its script, from the script to the payee, and from there
    // to the address book. Some scripts yield no payee, and then no key can be found. An address
    // that cannot be parsed throws, which the callers must expect.
    const payee = payeeOf(addressScript(address, params));
    return payee === undefined ? undefined : book.find(payee);
  };

  // Shared by both signing calls. It separates an address that is malformed (INVALID_ARGUMENT)
  // from a well-formed one that is not the wallet's (NOT_FOUND).
  const signed = (address: string, message: string, passphrase: Uint8Array): Uint8Array => {
    let owner: Owner | undefined;
    // Only the lookup is inside the try, so an error from fetching the private key, which takes
    // the passphrase, is not reported as a bad address.
    try {
      owner = ownerOf(address);
    } catch (error) {
      throw new Failure((error as Error).message, status.INVALID_ARGUMENT);
    }
    if (!owner) throw new Failure(`address ${address} not found in wallet`, status.NOT_FOUND);
    return signMessage(message, session.wallet.privateKey(owner, passphrase));
  };

  return {
    accounts: () => {
      const { wallet } = session;
      // With 0 required confirmations. Only the total is taken from these balances; the parts of a
      // balance are the matter of the balance call.
      const held = balances(wallet, 0);
      // The imported account is appended last, so it is listed even when no key was imported.
      const numbers = [...wallet.record.accounts.map(({ number }) => number), IMPORTED_ACCOUNT];
      // Block hash and height both come from wallet.height, the wallet's own newest block, which
      // need not be the tip of the chain.
      return {
        accounts: numbers.map((number) => ({
          ...properties(wallet, number),
          totalBalance: BigInt((held.get(number) ?? noBalance()).total),
          accountEncrypted: wallet.findAccount(number)?.secret !== undefined,
          accountUnlocked: wallet.isUnlocked(number),
        })),
        currentBlockHash: strHashToRaw(session.network.chain.blocks[wallet.height].hash),
        currentBlockHeight: wallet.height,
      };
    },
    accountNotifications: async (_request, { send, signal }) => {
      // The stream keeps to the wallet that is open when it starts, so the listener is later
      // removed from the same wallet it was added to.
      const { wallet } = session;
      const stop = wallet.on((event) => {
        // The listener does not wait for the message to be sent, so a slow reader does not hold up
        // the wallet's event.
        if (event.type === "account") void send(properties(wallet, event.account));
      });
      // The listener is removed however the wait ends, also when it fails. Otherwise the wallet
      // would keep sending to a finished stream.
      await session.staysOpen(signal).finally(stop);
    },
    balance: ({ accountNumber, requiredConfirmations }) => {
      const { wallet } = session;
      // Called only for its check of the number, as the result is dropped. The imported account is
      // exempt because it has no record to find.
      if (accountNumber !== IMPORTED_ACCOUNT) wallet.account(accountNumber);
      const balance = balances(wallet, requiredConfirmations).get(accountNumber) ?? noBalance();
      // The wallet counts in plain numbers, while these message fields are 64-bit integers, which
      // take BigInt. The conversion throws for a fraction, so the balances must be whole numbers.
      return {
        total: BigInt(balance.total),
        spendable: BigInt(balance.spendable),
        immatureReward: BigInt(balance.immatureReward),
        immatureStakeGeneration: BigInt(balance.immatureStakeGeneration),
        lockedByTickets: BigInt(balance.lockedByTickets),
        votingAuthority: BigInt(balance.votingAuthority),
        unconfirmed: BigInt(balance.unconfirmed),
      };
    },
    accountNumber: ({ accountName }) => {
      // Answered before the search, so this name leads to the imported account even if a record
      // had the same name.
      if (accountName === IMPORTED) return { accountNumber: IMPORTED_ACCOUNT };
      const account = session.wallet.record.accounts.find(({ name }) => name === accountName);
      if (!account) throw new Failure(`account named "${accountName}" not found`, status.NOT_FOUND);
      return { accountNumber: account.number };
    },
    nextAccount: ({ passphrase, accountName }) => ({
      accountNumber: session.wallet.addAccount(accountName, passphrase),
    }),
    renameAccount: ({ accountNumber, newName }) => session.wallet.rename(accountNumber, newName),
    getAccountExtendedPubKey: ({ accountNumber }) => ({
      accExtendedPubKey: session.wallet.account(accountNumber).publicKey,
    }),
    importPrivateKey: ({ passphrase, account, privateKeyWif, rescan }) => {
      if (account !== IMPORTED_ACCOUNT) {
        throw new Failure("private keys can only be imported to the imported account", status.INVALID_ARGUMENT);
      }
      let key: Uint8Array;
      try {
        key = readPrivateKey(privateKeyWif);
      } catch {
        // The parser's own error is replaced, so the caller gets one text and status whatever is
        // wrong with the key.
        throw new Failure("malformed private key", status.INVALID_ARGUMENT);
      }
      session.wallet.importKey(key, passphrase);
      // Must follow the import, because only then does the rescan know the new key and find its
      // transactions.
      if (rescan) session.wallet.rescan();
    },
    changePassphrase: ({ key, oldPassphrase, newPassphrase }) => {
      // Any value other than PRIVATE means the public passphrase.
      const which = key === ChangePassphraseRequest_Key.PRIVATE ? "private" : "public";
      session.wallet.changePassphrase(which, oldPassphrase, newPassphrase);
    },
    // The order changes on the way: the wallet takes the new account passphrase before the present
    // one, and the wallet's passphrase last.
    setAccountPassphrase: ({ accountNumber, accountPassphrase, newAccountPassphrase, walletPassphrase }) =>
      session.wallet.setAccountPassphrase(accountNumber, newAccountPassphrase, accountPassphrase, walletPassphrase),
    unlockAccount: ({ accountNumber, passphrase }) => session.wallet.unlock(accountNumber, passphrase),
    lockAccount: ({ accountNumber }) => session.wallet.lock(accountNumber),
    getCoinjoinOutputspByAcct: () => {
      const { history, record } = session.wallet;
      // Starting every recorded account at 0 keeps those without mixed outputs in the answer.
      const sums = new Map(record.accounts.map(({ number }) => [number, 0]));
      for (const { chain, credits } of history.transactions.values()) {
        // The cheap checks come first, so that only regular transactions that pay the wallet are
        // decoded.
        if (chain.kind !== "regular" || credits.length === 0 || !isMixTx(decodeRawTransaction(chain.raw)).isMix)
          continue;
        // Counts outputs, not transactions: a mix that pays account 1 twice and account 0 once
        // adds 2 and 1. The fallback to 0 serves the imported account, which has no starting
        // entry.
        for (const { owner } of credits) sums.set(owner.account, (sums.get(owner.account) ?? 0) + 1);
      }
      return { data: [...sums].map(([accountNumber, coinjoinTxsSum]) => ({ accountNumber, coinjoinTxsSum })) };
    },

    nextAddress: ({ account, kind, gapPolicy }) => {
      const wrap = gapPolicy === NextAddressRequest_GapPolicy.WRAP;
      // Kind 1 selects the change branch, and any other value the receiving branch.
      const { address, publicKey } = session.wallet.nextAddress(account, kind === 1 ? 1 : 0, wrap);
      return { address, publicKey: rawToHex(publicKey) };
    },
    validateAddress: ({ address }) => {
      const { params } = session.wallet;
      let script: Uint8Array;
      try {
        script = addressScript(address, params);
      } catch {
        // A malformed address is a normal answer here, not a failed call.
        return { isValid: false };
      }
      const { scriptClass = 0, requiredSig = 0 } = extractPkScriptAddrs(0, script, params);
      // Cannot fail on the address any more, since the same conversion to a script has just
      // succeeded. For an address of someone else the owner is undefined, and the fields about
      // ownership are left out of the answer.
      const owner = ownerOf(address);
      return {
        isValid: true,
        isScript: payeeOf(script) === undefined,
        scriptType: scriptClass as DecodedTransaction_ScriptClass,
        payToAddrScript: script,
        pkScriptAddrs: [address],
        sigsRequired: requiredSig,
        ...(owner && {
          isMine: true,
          accountNumber: owner.account,
          pubKeyAddr: checkEncode(owner.publicKey, params.PubKeyAddrID),
          pubKey: owner.publicKey,
          isInternal: owner.branch === 1,
          index: owner.index,
        }),
      };
    },
    signMessage: ({ address, message, passphrase }) => ({ signature: signed(address, message, passphrase) }),
    // One passphrase serves all messages, and the replies keep the order of the requests.
    signMessages: ({ messages, passphrase }) => ({
      replies: messages.map(({ address, message }) => {
        // Caught for each message, so one unknown address does not spoil the other signatures.
        // Only the text of the error is passed on, whereas signMessage fails as a whole with its
        // status code.
        try {
          return { signature: signed(address, message, passphrase) };
        } catch (error) {
          return { error: (error as Error).message };
        }
      }),
    }),
  } satisfies Partial<Functions<typeof WalletService>>;
};
