/** The wallet's keys. Addresses are derived up to the gap limit after the last used one of each branch. */

import type { HDKey } from "@scure/bip32";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { required } from "#app/helpers/required.ts";
import { hash160, readExtendedKey } from "#simnet/chain/keys.ts";
import type { AccountRecord, BranchNumber, ImportedKey } from "./record.ts";

/**
 * Imported keys come from no account's extended key, so they are filed under this number,
 * 2147483647, and always in branch 0.
 */
export const IMPORTED_ACCOUNT = 2 ** 31 - 1;

export type Owner = {
  account: number;
  branch: BranchNumber;
  index: number;
  publicKey: Uint8Array;
  address: string;
};

/**
 * A compressed public key has 33 bytes, so 66 hex digits. A record joins the keys of a branch
 * without separators: key 2 takes digits 132 to 197, and the string's length divided by 66 is the
 * next index to derive.
 */
const KEY_DIGITS = 66;

/** The hash of a key, as the key of a map. */
export const hashKey = (hash: Uint8Array): string => Buffer.from(hash.buffer, hash.byteOffset, 20).toString("latin1");

/**
 * Finds the owner of a key hash among all keys added so far. The derived keys themselves are kept
 * in the account records, which this class extends in place; the maps start empty and are filled
 * again by `addAccount` and `addImported`.
 */
export class AddressBook {
  gapLimit: number;
  private readonly params: ChainParams;
  private readonly owners = new Map<string, Owner>();
  private readonly branches = new Map<string, HDKey>();
  /** The last index that received a payment in the chain; -1 if there is none. */
  private readonly lastUsed = new Map<string, number>();

  constructor(params: ChainParams, gapLimit: number) {
    this.params = params;
    this.gapLimit = gapLimit;
  }

  /**
   * Registers the keys that the record already holds without deriving them again, then derives
   * those still missing up to the gap limit.
   */
  addAccount(account: AccountRecord): void {
    for (const branch of [0, 1] as const) {
      const known = account.keys[branch].match(/.{66}/g) ?? [];
      for (const [index, key] of known.entries()) this.add(account.number, branch, index, Buffer.from(key, "hex"));
      this.lookAhead(account, branch);
    }
  }

  addImported({ publicKey }: ImportedKey, index: number): void {
    this.add(IMPORTED_ACCOUNT, 0, index, Buffer.from(publicKey, "hex"));
  }

  find(keyHash: string): Owner | undefined {
    return this.owners.get(keyHash);
  }

  lastUsedIndex(account: number, branch: BranchNumber): number {
    return this.lastUsed.get(`${account}/${branch}`) ?? -1;
  }

  /** Marks the address as used. */
  use({ account, branch, index }: Owner, record: AccountRecord | undefined): void {
    // Imported keys have no account record and no successors, so there is nothing to mark. An
    // older index must not move the mark back.
    if (!record || index <= this.lastUsedIndex(account, branch)) return;
    this.lastUsed.set(`${account}/${branch}`, index);
    // A payment may hit an address that was not handed out yet: with next 3 and a payment to index
    // 7, next becomes 8.
    if (record.next[branch] <= index) record.next[branch] = index + 1;
    this.lookAhead(record, branch);
  }

  /** Returns an address of an account's branch, and derives it if necessary. */
  at(account: AccountRecord, branch: BranchNumber, index: number): Owner {
    while (account.keys[branch].length / KEY_DIGITS <= index) this.derive(account, branch);
    const key = Buffer.from(account.keys[branch].slice(index * KEY_DIGITS, (index + 1) * KEY_DIGITS), "hex");
    return required(this.owners.get(hashKey(hash160(key))), "owner of this key");
  }

  private lookAhead(account: AccountRecord, branch: BranchNumber): void {
    // With index 4 as the last used, next at 3 and a gap limit of 20, this wants max(5, 3) + 20 =
    // 25 keys, so indexes 0 to 24.
    const wanted = Math.max(this.lastUsedIndex(account.number, branch) + 1, account.next[branch]) + this.gapLimit;
    while (account.keys[branch].length / KEY_DIGITS < wanted) this.derive(account, branch);
  }

  private derive(account: AccountRecord, branch: BranchNumber): void {
    const name = `${account.number}/${branch}`;
    let node = this.branches.get(name);
    if (!node) {
      node = readExtendedKey(account.publicKey, this.params).deriveChild(branch);
      this.branches.set(name, node);
    }
    // Must be read before the new key is appended, since the string's length is the counter.
    const index = account.keys[branch].length / KEY_DIGITS;
    const publicKey = required(node.deriveChild(index).publicKey, "public key");
    account.keys[branch] += Buffer.from(publicKey).toString("hex");
    this.add(account.number, branch, index, publicKey);
  }

  private add(account: number, branch: BranchNumber, index: number, publicKey: Uint8Array): void {
    const hash = hash160(publicKey);
    const address = checkEncode(hash, this.params.PubKeyHashAddrID);
    this.owners.set(hashKey(hash), { account, branch, index, publicKey, address });
  }
}
