/**
 * One open wallet: its accounts and their locks, its addresses and its transactions. It has read the chain up to
 * `height`, and continues while a synchronisation stream is open.
 */

import { status } from "@grpc/grpc-js";
import type { HDKey } from "@scure/bip32";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import type { Change } from "#simnet/chain/chain.ts";
import type { Network } from "#simnet/chain/client.ts";
import { accountKey, extendedPrivateKey, extendedPublicKey, publicKeyOf, readExtendedKey } from "#simnet/chain/keys.ts";
import { seal, unseal } from "#simnet/daemon/secrets.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { Owner } from "./addressBook.ts";
import { AddressBook, IMPORTED_ACCOUNT } from "./addressBook.ts";
import type { WalletTransaction } from "./history.ts";
import { History, payeeOf } from "./history.ts";
import type { AccountRecord, BranchNumber, WalletRecord } from "./record.ts";
import { readRecord, writeRecord } from "./record.ts";

/**
 * The text in front names the step that failed: "wallet.Unlock: " gives "wallet.Unlock: invalid
 * passphrase".
 */
const invalidPassphrase = (where = ""): Failure => new Failure(`${where}invalid passphrase`, status.INVALID_ARGUMENT);

/** How many accounts after the last known one are searched when a wallet is restored. */
const ACCOUNT_GAP = 10;

/** The wallet's events for its listeners. */
export type Event =
  | { type: "attached"; height: number }
  | { type: "detached"; height: number; hash: string; previousHash: string; timestamp: number }
  | { type: "unmined"; transaction: WalletTransaction }
  | { type: "account"; account: number };

/**
 * Only the record is written to the file. The address book and the history are derived from it and
 * from the chain, so the book has to hold the accounts and imported keys before a history is read.
 * Methods that change accounts or addresses alter the record, save it and then tell the listeners,
 * who thus find the new state in place.
 */
export class Wallet {
  readonly file: string;
  readonly network: Network;
  readonly record: WalletRecord;
  readonly book: AddressBook;
  /**
   * Replaced as a whole when the chain is read again, so callers should fetch it from the wallet
   * each time and not keep a reference.
   */
  history: History;
  /** Private keys of the unlocked accounts. */
  private readonly unlocked = new Map<number, HDKey>();
  /** The successors of replaced passphrases, since the start. */
  private readonly replacedPassphrases = new Map<string, Uint8Array>();
  private readonly listeners = new Set<(event: Event) => void>();
  /**
   * Ends the subscription to the network. It is set exactly while the wallet follows the chain and
   * also serves as the flag for that.
   */
  private stopFollowing?: () => void;
  /** The hash of the newest block that the history contains. */
  private newest = "";
  /**
   * The end of the queue of spending work. It does not reject, whatever happens to the work
   * itself.
   */
  private spending: Promise<unknown> = Promise.resolve();

  constructor(file: string, network: Network, record: WalletRecord, gapLimit: number) {
    this.file = file;
    this.network = network;
    this.record = record;
    this.book = new AddressBook(network.params, gapLimit);
    for (const account of record.accounts) this.book.addAccount(account);
    // The position in the record becomes the key's index in the book, and privateKey uses it to
    // find the secret again. Imported keys must therefore keep their order.
    for (const [index, key] of record.imported.entries()) this.book.addImported(key, index);
    // blocks may have been removed, or the network reset
    record.height = Math.min(record.height, network.chain.tip.height);
    // Reads only up to the recorded height. Later blocks and unmined transactions are added by
    // follow.
    this.history = this.readHistory();
  }

  get height(): number {
    return this.record.height;
  }

  get params(): ChainParams {
    return this.network.params;
  }

  get isWatchingOnly(): boolean {
    // The seed is the only source of the accounts' keys, and a wallet made from an extended public
    // key has none.
    return !this.record.seed;
  }

  save(): void {
    writeRecord(this.file, this.record);
  }

  close(): void {
    // Stops the changes from the chain first, so that the height saved below is final.
    this.unfollow();
    this.unlocked.clear();
    this.save();
  }

  on(listener: (event: Event) => void): () => void {
    this.listeners.add(listener);
    // The caller has to keep this function, as it is the way to remove the listener.
    return () => this.listeners.delete(listener);
  }

  private tell(event: Event): void {
    // Goes through a copy, because a listener may remove itself or add another during the call,
    // and a set would visit the added one in the same round.
    for (const listener of [...this.listeners]) listener(event);
  }

  /** Queues work that selects coins and spends them later, so that two transactions never select the same ones. */
  spendInTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = this.spending.then(work);
    // The caller gets the failure through the result, but the queue must go on: if the first of
    // two payments fails, the second still runs.
    this.spending = result.catch(() => {});
    return result;
  }

  // ---- The chain

  /** Reads the whole chain again, for example after a key was imported. */
  rescan(): void {
    this.history = this.readHistory();
    // Reading the history covers blocks only. While nobody follows, this can wait, since follow
    // adds the unmined transactions itself.
    if (this.stopFollowing) this.takeUnmined();
  }

  private readHistory(): History {
    const { chain } = this.network;
    const history = new History(chain, this.params, (keyHash) => {
      const owner = this.book.find(keyHash);
      // Marks the address as used while the history is being read, so blocks have to be added in
      // the order of the chain. The account is undefined for imported keys, which is why
      // findAccount is used here and not account, which throws.
      if (owner) this.book.use(owner, this.findAccount(owner.account));
      return owner;
    });
    // The block at index 0 has height 0, so a height of 2 reads three blocks.
    for (const block of chain.blocks.slice(0, this.height + 1)) {
      for (const transaction of block.transactions) history.add(transaction);
      this.newest = block.hash;
    }
    return history;
  }

  /** Synchronises with the chain and keeps following it. */
  follow(): void {
    if (this.stopFollowing) return;
    const { chain } = this.network;
    // blocks may have been replaced, or transactions abandoned, while nobody followed the chain
    const isAnyAbandoned = [...this.history.transactions.keys()].some((hash) => !chain.transactions.has(hash));
    // Comparing hashes detects a replaced block even when the height is the same. If the chain has
    // become shorter, there is no block at this height, and undefined differs from the hash too.
    if (isAnyAbandoned || chain.blocks[this.height]?.hash !== this.newest) {
      // With the wallet at 8 and the tip at 6, blocks 0 to 6 are read here and nothing remains for
      // the loop. With the tip at 10, the loop adds 9 and 10.
      this.record.height = Math.min(this.height, chain.tip.height);
      this.history = this.readHistory();
    }
    // attach raises the height, which ends the loop. Listeners are not told of these blocks;
    // events come only from take.
    while (this.height < chain.tip.height) this.attach(this.height + 1);
    this.takeUnmined();
    // Subscribes after catching up. There is no await from the first check to here, so no other
    // task can change the chain in between and leave a gap.
    this.stopFollowing = this.network.follow((change) => this.take(change));
    this.save();
  }

  unfollow(): void {
    // Does nothing if the wallet does not follow, so close can call it in either case.
    this.stopFollowing?.();
    this.stopFollowing = undefined;
  }

  /**
   * Expects the block right after the current height, since the height is set without checking for
   * a gap.
   */
  private attach(height: number): void {
    const { transactions, hash } = this.network.chain.blocks[height];
    for (const transaction of transactions) this.history.add(transaction);
    this.newest = hash;
    this.record.height = height;
  }

  private takeUnmined(): void {
    for (const transaction of this.network.chain.unmined.values()) this.history.add(transaction);
  }

  /**
   * Updates the history and height before telling the listeners, who may read them at once. The
   * height is not saved here: a record with an older height only means that more blocks are read
   * later.
   */
  private take(change: Change): void {
    if (change.type === "attached") {
      const { height } = change.block;
      this.attach(height);
      this.tell({ type: "attached", height });
    } else if (change.type === "detached") {
      const { height, hash, previousHash, timestamp } = change.block;
      this.history.detach(height);
      // Removing block 7 leaves the wallet at 6 with the hash of block 6, so that follow can
      // compare it later.
      this.newest = previousHash;
      this.record.height = height - 1;
      this.tell({ type: "detached", height, hash, previousHash, timestamp });
    } else if (change.type === "unmined") {
      const transaction = this.history.add(change.transaction);
      // An event is sent only if the history returned an entry. A dropped transaction, below, is
      // removed without an event.
      if (transaction) this.tell({ type: "unmined", transaction });
    } else if (change.type === "dropped") this.history.remove(change.transaction.hash);
  }

  // ---- Accounts

  findAccount(number: number): AccountRecord | undefined {
    return this.record.accounts.find((account) => account.number === number);
  }

  /**
   * The variant for numbers from requests: an unknown account becomes a NOT_FOUND error instead of
   * undefined.
   */
  account(number: number): AccountRecord {
    const account = this.findAccount(number);
    if (!account) throw new Failure(`account ${number} not found`, status.NOT_FOUND);
    return account;
  }

  private checkName(name: string): void {
    // Refuses the name reserved for imported keys and names of digits only, which look like
    // account numbers: "12" is refused, "12a" is accepted.
    if (!name || name === "imported" || /^\d+$/.test(name)) {
      throw new Failure(`"${name}" is no name for an account`, status.INVALID_ARGUMENT);
    }
    if (this.record.accounts.some((account) => account.name === name)) {
      throw new Failure(`account named "${name}" already exists`, status.ALREADY_EXISTS);
    }
  }

  addAccount(name: string, passphrase: Uint8Array): number {
    this.checkName(name);
    // Accounts are numbered from 0 and only ever appended, so the count is the next free number.
    const number = this.record.accounts.length;
    // The name and the passphrase are both checked before anything is stored, so a failure leaves
    // the wallet unchanged.
    this.putAccount(number, name, this.openSeed(passphrase));
    return number;
  }

  private putAccount(number: number, name: string, seed: Uint8Array): void {
    // Only the public key is kept in the account. The private key is derived from the seed again
    // whenever it is needed.
    const publicKey = extendedPublicKey(accountKey(seed, this.params, number));
    const account: AccountRecord = { number, name, publicKey, next: [0, 0], keys: ["", ""] };
    this.record.accounts.push(account);
    this.book.addAccount(account);
    this.save();
    this.tell({ type: "account", account: number });
  }

  rename(number: number, name: string): void {
    if (number === IMPORTED_ACCOUNT) {
      throw new Failure("the imported account can not be renamed", status.INVALID_ARGUMENT);
    }
    this.checkName(name);
    this.account(number).name = name;
    this.save();
    this.tell({ type: "account", account: number });
  }

  /** Finds the accounts of a restored seed, up to the last one with transactions in the chain. */
  discoverAccounts(passphrase: Uint8Array): void {
    const seed = this.openSeed(passphrase, "wallet.Unlock: ");
    // Discovery starts after the accounts that the wallet already has, which are not searched
    // again.
    const first = this.record.accounts.length;
    const candidates = Array.from({ length: ACCOUNT_GAP }, (_, i): AccountRecord => {
      const publicKey = extendedPublicKey(accountKey(seed, this.params, first + i));
      return { number: first + i, name: "", publicKey, next: [0, 0], keys: ["", ""] };
    });
    // The candidates go into a temporary book, so the wallet's own book does not gain accounts
    // that turn out to be unused.
    const book = new AddressBook(this.params, this.book.gapLimit);
    for (const account of candidates) book.addAccount(account);
    let last = -1;
    for (const { raw } of this.network.chain.transactions.values()) {
      for (const { script } of decodeRawTransaction(raw).outputs) {
        const payee = payeeOf(script);
        // Not every script has a payee, and most payees belong to someone else; both cases leave
        // the owner undefined.
        const owner = payee === undefined ? undefined : book.find(payee);
        if (owner) last = Math.max(last, owner.account);
      }
    }
    // None of the candidates was paid, which ends the recursion.
    if (last < first) return;
    // Unused accounts below the last one are added as well, because account numbers must not have
    // holes.
    for (let number = first; number <= last; number++) this.putAccount(number, `account-${number}`, seed);
    // Looks beyond the accounts just added. With only account 0 known, 1 to 10 are searched; if 4
    // is the last one found, 1 to 4 are added and the next round searches 5 to 14.
    this.discoverAccounts(passphrase);
  }

  // ---- Locks

  private openSeed(passphrase: Uint8Array, where = ""): Uint8Array {
    if (!this.record.seed) throw new Failure("wallet is watching-only", status.FAILED_PRECONDITION);
    const seed = unseal(this.record.seed, passphrase);
    // unseal gives nothing back for a wrong passphrase, so this is where it becomes an error.
    if (!seed) throw invalidPassphrase(where);
    return seed;
  }

  /** A running Lightning node signs with the passphrase that it was started with, also after that has been replaced. */
  currentPassphrase(given: Uint8Array): Uint8Array {
    // Follows the replacements one by one: after changes from A to B and from B to C, A leads to
    // C. The map is keyed by hex text, since byte arrays would be compared by identity.
    const next = this.replacedPassphrases.get(rawToHex(given));
    return next ? this.currentPassphrase(next) : given;
  }

  changePassphrase(which: "private" | "public", old: Uint8Array, next: Uint8Array): void {
    if (which === "private") {
      // A wrong old passphrase throws here, before anything is replaced.
      this.record.seed = seal(this.openSeed(old), next);
      this.replacedPassphrases.set(rawToHex(old), next);
      // The new passphrase is current and must lead nowhere, or currentPassphrase could run in
      // circles: after A to B and back to A, only B to A remains. Deleting comes after setting, so
      // that replacing a passphrase with itself leaves no entry.
      this.replacedPassphrases.delete(rawToHex(next));
      // Imported keys are sealed with the wallet's passphrase one by one, so each has to be opened
      // with the old one and sealed again.
      for (const key of this.record.imported)
        key.secret = seal(required(unseal(key.secret, old), "imported key under this passphrase"), next);
    } else {
      checkPublicPassphrase(this.record, old);
      // The sealed content is empty, since only the success of unsealing matters. An empty new
      // passphrase removes the check.
      this.record.publicCheck = next.length > 0 ? seal(new Uint8Array(), next) : undefined;
    }
    this.save();
  }

  /** Changes an account's passphrase. Either the account's old passphrase or the wallet's authorises the change. */
  setAccountPassphrase(number: number, next: Uint8Array, old: Uint8Array, walletPassphrase: Uint8Array): void {
    if (number === IMPORTED_ACCOUNT) {
      throw new Failure("the imported account has no passphrase of its own", status.INVALID_ARGUMENT);
    }
    const account = this.account(number);
    // The account's old passphrase takes precedence if it is given. The first passphrase of an
    // account has to be authorised by the wallet's, because there is no sealed key yet that an old
    // one could open.
    const key =
      old.length > 0 || walletPassphrase.length === 0
        ? this.openAccount(account, old)
        : accountKey(this.openSeed(walletPassphrase), this.params, number);
    // The key is sealed in its text form, which openAccount turns back into a key.
    account.secret = seal(Buffer.from(extendedPrivateKey(key)), next);
    this.save();
  }

  private openAccount({ number, secret }: AccountRecord, passphrase: Uint8Array): HDKey {
    if (!secret) throw new Failure(`account ${number} has no passphrase of its own`, status.FAILED_PRECONDITION);
    const key = unseal(secret, passphrase);
    if (!key) throw invalidPassphrase();
    return readExtendedKey(key.toString(), this.params);
  }

  unlock(number: number, passphrase: Uint8Array): void {
    // The key stays in memory until lock or close. A wrong passphrase throws before the map is
    // touched.
    this.unlocked.set(number, this.openAccount(this.account(number), passphrase));
  }

  lock(number: number): void {
    // Called for its error when the account is unknown; locking one that is already locked does
    // nothing.
    this.account(number);
    this.unlocked.delete(number);
  }

  isUnlocked(number: number): boolean {
    return this.unlocked.has(number);
  }

  /** Throws unless the account's private keys are available. */
  demandUnlocked(number: number): void {
    if (!this.isUnlocked(number)) throw new Failure(`account ${number} is locked`, status.FAILED_PRECONDITION);
  }

  /** With the wallet's passphrase, all keys are available for this call. */
  privateKey({ account, branch, index }: Owner, passphrase: Uint8Array): Uint8Array {
    // Here the index is the key's position among the imported ones, and the branch has no meaning.
    // Unlocking accounts does not cover these keys, so they need the passphrase each time.
    if (account === IMPORTED_ACCOUNT) {
      const key = unseal(this.record.imported[index].secret, passphrase);
      if (!key) throw passphrase.length > 0 ? invalidPassphrase() : new Failure("imported keys are locked", 9);
      return key;
    }
    if (passphrase.length === 0) this.demandUnlocked(account);
    // The key of an unlocked account is used as it is. Otherwise the account's key is derived from
    // the seed, which the passphrase has to open.
    const key = this.unlocked.get(account) ?? accountKey(this.openSeed(passphrase), this.params, account);
    return required(key.deriveChild(branch).deriveChild(index).privateKey, "private key");
  }

  importKey(privateKey: Uint8Array, passphrase: Uint8Array): void {
    // The seed itself is not needed. This makes sure that the key is sealed with the wallet's own
    // passphrase, which changePassphrase relies on, and it refuses a watching-only wallet.
    this.openSeed(passphrase);
    const key = {
      publicKey: Buffer.from(publicKeyOf(privateKey)).toString("hex"),
      secret: seal(privateKey, passphrase),
    };
    if (this.record.imported.some(({ publicKey }) => publicKey === key.publicKey)) {
      throw new Failure("private key already exists", status.ALREADY_EXISTS);
    }
    // push returns the new length, so the third key gets index 2. The history is left as it is;
    // earlier payments to the key appear after a rescan.
    this.book.addImported(key, this.record.imported.push(key) - 1);
    this.save();
    this.tell({ type: "account", account: IMPORTED_ACCOUNT });
  }

  // ---- Addresses

  /** Returns the next address of a branch. At the gap limit it starts again after the last used address, or throws. */
  nextAddress(number: number, branch: BranchNumber, wrap: boolean): Owner {
    const account = this.account(number);
    const firstUnused = this.book.lastUsedIndex(number, branch) + 1;
    // With a gap limit of 20 and index 4 used last, indices 5 to 24 may be handed out. When 25 is
    // next, the call either starts again at 5 or throws.
    if (account.next[branch] >= firstUnused + this.book.gapLimit) {
      if (!wrap) {
        throw new Failure(
          "generating next address violates the unused address gap limit policy",
          status.FAILED_PRECONDITION,
        );
      }
      account.next[branch] = firstUnused;
    }
    // Takes the address before the index moves on. The new index is saved before the address is
    // returned, so a restart continues after it.
    const owner = this.book.at(account, branch, account.next[branch]);
    account.next[branch] += 1;
    this.save();
    this.tell({ type: "account", account: number });
    return owner;
  }
}

const checkPublicPassphrase = ({ publicCheck }: WalletRecord, passphrase: Uint8Array): void => {
  // A wallet without a public passphrase has no check, so there is nothing to compare with.
  if (publicCheck && !unseal(publicCheck, passphrase)) throw invalidPassphrase();
};

const FIRST_ACCOUNT = "default";

/**
 * With the extended key alone, the record has no seed and the wallet is watching-only. With
 * neither, there is nothing to derive the first account from, and creating the record fails.
 */
export type NewWallet = { seed?: Uint8Array; extendedPublicKey?: string; publicPassphrase: Uint8Array };

/** Creates a new wallet with its first account. Pass either the seed or the extended public key. */
export const createRecord = (
  network: Network,
  { seed, extendedPublicKey: watched, publicPassphrase }: NewWallet,
  privatePassphrase: Uint8Array,
): WalletRecord => ({
  seed: seed && seal(seed, privatePassphrase),
  publicCheck: publicPassphrase.length > 0 ? seal(new Uint8Array(), publicPassphrase) : undefined,
  accounts: [
    {
      number: 0,
      name: FIRST_ACCOUNT,
      publicKey: watched ?? extendedPublicKey(accountKey(required(seed, "seed"), network.params, 0)),
      next: [0, 0],
      keys: ["", ""],
    },
  ],
  imported: [],
  height: 0,
  choices: {},
  ticketChoices: {},
  treasuryPolicies: {},
  tspendPolicies: {},
});

/** Returns undefined when the wallet does not exist. */
export const openRecord = (file: string, publicPassphrase: Uint8Array): WalletRecord | undefined => {
  const record = readRecord(file);
  // A missing file gives undefined and skips the check, so callers can tell a wallet that does not
  // exist from a wrong passphrase.
  if (record?.publicCheck && !unseal(record.publicCheck, publicPassphrase)) {
    // Differs from the other passphrase errors on purpose of the text alone: clients match this
    // wording when opening a wallet.
    throw new Failure("invalid passphrase:: wallet.Open", status.INVALID_ARGUMENT);
  }
  return record;
};
