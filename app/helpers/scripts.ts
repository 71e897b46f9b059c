/**
 * Recognises the few fixed forms of output script that a wallet pays to, and shows any script as text. No function here
 * executes a script or throws. Classifying is slow, since it creates text and a hash for each output: use it for the
 * displayed transactions, never for a whole history.
 */
import {
  OP_1,
  OP_2,
  OP_CHECKSIG,
  OP_CHECKSIGALT,
  OP_DATA_20,
  OP_DUP,
  OP_EQUAL,
  OP_EQUALVERIFY,
  OP_HASH160,
  OP_SSGEN,
  OP_SSRTX,
  OP_SSTX,
  OP_SSTXCHANGE,
  type OpcodeEntry,
  opcodeArray,
} from "#app/constants/opcode.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "./addresses.ts";
import { rawToHex } from "./byteActions.ts";
import { VarIntSerializeSize } from "./varInt.ts";

// The wallet daemon's numbers for script classes.
const NonStandardTy = 0;
const PubKeyHashTy = 2;
const ScriptHashTy = 3;
const StakeSubmissionTy = 6;
const StakeGenTy = 7;
const StakeRevocationTy = 8;
const StakeSubChangeTy = 9;
const PubkeyHashAltTy = 11;

const stakeClasses = new Map([
  [OP_SSTX as number, StakeSubmissionTy],
  [OP_SSGEN, StakeGenTy],
  [OP_SSRTX, StakeRevocationTy],
  [OP_SSTXCHANGE, StakeSubChangeTy],
]);

export type DecodedScript =
  | {
      scriptClass: number;
      /** null for an unknown form of script, which has class 0 */
      address: string | null;
      requiredSig: number;
      /** The script as text. */
      asm: string;
      error?: undefined;
    }
  | { error: string; scriptClass?: undefined; address?: undefined; requiredSig?: undefined; asm?: undefined };

type ParsedOpcode = { opcode: OpcodeEntry; data?: Uint8Array };

/** After an error, `retScript` contains the script's elements before it. */
type ParsedScript = { retScript: ParsedOpcode[]; error?: string };

const parseScript = (script: Uint8Array): ParsedScript => {
  const retScript: ParsedOpcode[] = [];
  let at = 0;
  while (at < script.length) {
    const opcode = opcodeArray[script[at]];
    const { name, length } = opcode;
    if (length === 1) {
      retScript.push({ opcode });
      at += 1;
      continue;
    }
    const needed = Math.abs(length);
    const remaining = script.length - at - (length < 0 ? 1 : 0);
    if (remaining < needed) {
      return {
        retScript,
        error: `opcode ${name} requires ${needed} bytes, but script only has ${remaining} remaining.`,
      };
    }
    let start = at + 1;
    let count = length - 1;
    if (length < 0) {
      count = 0;
      for (let i = 0; i < needed; i++) count |= script[start + i] << (8 * i);
      start += needed;
      const left = script.length - start;
      // Four bytes are decoded as a signed number.
      if (count < 0 || count > left) {
        return { retScript, error: `opcode ${name} pushes ${count} bytes, but script only has ${left} remaining` };
      }
    }
    at = start + count;
    retScript.push({ opcode, data: script.subarray(start, at) });
  }
  return { retScript };
};

const printPop = ({ opcode, data }: ParsedOpcode): string => (data ? `${opcode.name} ${rawToHex(data)}` : opcode.name);

const extractPubKeyHash = (script: Uint8Array): Uint8Array | undefined =>
  script.length === 25 &&
  script[0] === OP_DUP &&
  script[1] === OP_HASH160 &&
  script[2] === OP_DATA_20 &&
  script[23] === OP_EQUALVERIFY &&
  script[24] === OP_CHECKSIG
    ? script.subarray(3, 23)
    : undefined;

const extractScriptHash = (script: Uint8Array): Uint8Array | undefined =>
  script.length === 23 && script[0] === OP_HASH160 && script[1] === OP_DATA_20 && script[22] === OP_EQUAL
    ? script.subarray(2, 22)
    : undefined;

/** A public-key hash with an alternative signature type, which a small integer names. */
const extractPubKeyHashAltDetails = (script: Uint8Array) =>
  script.length === 26 &&
  script[0] === OP_DUP &&
  script[1] === OP_HASH160 &&
  script[2] === OP_DATA_20 &&
  script[23] === OP_EQUALVERIFY &&
  (script[24] === OP_1 || script[24] === OP_2) &&
  script[25] === OP_CHECKSIGALT
    ? ({
        hash: script.subarray(3, 23),
        addressId: script[24] === OP_1 ? "PKHEdwardsAddrID" : "PKHSchnorrAddrID",
      } as const)
    : undefined;

type Payee = { scriptClass: number; address: string };

const ordinaryPayee = (script: Uint8Array, params: ChainParams): Payee | undefined => {
  const pubKeyHash = extractPubKeyHash(script);
  if (pubKeyHash) return { scriptClass: PubKeyHashTy, address: checkEncode(pubKeyHash, params.PubKeyHashAddrID) };
  const scriptHash = extractScriptHash(script);
  if (scriptHash) return { scriptClass: ScriptHashTy, address: checkEncode(scriptHash, params.ScriptHashAddrID) };
};

const payee = (script: Uint8Array, params: ChainParams): Payee | undefined => {
  const stakeClass = stakeClasses.get(script[0]);
  if (stakeClass) {
    const tagged = ordinaryPayee(script.subarray(1), params);
    return tagged && { ...tagged, scriptClass: stakeClass };
  }
  const alt = extractPubKeyHashAltDetails(script);
  if (alt) return { scriptClass: PubkeyHashAltTy, address: checkEncode(alt.hash, params[alt.addressId]) };
  return ordinaryPayee(script, params);
};

export const extractPkScriptAddrs = (scriptVersion: number, script: Uint8Array, params: ChainParams): DecodedScript => {
  if (scriptVersion !== 0) return { error: "invalid script version" };
  const { retScript, error } = parseScript(script);
  if (error) return { error };
  const asm = retScript.map(printPop).join(" ");
  const paid = payee(script, params);
  return paid ? { ...paid, requiredSig: 1, asm } : { scriptClass: NonStandardTy, address: null, requiredSig: 0, asm };
};

// In the full serialization an input takes 41 bytes in the prefix and 16 in the witness, plus its script.
const EstimateInputSize = (scriptSize: number): number => 41 + 16 + VarIntSerializeSize(scriptSize) + scriptSize;

const EstimateOutputSize = (scriptSize: number): number => 8 + 2 + VarIntSerializeSize(scriptSize) + scriptSize;

/** The size of a signed transaction with scripts of these sizes; a change script of 0 bytes means no change. */
export const EstimateSerializeSizeFromScriptSizes = (
  inputScriptSizes: readonly number[],
  outputScriptSizes: readonly number[],
  changeScriptSize: number,
): number => {
  const outputs = changeScriptSize > 0 ? [...outputScriptSizes, changeScriptSize] : outputScriptSizes;
  const sum = (sizes: readonly number[], estimate: (size: number) => number): number =>
    sizes.reduce((total, size) => total + estimate(size), 0);
  return (
    12 +
    2 * VarIntSerializeSize(inputScriptSizes.length) +
    VarIntSerializeSize(outputs.length) +
    sum(inputScriptSizes, EstimateInputSize) +
    sum(outputs, EstimateOutputSize)
  );
};
