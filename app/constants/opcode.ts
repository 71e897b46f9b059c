/** The coin's script opcodes, for decoding scripts and recognising their types; no script is executed. */
import * as names from "./opcodeNames.ts";

export * from "./opcodeNames.ts";

export const OP_FALSE = names.OP_0;
export const OP_TRUE = names.OP_1;
export const OP_NOP2 = names.OP_CHECKLOCKTIMEVERIFY;
export const OP_NOP3 = names.OP_CHECKSEQUENCEVERIFY;

export type OpcodeEntry = {
  readonly value: number;
  readonly name: string;
  /** The number of bytes of the opcode with its data; -k if the data is preceded by its length in k bytes. */
  readonly length: number;
};

const lengthOf = (value: number): number => {
  if (value >= names.OP_DATA_1 && value <= names.OP_DATA_75) return 1 + value;
  if (value === names.OP_PUSHDATA1) return -1;
  if (value === names.OP_PUSHDATA2) return -2;
  return value === names.OP_PUSHDATA4 ? -4 : 1;
};

/** The entry of byte b is entry b. */
export const opcodeArray: readonly OpcodeEntry[] = Object.entries(names)
  .map(([name, value]) => ({ value, name, length: lengthOf(value) }))
  .sort((a, b) => a.value - b.value);
