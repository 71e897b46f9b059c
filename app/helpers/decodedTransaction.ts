/** Decodes a raw transaction, and adds the addresses of its outputs. */
import type { DecodedTransactionRecord, OutputScript } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { decodeRawTransaction as decode } from "./msgTx.ts";
import { extractPkScriptAddrs } from "./scripts.ts";
import { addrFromSStxPkScrCommitment } from "./tickets.ts";

/**
 * A non-standard script at an odd index may be a ticket commitment, which contains the address to which the ticket's
 * coins return.
 */
export const outputScript = (script: Uint8Array, position: number, chainParams: ChainParams): OutputScript => {
  const classified = extractPkScriptAddrs(0, script, chainParams);
  if (classified.scriptClass !== 0 || position % 2 === 0) return classified;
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
      decodedScript: outputScript(output.script, position, chainParams),
    })),
  };
};
