/*
 * Checks that the opcode table and the exported constants agree, first as a whole, then on sample
 * bytes at the edges of the length rules, and last on the aliases.
 */
import { expect, it } from "vitest";
import * as opcode from "./opcode.ts";

const { opcodeArray, ...constants } = opcode;

it("has one entry for each byte, under the name of its constant", () => {
  // Equality with 0 to 255 in order rules out a gap, a duplicate or a misplaced entry, so a byte
  // can serve as index.
  expect(opcodeArray.map(({ value }) => value)).toEqual(Array.from({ length: 256 }, (_, value) => value));
  for (const { name, value } of opcodeArray) expect(constants).toHaveProperty(name, value);
  // 256 byte names plus the four aliases; another exported constant breaks this count.
  expect(Object.keys(constants)).toHaveLength(260);
});

// OP_DATA_75 gives 1 + 75 = 76, the last fixed length before the negative ones.
it.each([
  [0x00, "OP_0", 1],
  [0x01, "OP_DATA_1", 2],
  [0x4b, "OP_DATA_75", 76],
  [0x4c, "OP_PUSHDATA1", -1],
  [0x4d, "OP_PUSHDATA2", -2],
  [0x4e, "OP_PUSHDATA4", -4],
  [0x4f, "OP_1NEGATE", 1],
  [0x51, "OP_1", 1],
  [0x60, "OP_16", 1],
  [0x6a, "OP_RETURN", 1],
  [0x76, "OP_DUP", 1],
  [0x87, "OP_EQUAL", 1],
  [0x8a, "OP_ROTL", 1],
  [0xa5, "OP_WITHIN", 1],
  [0xa8, "OP_BLAKE256", 1],
  [0xa9, "OP_HASH160", 1],
  [0xac, "OP_CHECKSIG", 1],
  [0xb1, "OP_CHECKLOCKTIMEVERIFY", 1],
  [0xb2, "OP_CHECKSEQUENCEVERIFY", 1],
  [0xba, "OP_SSTX", 1],
  [0xbe, "OP_CHECKSIGALT", 1],
  [0xc0, "OP_SHA256", 1],
  [0xc1, "OP_UNKNOWN193", 1],
  [0xfc, "OP_UNKNOWN252", 1],
  [0xff, "OP_INVALIDOPCODE", 1],
])("byte %i is %s of length %i", (value, name, length) => {
  expect(opcodeArray[value]).toEqual({ value, name, length });
});

it("has four opcodes with a second name", () => {
  // In hexadecimal, 81 is 0x51 (OP_1), 177 is 0xb1 and 178 is 0xb2.
  expect(constants).toMatchObject({ OP_FALSE: 0, OP_TRUE: 81, OP_NOP2: 177, OP_NOP3: 178 });
});
