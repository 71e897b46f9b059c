/** The USB connection of the simulated Ledger: commands and answers are split into packets of 64 bytes. */
import { MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import { createDevice } from "./device.ts";
import { ledgerOf } from "./owner.ts";

const DESCRIPTION = { vendorId: 0x2c97, productId: 0x5011, productName: "Nano S Plus" };

const PACKET_SIZE = 64;
/** The packet header: channel, tag and packet number. */
const HEAD_SIZE = 5;
const TAG = 0x05;

const packetsOf = (answer: Uint8Array, channel: Uint8Array): Uint8Array[] => {
  const content = Uint8Array.of(answer.length >> 8, answer.length & 0xff, ...answer);
  const room = PACKET_SIZE - HEAD_SIZE;
  return Array.from({ length: Math.ceil(content.length / room) }, (_, number) => {
    const packet = new Uint8Array(PACKET_SIZE);
    packet.set([...channel, TAG, number >> 8, number & 0xff]);
    packet.set(content.subarray(number * room, (number + 1) * room), HEAD_SIZE);
    return packet;
  });
};

/** `directory` is the network's directory, if not the default. */
export const openPort = ({ testnet, directory }: { testnet: boolean; directory?: string }) => {
  const owner = ledgerOf(directory);
  const device = createDevice(owner, testnet ? TestNetParams : MainNetParams);
  let command: number[] = [];
  let answer: Promise<Uint8Array[]> = Promise.resolve([]);
  return {
    device: () => (owner.look().isPluggedIn ? DESCRIPTION : undefined),
    reset: () => {
      command = [];
      answer = Promise.resolve([]);
      device.reset();
    },
    write: (packet: Uint8Array) => {
      command.push(...packet.subarray(HEAD_SIZE));
      const size = (command[0] << 8) | command[1];
      if (command.length - 2 < size) return;
      const whole = Uint8Array.from(command.slice(2, 2 + size));
      command = [];
      answer = device.answer(whole).then((bytes) => (bytes ? packetsOf(bytes, packet.subarray(0, 2)) : []));
    },
    /** Returns undefined when the device is unplugged. */
    read: async () => (await answer).shift(),
  };
};
