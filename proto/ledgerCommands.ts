/**
 * How the messages of `ledger.proto` are sent: a Ledger accepts commands of at most 255 bytes, so requests and replies
 * are split into pieces. The vendor does not use this command class: devices on sale reject these commands as unknown.
 */
export const COMMAND_CLASS = 0x54;

/** Sends a piece of a request. The response to the last piece contains the first piece of the reply. */
export const WRITE = 0x01;
/** The first parameter of `WRITE`: whether more pieces follow. */
export const [MORE, LAST] = [0, 1];

/** Requests the next piece of the reply. A piece shorter than `PIECE_SIZE` is the last one. */
export const READ = 0x02;

export const PIECE_SIZE = 250;

/** The last piece is always shorter than `PIECE_SIZE`, if necessary empty, because that marks the end. */
export const piecesOf = (message: Uint8Array): Uint8Array[] =>
  Array.from({ length: Math.floor(message.length / PIECE_SIZE) + 1 }, (_, i) =>
    message.subarray(i * PIECE_SIZE, (i + 1) * PIECE_SIZE),
  );
