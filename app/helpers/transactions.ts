/** Recognises mixing transactions by their output amounts. `isMixTx` is called for every transaction of a wallet. */
import {
  MaxAmount,
  P2PKHPkScriptSize,
  RedeemP2PKHSigScriptSize,
  TicketCommitmentScriptSize,
} from "#app/constants/tavrel.ts";
import { EstimateSerializeSizeFromScriptSizes } from "./scripts.ts";

/** The fields that are read of a decoded transaction; one without a prefix has neither. */
type Amounts = {
  readonly inputs?: readonly unknown[];
  readonly outputs?: readonly { readonly value: number }[];
};

/** The mixing denominations in atoms, largest first. */
const splitPoints = [36, 34, 32, 30, 28, 26, 24, 22, 20, 18].map((power) => 2 ** power);
const splitPointIndex = new Map(splitPoints.map((denomination, index) => [denomination, index]));

export type MixTxInfo =
  { isMix: true; mixDenom: number; mixCount: number } | { isMix: false; mixDenom?: undefined; mixCount?: undefined };

/**
 * Only the largest denomination that is paid at least three times matters: the transaction is a mix when at least half
 * of its outputs pay it.
 */
export const isMixTx = ({ inputs = [], outputs = [] }: Amounts): MixTxInfo => {
  if (outputs.length < 3 || inputs.length < 3) return { isMix: false };
  const counts = splitPoints.map(() => 0);
  for (const { value } of outputs) {
    const index = splitPointIndex.get(value);
    if (index !== undefined) counts[index] += 1;
  }
  const largest = counts.findIndex((count) => count >= 3);
  const mixCount = counts[largest];
  return largest >= 0 && 2 * mixCount >= outputs.length
    ? { isMix: true, mixDenom: splitPoints[largest], mixCount }
    : { isMix: false };
};

/** In whole atoms, like all amounts; for a fee below one atom returns the whole rate. */
const FeeForSerializeSize = (feePerKb: number, size: number): number => {
  const fee = Math.trunc((feePerKb * size) / 1000);
  if (fee === 0 && feePerKb > 0) return feePerKb;
  return fee < 0 || fee > MaxAmount ? MaxAmount : fee;
};

/** The size of a ticket purchase with a single key: one input, the ticket, its commitment and its change. */
const soloTicketTxSize = EstimateSerializeSizeFromScriptSizes(
  [RedeemP2PKHSigScriptSize],
  [P2PKHPkScriptSize + 1, TicketCommitmentScriptSize, P2PKHPkScriptSize + 1],
  0,
);

export type MixedSplitTxInfo = { isMix: boolean; ticketOutAmt: number; numTickets: number };

/** Whether a transaction splits mixed coins into amounts that each pay for one ticket and its fee. */
export const isMixedSplitTx = (
  { inputs = [], outputs = [] }: Amounts,
  feePerKb: number,
  ticketPrice: number,
): MixedSplitTxInfo => {
  const ticketOutAmt = ticketPrice + FeeForSerializeSize(feePerKb, soloTicketTxSize);
  const numTickets = outputs.filter(({ value }) => value === ticketOutAmt).length;
  const isMix = inputs.length >= 3 && numTickets >= 3 && outputs.length - numTickets >= 3;
  return isMix ? { isMix, ticketOutAmt, numTickets } : { isMix, ticketOutAmt: 0, numTickets: 0 };
};
