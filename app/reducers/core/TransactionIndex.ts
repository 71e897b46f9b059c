/**
 * The transactions loaded so far: by hash, and in the order of their list.
 *
 * Adding returns a new index and leaves the old one unchanged. Both share their unchanged pages, so it is as fast with
 * a hundred thousand transactions as with ten. An unchanged page of `pages` stays the same array, so results can be
 * cached by page.
 */

import { Map as SharedMap } from "immutable";
import { required } from "#app/helpers/required.ts";

export type ListDirection = "desc" | "asc";

/** The fields of a record that an index needs. */
export type IndexedTransaction = {
  txHash: string;
  /** 0 or below while the transaction is unconfirmed */
  height: number;
  timestamp?: number;
  enterTimestamp?: number;
  leaveTimestamp?: number | null;
};

const PAGE_LENGTH = 256;

/** A hash as the key of a map. Its last digits are random already, and hashing the whole text would take longer. */
class HashKey {
  readonly #hash: string;

  constructor(hash: string) {
    this.#hash = hash;
  }

  hashCode(): number {
    return Number.parseInt(this.#hash.slice(-7), 16);
  }

  equals(other: unknown): boolean {
    return other instanceof HashKey && other.#hash === this.#hash;
  }
}

const heightOf = ({ height }: IndexedTransaction) => (height > 0 ? height : Number.POSITIVE_INFINITY);
const timeOf = ({ timestamp, leaveTimestamp, enterTimestamp }: IndexedTransaction) =>
  timestamp ?? leaveTimestamp ?? enterTimestamp ?? 0;

/** Positive when `a` is the newer one; 0 within one block, where the order of arrival is kept. */
const compareAge = (a: IndexedTransaction, b: IndexedTransaction): number =>
  heightOf(a) === heightOf(b) ? timeOf(a) - timeOf(b) : heightOf(a) - heightOf(b);

export class TransactionIndex<T extends IndexedTransaction> {
  readonly direction: ListDirection;
  readonly pages: readonly (readonly T[])[];
  readonly #byHash: SharedMap<HashKey, T>;

  private constructor(direction: ListDirection, pages: readonly (readonly T[])[], byHash: SharedMap<HashKey, T>) {
    this.direction = direction;
    this.pages = pages;
    this.#byHash = byHash;
  }

  static empty<T extends IndexedTransaction>(direction: ListDirection = "desc"): TransactionIndex<T> {
    return new TransactionIndex<T>(direction, [], SharedMap());
  }

  get size(): number {
    return this.#byHash.size;
  }

  get(hash: string): T | undefined {
    return this.#byHash.get(new HashKey(hash));
  }

  has(hash: string): boolean {
    return this.#byHash.has(new HashKey(hash));
  }

  /** All records in list order. */
  *[Symbol.iterator](): Generator<T> {
    for (const page of this.pages) yield* page;
  }

  /** Returns an index with these records added; they replace records with the same hash. */
  with(records: Iterable<T>): TransactionIndex<T> {
    return this.#edited((edit, byHash) => {
      for (const record of records) {
        const key = new HashKey(record.txHash);
        const old = byHash.get(key);
        if (old && compareAge(old, record) === 0) edit.replace(old, record);
        else {
          if (old) edit.remove(old);
          edit.insert(record);
        }
        byHash.set(key, record);
      }
    });
  }

  without(hashes: Iterable<string>): TransactionIndex<T> {
    return this.#edited((edit, byHash) => {
      for (const hash of hashes) {
        const key = new HashKey(hash);
        const old = byHash.get(key);
        if (!old) continue;
        edit.remove(old);
        byHash.delete(key);
      }
    });
  }

  #edited(work: (edit: PageEdit<T>, byHash: SharedMap<HashKey, T>) => void): TransactionIndex<T> {
    const edit = new PageEdit(this.pages, this.direction);
    const byHash = this.#byHash.withMutations((map) => work(edit, map));
    return byHash === this.#byHash ? this : new TransactionIndex(this.direction, edit.pages, byHash);
  }
}

/** Removes duplicates; of two records with the same hash the later one wins. */
export const newestFirst = <T extends IndexedTransaction>(records: readonly T[]): T[] => [
  ...TransactionIndex.empty<T>().with(records),
];

/** Changes the pages of an index, and copies only the changed ones. */
class PageEdit<T extends IndexedTransaction> {
  readonly pages: (readonly T[])[];
  readonly #own = new Set<readonly T[]>();
  readonly #sign: number;

  constructor(pages: readonly (readonly T[])[], direction: ListDirection) {
    this.pages = [...pages];
    this.#sign = direction === "asc" ? 1 : -1;
  }

  insert(record: T): void {
    const [at, index] = this.#placeAfter(record);
    const page = this.#writable(at);
    page.splice(index, 0, record);
    if (page.length <= PAGE_LENGTH) return;
    const rest = page.splice(index === page.length - 1 ? index : PAGE_LENGTH / 2);
    this.#own.add(rest);
    this.pages.splice(at + 1, 0, rest);
  }

  replace(old: T, record: T): void {
    const [at, index] = this.#placeOf(old);
    this.#writable(at)[index] = record;
  }

  remove(old: T): void {
    const [at, index] = this.#placeOf(old);
    const page = this.#writable(at);
    page.splice(index, 1);
    if (page.length === 0) this.pages.splice(at, 1);
  }

  /** The position after all records that sort before this one or equal to it. */
  #placeAfter(record: T): [page: number, index: number] {
    const stands = (other: T) => this.#sign * compareAge(other, record) <= 0;
    const last = this.pages.at(-1);
    // a list is read in its order, so most records are added at its end
    if (last?.length && stands(last[last.length - 1] as T)) return [this.pages.length - 1, last.length];
    const at = Math.max(0, countWhile(this.pages, (page) => page[0] !== undefined && stands(page[0])) - 1);
    return [at, countWhile(this.pages[at] ?? [], stands)];
  }

  #placeOf(record: T): [page: number, index: number] {
    let [at, index] = this.#placeAfter(record);
    let page = required(this.pages[at], "page of this transaction");
    while (page[--index] !== record) {
      if (index > 0) continue;
      page = required(this.pages[--at], "such transaction");
      index = page.length;
    }
    return [at, index];
  }

  #writable(at: number): T[] {
    const page = this.pages[at] ?? [];
    if (this.#own.has(page)) return page as T[];
    const copy = [...page];
    this.#own.add(copy);
    this.pages[at] = copy;
    return copy;
  }
}

/** Binary search: the number of items at the start for which the test holds. */
const countWhile = <T>(items: readonly T[], test: (item: T) => boolean): number => {
  let low = 0;
  let high = items.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (test(items[middle] as T)) low = middle + 1;
    else high = middle;
  }
  return low;
};
