/** Firmware files of the simulated device: the model, the version, the program, and a checksum. */
import { createHash } from "node:crypto";
import { Refusal } from "./dialogue.ts";
import type { Memory } from "./memory.ts";

const MAGIC = "TRZSIM";
const HEAD = MAGIC.length + 4;
const CHECKSUM = 32;

const checksumOf = (bytes: Uint8Array): Buffer => createHash("sha256").update(bytes).digest();

export const makeFirmware = ({ model, version }: Pick<Memory, "model" | "version">, size = 200_000): Buffer => {
  const content = Buffer.concat([Buffer.from(MAGIC + model), Uint8Array.from(version), Buffer.alloc(size, "program")]);
  return Buffer.concat([content, checksumOf(content)]);
};

/** Returns the version. Throws unless the file is a complete firmware for the model. */
export const readFirmware = (file: Buffer, model: Memory["model"]): Memory["version"] => {
  const content = file.subarray(0, -CHECKSUM);
  const isWhole = file.length > HEAD + CHECKSUM && checksumOf(content).equals(file.subarray(-CHECKSUM));
  if (!isWhole || !content.toString("latin1").startsWith(MAGIC)) throw new Refusal("Invalid firmware header");
  if (content.toString("latin1", MAGIC.length, MAGIC.length + 1) !== model) {
    throw new Refusal("Firmware is for another model");
  }
  return [...content.subarray(HEAD - 3, HEAD)] as Memory["version"];
};
