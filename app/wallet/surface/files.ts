/** Files that the user chose. All members work at once and raise their errors. */
export type FsBridge = {
  /** Asks before it overwrites; raises "User canceled file overwrite" on a refusal. */
  openWritable: (path: string) => string;
  writeSync: (handle: string, data: string | Uint8Array) => number;
  /** Puts the file in its place; one that is given up leaves what was there. */
  closeSync: (handle: string, isGivenUp?: boolean) => void;
  readFileSync: {
    (path: string, options?: null): Uint8Array;
    (path: string, options: BufferEncoding | { encoding: BufferEncoding }): string;
  };
  joinPaths: (...parts: string[]) => string;
};
