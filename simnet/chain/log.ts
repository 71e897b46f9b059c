/** The shared log of the network: a file with one entry per line, only ever appended to, read by every program. */
import { closeSync, fstatSync, ftruncateSync, mkdirSync, openSync, readSync, writeSync } from "node:fs";
import { dirname } from "node:path";
import type { Entry } from "./chain.ts";

const LINE_END = 10;

export class Log {
  private readonly file: number;
  /** The position up to which the entries were read. */
  private read = 0;

  constructor(path: string) {
    mkdirSync(dirname(path), { recursive: true });
    this.file = openSync(path, "a+");
  }

  /** Returns the complete entries that were added since the last call. */
  *news(): Generator<Entry> {
    const bytes = Buffer.alloc(fstatSync(this.file).size - this.read);
    let filled = 0;
    while (filled < bytes.length) {
      const count = readSync(this.file, bytes, filled, bytes.length - filled, this.read + filled);
      if (count === 0) break;
      filled += count;
    }
    const from = this.read;
    let start = 0;
    for (let end = bytes.indexOf(LINE_END); end >= 0 && end < filled; end = bytes.indexOf(LINE_END, start)) {
      const line = bytes.toString("utf8", start, end);
      start = end + 1;
      this.read = from + start;
      yield JSON.parse(line);
    }
  }

  /** For the leader only: removes an incomplete entry, left by a previous leader that was killed while writing. */
  mend(): void {
    if (fstatSync(this.file).size > this.read) ftruncateSync(this.file, this.read);
  }

  /** For the leader only, which applies the entries itself. */
  append(entries: readonly Entry[]): void {
    const bytes = Buffer.from(entries.map((entry) => `${JSON.stringify(entry)}\n`).join(""));
    for (let written = 0; written < bytes.length; ) written += writeSync(this.file, bytes, written);
    this.read += bytes.length;
  }

  close(): void {
    closeSync(this.file);
  }
}
