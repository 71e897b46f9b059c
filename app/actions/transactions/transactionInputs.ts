/**
 * Decodes raw transactions together with the outputs that they spend: for the transaction page, and for signing on a
 * device.
 */
import { wallet } from "#app/bridge.ts";
import type { DecodedTransactionRecord, UnspentOutput } from "#app/constants/records.ts";
import { hexToBytes } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction as decode } from "#app/helpers/decodedTransaction.ts";
import { chainParams, requireWalletService } from "#app/selectors/index.ts";
import type { Command, Step } from "#app/store/index.ts";

type Input = DecodedTransactionRecord["inputs"][number];

/** `outpoint` is the output that the input spends, as its hash and index. */
export type CompletedInput = Input & { amountIn: number; outpointAddress?: string | null; outpoint: string };
export type CompletedTransaction = Omit<DecodedTransactionRecord, "inputs"> & { inputs: CompletedInput[] };

export const decodeRawTransaction =
  (rawTx: string, txHash: string): Step<DecodedTransactionRecord> =>
  (dispatch, getState) => {
    const decodedTx = decode(hexToBytes(rawTx), chainParams(getState()));
    dispatch({ type: "DECODERAWTXS_SUCCESS", decodedTx, hash: txHash });
    return decodedTx;
  };

const previousTransaction =
  (txHash: string): Command<DecodedTransactionRecord & { hash: string }> =>
  async (_dispatch, getState) => {
    const found = await wallet.getTransaction(requireWalletService(getState()), txHash);
    if (!found?.rawTx) throw new Error(`Transaction ${txHash} not found`);
    return { ...decode(hexToBytes(found.rawTx), chainParams(getState())), hash: txHash };
  };

/** The transactions whose outputs are spent, without duplicates, in the order of the inputs. */
export const getTxFromInputs =
  ({ inputs }: Pick<DecodedTransactionRecord, "inputs">): Command<(DecodedTransactionRecord & { hash: string })[]> =>
  (dispatch) => {
    const hashes = [...new Set(inputs.map(({ prevTxId }) => prevTxId))];
    return Promise.all(hashes.map((hash) => dispatch(previousTransaction(hash))));
  };

/** Returns the transaction with the amount and origin of each input. */
export const withSpentOutputs = (
  decodedTx: DecodedTransactionRecord,
  previous: readonly (DecodedTransactionRecord & { hash: string })[],
): CompletedTransaction => {
  const spent = new Map(previous.map((transaction) => [transaction.hash, transaction]));
  const inputs = decodedTx.inputs.map((input) => {
    const outpoint = `${input.prevTxId}:${input.outputIndex}`;
    const output = spent.get(input.prevTxId)?.outputs[input.outputIndex];
    if (!output) throw new Error(`Unknown outpoint ${outpoint} not found`);
    return { ...input, amountIn: output.value, outpointAddress: output.decodedScript.address, outpoint };
  });
  return { ...decodedTx, inputs };
};

export const getAmountFromTxInputs =
  (decodedTx: DecodedTransactionRecord): Command<CompletedTransaction> =>
  async (dispatch) =>
    withSpentOutputs(decodedTx, await dispatch(getTxFromInputs(decodedTx)));

/** The account's coins that a transaction may spend. */
export const listUnspentOutputs =
  (accountNumber: number): Command<UnspentOutput[]> =>
  async (dispatch, getState) => {
    dispatch({ type: "LISTUNSPENTOUTPUTS_ATTEMPT" });
    const outputs: UnspentOutput[] = [];
    try {
      await wallet.listUnspentOutputs(requireWalletService(getState()), accountNumber, (output) =>
        outputs.push(output),
      );
    } catch (error) {
      dispatch({ type: "LISTUNSPENTOUTPUTS_FAILED", error });
      throw error;
    }
    dispatch({ type: "LISTUNSPENTOUTPUTS_COMPLETE", outputs });
    return outputs;
  };
