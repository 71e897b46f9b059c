/**
 * Mixes coins: the wallet and several simulated participants pay equal amounts in one transaction, so that nobody can
 * tell which output belongs to whom. The participants are created for each mix, with their own keys and coins from the
 * faucet.
 */
import { randomBytes } from "node:crypto";
import { secp256k1 } from "@noble/curves/secp256k1.js";
import { MIN_MIX_DENOMINATION_ATOMS, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import type { Draft } from "#simnet/chain/build.ts";
import { feeOf, input, output, payToKey, serialize } from "#simnet/chain/build.ts";
import type { Network } from "#simnet/chain/client.ts";
import { hash160, publicKeyOf, signatureHashes, signInput } from "#simnet/chain/keys.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { printer } from "#simnet/program.ts";
import type { BranchNumber } from "./record.ts";
import { construct, newScript, sign, spendableCoins } from "./spending.ts";
import type { Wallet } from "./wallet.ts";

const print = printer("TAVW");

const STRANGERS = 3;
/** The change of each participant. */
const STRANGER_CHANGE = UNIT_DIVISOR;
/** The size of one input and two outputs. */
const STRANGER_FEE = feeOf(250);

/**
 * Adds participants that pay the same amount. Afterwards only the wallet's own signatures may be added, because theirs
 * cover the whole transaction.
 */
export const addStrangers = async (network: Network, transaction: Draft, atoms: number): Promise<void> => {
  const strangers = Array.from({ length: STRANGERS }, () => {
    const key = secp256k1.utils.randomSecretKey();
    return { key, script: payToKey(hash160(publicKeyOf(key))) };
  });
  const value = atoms + STRANGER_CHANGE + STRANGER_FEE;
  const payments = strangers.map(({ script }) => ({ script: rawToHex(script), atoms: value }));
  const hash = await network.ask("pay", payments);
  const first = transaction.inputs.length;
  for (const index of strangers.keys()) {
    transaction.inputs.push(input({ hash, index, value }));
    for (const paid of [atoms, STRANGER_CHANGE]) transaction.outputs.push(output(paid, payToKey(randomBytes(20))));
  }
  const hashOfInput = signatureHashes(transaction);
  for (const [i, { key, script }] of strangers.entries()) {
    transaction.inputs[first + i].sigScript = signInput(hashOfInput(first + i, script), key);
  }
};

/** Only outputs of these amounts count as mixed. */
const DENOMINATIONS = Array.from({ length: 10 }, (_, i) => MIN_MIX_DENOMINATION_ATOMS * 4 ** i).reverse();
const MAX_MIXED_OUTPUTS = 10;

export type Mix = { changeAccount: number; mixedAccount: number; branch: BranchNumber; passphrase: Uint8Array };

/**
 * Mixes as much of the account as fits into one transaction, in the largest possible denomination; the rest is returned
 * as change, for the next mix. Does nothing while the balance is too low.
 */
export const mixAccount = async (wallet: Wallet, mix: Mix): Promise<void> => {
  const coins = spendableCoins(wallet, mix.changeAccount, 1);
  const balance = coins.reduce((sum, { value }) => sum + value, 0);
  // for a single coin, this is the fee that the application assumes when it checks whether an account can be mixed
  const fee = feeOf(800 + 200 * coins.length);
  const denomination = DENOMINATIONS.find((atoms) => atoms + fee <= balance);
  if (!denomination) return;
  const count = Math.min(MAX_MIXED_OUTPUTS, Math.floor((balance - fee) / denomination));
  const { transaction } = construct({
    coins,
    outputs: Array.from({ length: count }, () => output(denomination, newScript(wallet, mix.mixedAccount, mix.branch))),
    changeScript: () => newScript(wallet, mix.changeAccount, 1),
  });
  const mixed = transaction.inputs.map(({ prevTxId, outputIndex }) => `${prevTxId}:${outputIndex}`);
  for (const coin of mixed) print("INF", `Mixing output ${coin}`);
  try {
    await addStrangers(wallet.network, transaction, denomination);
    sign(wallet, transaction, mix.passphrase);
    const hash = await wallet.network.ask("publish", rawToHex(serialize(transaction)));
    for (const coin of mixed) print("INF", `Completed CoinShuffle++ mix of output ${coin} in ${hash}`);
  } catch (error) {
    // a locked account stops the mixer; after a rejection by the network, mixing is retried with the next block
    if (error instanceof Failure) throw error;
    print("ERR", `AccountMixer: mix failed: ${(error as Error).message}`);
  }
};
