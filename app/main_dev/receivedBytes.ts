/** Asks Linux what an end of a TCP connection within this machine has received, also one of another process. */
import { loadKoffi } from "./libtradec.ts";

export type End = { address: string; port: number };

// <linux/netlink.h>, <linux/inet_diag.h> and <linux/tcp.h>
const NETLINK = [16, 0x8_0003, 4] as const;
const WITHOUT_WAITING = 0x40;
const SOCK_DIAG_BY_FAMILY = 20;
const INET_DIAG_INFO = 2;
const BYTES_RECEIVED = 128;

const openSystem = () => {
  const koffi = loadKoffi();
  const system = koffi.load(null);
  const transfer = (name: string) =>
    system.func(name, "int64_t", ["int", koffi.pointer("uint8_t"), "size_t", "int"]) as (
      socket: number,
      bytes: Buffer,
      length: number,
      flags: number,
    ) => number;
  return {
    socket: system.func("socket", "int", ["int", "int", "int"]) as (...kind: readonly number[]) => number,
    close: system.func("close", "int", ["int"]) as (socket: number) => number,
    send: transfer("send"),
    receive: transfer("recv"),
  };
};

let system: ReturnType<typeof openSystem> | undefined;

const createRequest = (own: End, other: End): Buffer => {
  const request = Buffer.alloc(72);
  request.writeUInt32LE(request.length, 0);
  request.writeUInt16LE(SOCK_DIAG_BY_FAMILY, 4);
  request.writeUInt16LE(1, 6);
  // IPv4, TCP, with its details, in any state
  request.set([2, 6, 1 << (INET_DIAG_INFO - 1)], 16);
  request.writeInt32LE(-1, 20);
  request.writeUInt16BE(own.port, 24);
  request.writeUInt16BE(other.port, 26);
  request.set(own.address.split(".").map(Number), 28);
  request.set(other.address.split(".").map(Number), 44);
  // any connection with these ends
  request.fill(0xff, 64);
  return request;
};

/** Finds the details in the answer, behind the connection's description. */
const findDetails = (answer: Buffer): Buffer | undefined => {
  if (answer.length < 88 || answer.readUInt16LE(4) !== SOCK_DIAG_BY_FAMILY) return undefined;
  for (let at = 88; at + 4 <= answer.length; ) {
    const length = answer.readUInt16LE(at);
    if (answer.readUInt16LE(at + 2) === INET_DIAG_INFO) return answer.subarray(at + 4, at + length);
    at += Math.max(4, Math.ceil(length / 4) * 4);
  }
  return undefined;
};

/** Returns undefined if there is no such connection, or the system can't tell. */
export const receivedBytes = (own: End, other: End): number | undefined => {
  system ??= openSystem();
  const socket = system.socket(...NETLINK);
  if (socket < 0) return undefined;
  try {
    const request = createRequest(own, other);
    if (system.send(socket, request, request.length, 0) < 0) return undefined;
    const answer = Buffer.alloc(4096);
    const length = system.receive(socket, answer, answer.length, WITHOUT_WAITING);
    const details = findDetails(answer.subarray(0, Math.max(0, Number(length))));
    return details && Number(details.readBigUInt64LE(BYTES_RECEIVED));
  } finally {
    system.close(socket);
  }
};
