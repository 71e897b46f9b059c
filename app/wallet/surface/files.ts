type Encoded = BufferEncoding | { encoding: BufferEncoding };

/** Files that the user chose. All members are synchronous and throw on errors. */
export type FsBridge = {
  /** Asks before it overwrites; throws "User canceled file overwrite" on a refusal. */
  openWritable: (path: string) => string;
  writeSync: (handle: string, data: string | Uint8Array) => number;
  /** Writes the complete file; with `isGivenUp`, the existing file stays unchanged. */
  closeSync: (handle: string, isGivenUp?: boolean) => void;
  readFileSync: {
    (path: string, options?: null): Uint8Array;
    (path: string, options: Encoded): string;
    (path: string, options?: Encoded | null): Uint8Array | string;
  };
  joinPaths: (...parts: string[]) => string;
};
