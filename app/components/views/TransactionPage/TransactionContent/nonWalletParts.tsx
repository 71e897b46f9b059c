/*
 * Finds the inputs and outputs of a decoded transaction that are not the wallet's, and prepares
 * them for display. An entry is the wallet's if its place in the decoded list equals the index of
 * one of the wallet's entries, so both have to count in the transaction's own order.
 */
import type { ReactNode } from "react";
import type { CompletedTransaction } from "#app/actions/transactions/transactionInputs.ts";
import { Balance } from "#app/components/shared/index.ts";
import { OP_RETURN } from "#app/constants/opcode.ts";
import type { DecodedTransactionRecord } from "#app/constants/records.ts";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";

/** Includes the inputs' amounts if the wallet knows them. */
export type DecodedTransaction = DecodedTransactionRecord | CompletedTransaction;

/**
 * The key is the place in the whole transaction, so the keys of a list can have gaps.
 */
export type NonWalletPart = { key: number; address: string; amount: ReactNode };

type Input = DecodedTransaction["inputs"][number];
type Output = DecodedTransaction["outputs"][number];

/**
 * An input names the output it spends, not an address, so that reference is shown instead. The
 * amount is chosen by which field exists, so an amountIn of 0 is still used.
 */
const mapNonWalletInput = (input: Input): Omit<NonWalletPart, "key"> => ({
  address: `${input.prevTxId}:${input.outputIndex}`,
  amount: <Balance amount={"amountIn" in input ? input.amountIn : input.valueIn} />,
});

const mapNonWalletOutput = ({ value, script, decodedScript }: Output): Omit<NonWalletPart, "key"> => {
  const { address, asm } = decodedScript;
  // it pays nobody, and only contains data
  const isData = !address && script[0] === OP_RETURN;
  // Without an address, the script's text is shown. Its amount stays visible unless the script
  // only carries data.
  return {
    address: address || `[script] - ${asm ?? ""}`,
    amount: isData ? "[null data]" : <Balance amount={value} />,
  };
};

/** The inputs and outputs of others. They are only known from the decoded transaction. */
export const nonWalletParts = (
  { txInputs, txOutputs }: Pick<NormalizedWalletTransaction, "txInputs" | "txOutputs">,
  decoded: DecodedTransaction | undefined,
) => {
  const others = <Part,>(
    parts: readonly Part[] = [],
    own: readonly { index: number }[],
    map: (part: Part) => object,
  ) => {
    // If the wallet owns index 1 of three outputs, places 0 and 2 remain, with 0 and 2 as their
    // keys.
    const ownPlaces = new Set(own.map(({ index }) => index));
    return parts.flatMap((part, place) =>
      ownPlaces.has(place) ? [] : [{ key: place, ...map(part) } as NonWalletPart],
    );
  };
  return {
    inputs: others<Input>(decoded?.inputs, txInputs, mapNonWalletInput),
    outputs: others<Output>(decoded?.outputs, txOutputs, mapNonWalletOutput),
  };
};
