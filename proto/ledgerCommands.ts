/**
 * How the messages of `ledger.proto` travel: a Ledger takes commands of at most 255 bytes, so both a request and its
 * reply come in pieces. The command class is none of the maker's: any real device refuses these commands as unknown.
 */
export const COMMAND_CLASS = 0x54;

/** Hands over a piece of a request. The last one is answered with the reply's first piece. */
export const WRITE = 0x01;
/** First parameter of `WRITE`. */
export const [MORE, LAST] = [0, 1];

/** Asks for the reply's next piece. A piece that isn't full is the last. */
export const READ = 0x02;

export const PIECE_SIZE = 250;

/** At least one piece, the last one not full. */
export const piecesOf = (message: Uint8Array): Uint8Array[] =>
  Array.from({ length: Math.floor(message.length / PIECE_SIZE) + 1 }, (_, i) =>
    message.subarray(i * PIECE_SIZE, (i + 1) * PIECE_SIZE),
  );
