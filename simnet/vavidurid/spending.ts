/** Selects coins, builds transactions with fee and change, and signs them. */
import { status } from "@grpc/grpc-js";
import { DefaultRelayFeePerKb, P2PKHPkScriptSize, RedeemP2PKHSigScriptSize } from "#app/constants/tavrel.ts";
import type { DecodedTransaction } from "#app/helpers/msgTx.ts";
import { EstimateSerializeSizeFromScriptSizes } from "#app/helpers/scripts.ts";
import type { Draft } from "#simnet/chain/build.ts";
import { draft, feeOf, input, output, payToKey } from "#simnet/chain/build.ts";
import { hash160, signatureHashes, signInput } from "#simnet/chain/keys.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { OwnOutput } from "./history.ts";
import type { BranchNumber } from "./record.ts";
import type { Wallet } from "./wallet.ts";

export const insufficientBalance = (): Failure => new Failure("insufficient balance", status.FAILED_PRECONDITION);

/** Smaller change is not worth the fee for spending it. */
const DUST = 3 * feeOf(200);

/** An account's coins that the next block may spend, largest first. */
export const spendableCoins = (wallet: Wallet, account: number, confirmations: number): OwnOutput[] => {
  const { history, height } = wallet;
  return [...history.unspent]
    .filter(
      (coin) =>
        coin.owner.account === account &&
        !history.isTicketOutput(coin) &&
        history.isMature(coin, height) &&
        history.confirmations(coin.transaction, height) >= confirmations,
    )
    .sort((a, b) => b.value - a.value);
};

const inputOf = ({ transaction, index, value }: OwnOutput): Draft["inputs"][number] =>
  input({
    hash: transaction.hash,
    index,
    value,
    tree: transaction.kind === "regular" || transaction.kind === "coinbase" ? 0 : 1,
    height: transaction.height,
    blockIndex: transaction.index,
  });

export const newScript = (wallet: Wallet, account: number, branch: BranchNumber, wrap = true): Uint8Array =>
  payToKey(hash160(wallet.nextAddress(account, branch, wrap).publicKey));

export type Construction = {
  transaction: Draft;
  inputAtoms: number;
  outputAtoms: number;
  signedSize: number;
  /** -1 if there is no change. */
  changeIndex: number;
};

export type ConstructOptions = {
  coins: readonly OwnOutput[];
  outputs: Draft["outputs"];
  /** Called only when there is change. */
  changeScript: () => Uint8Array;
  /** The size of the change script, if it does not pay to a key. */
  changeScriptSize?: number;
  /** Spends all the coins. */
  all?: boolean;
  feePerKb?: number;
};

export const construct = ({
  coins,
  outputs,
  changeScript,
  changeScriptSize = P2PKHPkScriptSize,
  all = false,
  feePerKb = DefaultRelayFeePerKb,
}: ConstructOptions): Construction => {
  const wanted = outputs.reduce((sum, { value }) => sum + value, 0);
  const outputSizes = outputs.map(({ script }) => script.length);
  const sizeWith = (inputs: number, change: boolean): number =>
    EstimateSerializeSizeFromScriptSizes(
      Array(inputs).fill(RedeemP2PKHSigScriptSize),
      outputSizes,
      change ? changeScriptSize : 0,
    );
  const chosen: OwnOutput[] = [];
  let inputAtoms = 0;
  for (const coin of coins) {
    if (!all && chosen.length > 0 && inputAtoms >= wanted + feeOf(sizeWith(chosen.length, false), feePerKb)) break;
    chosen.push(coin);
    inputAtoms += coin.value;
  }
  const spare = inputAtoms - wanted - feeOf(sizeWith(chosen.length, false), feePerKb);
  if (chosen.length === 0 || spare < 0) throw insufficientBalance();
  const changeAtoms = inputAtoms - wanted - feeOf(sizeWith(chosen.length, true), feePerKb);
  const hasChange = changeAtoms >= DUST;
  if (outputs.length === 0 && !hasChange) throw insufficientBalance();
  // as the first output, so that clients which ignore the change index fail in tests
  const all_ = hasChange ? [output(changeAtoms, changeScript()), ...outputs] : outputs;
  return {
    transaction: draft(chosen.map(inputOf), all_),
    inputAtoms,
    outputAtoms: wanted + (hasChange ? changeAtoms : 0),
    signedSize: sizeWith(chosen.length, hasChange),
    changeIndex: hasChange ? 0 : -1,
  };
};

/** Signs the inputs that belong to the wallet; returns the indexes of the others. */
export const sign = (wallet: Wallet, transaction: Draft, passphrase: Uint8Array = new Uint8Array()): number[] => {
  const hashOfInput = signatureHashes(transaction);
  const unsigned: number[] = [];
  for (const [index, input] of transaction.inputs.entries()) {
    const coin = wallet.history.output(input.prevTxId, input.outputIndex);
    if (coin && !wallet.isWatchingOnly) {
      input.sigScript = signInput(hashOfInput(index, coin.script), wallet.privateKey(coin.owner, passphrase));
    } else if (input.sigScript.length === 0) unsigned.push(index);
  }
  return unsigned;
};

/** Converts a received transaction to one that can be signed; missing amounts of inputs are taken from the wallet. */
export const asDraft = (wallet: Wallet, { version, inputs, outputs, lockTime, expiry }: DecodedTransaction): Draft => ({
  version,
  inputs: inputs.map((given) => {
    const coin = wallet.history.output(given.prevTxId, given.outputIndex);
    const known = coin && inputOf(coin);
    return {
      ...given,
      valueIn: given.valueIn || known?.valueIn || 0,
      blockHeight: given.blockHeight || known?.blockHeight || 0,
      blockIndex: given.blockIndex || known?.blockIndex || 0,
      sigScript: given.sigScript ?? new Uint8Array(),
    };
  }),
  outputs,
  lockTime,
  expiry,
});
