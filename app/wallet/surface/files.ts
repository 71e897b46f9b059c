/** `nodeData`: a folder in which the full node stores its data. */
export type PathUse = "read" | "write" | "nodeData";

type Encoded = BufferEncoding | { encoding: BufferEncoding };

/**
 * Files that the user chose. All members but `confirmPath` are synchronous. They throw on errors, and for a path that the
 * user neither chose in a file dialog nor confirmed.
 */
export type FsBridge = {
  /**
   * Call it before a path from a form or a file dialog is used, here or by another object of the bridge. It asks the user
   * unless the path was chosen in a file dialog and is no link; a refusal rejects with "User rejected confirmation".
   */
  confirmPath: (path: string, use: PathUse) => Promise<void>;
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
