/**
 * The wallet daemon's messages to the main process. Each is a frame: version (1 byte, always 1), length of the name (1
 * byte), name, length of the payload (4 bytes, little-endian), payload.
 */

type OnMessage = (name: string, payload: Buffer) => void;

/** Calls back for every complete frame in order, and returns the bytes of the incomplete one. */
export const DecodeDaemonIPCData = (bytes: Buffer, onMessage: OnMessage): Buffer => {
  let rest = bytes;
  while (rest.length > 0) {
    if (rest[0] !== 1) throw new Error("Wrong protocol version when decoding IPC data");
    if (rest.length < 2) break;
    const nameEnd = 2 + rest[1];
    const payloadStart = nameEnd + 4;
    if (rest.length < payloadStart) break;
    const end = payloadStart + rest.readUInt32LE(nameEnd);
    if (rest.length < end) break;
    onMessage(rest.toString("utf8", 2, nameEnd), rest.subarray(payloadStart, end));
    rest = rest.subarray(end);
  }
  return rest;
};

/** Handles the chunks of a stream, which may split frames anywhere. */
export const createMessageReader = (onMessage: OnMessage): ((chunk: Buffer) => void) => {
  let kept: Buffer = Buffer.alloc(0);
  return (chunk) => {
    kept = DecodeDaemonIPCData(Buffer.concat([kept, chunk]), onMessage);
  };
};
