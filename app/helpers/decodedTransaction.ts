/** Decodes a raw transaction, and adds the addresses of its outputs. */

import { OP_SSTX } from "#app/constants/opcodeNames.ts";
import type { DecodedTransactionRecord, OutputScript } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { type DecodedOutput, decodeRawTransaction as decode } from "./msgTx.ts";
import { extractPkScriptAddrs } from "./scripts.ts";
import { addrFromSStxPkScrCommitment } from "./tickets.ts";

/**
 * The classified script of one of a transaction's outputs. A ticket's outputs at odd indexes contain the address to which
 * its coins return; in any other transaction, such a script would show a payment that doesn't exist.
 */
export const outputScript = (
  outputs: readonly Pick<DecodedOutput, "script">[],
  position: number,
  chainParams: ChainParams,
): OutputScript => {
  const { script } = outputs[position];
  const classified = extractPkScriptAddrs(0, script, chainParams);
  const isCommitment = position % 2 === 1 && outputs[0].script[0] === OP_SSTX;
  if (classified.scriptClass !== 0 || !isCommitment) return classified;
  const { address, error } = addrFromSStxPkScrCommitment(script, chainParams);
  return address && !error ? { address, scriptClass: 0, requiredSig: 0 } : classified;
};

export const decodeRawTransaction = (transaction: Uint8Array, chainParams: ChainParams): DecodedTransactionRecord => {
  if (!(transaction instanceof Uint8Array)) throw new Error("rawtx requested for decoding is not an acceptable object");
  if (!chainParams) throw new Error("chainParams can not be undefined");
  const decoded = decode(transaction);
  return {
    ...decoded,
    outputs: decoded.outputs.map((output, position) => ({
      ...output,
      decodedScript: outputScript(decoded.outputs, position, chainParams),
    })),
  };
};
