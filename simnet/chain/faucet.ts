/**
 * The network's own coins, which pay the wallets: a hundred outputs of the first block's coinbase. Each is paid to a
 * key of its own, and so is the change of every payment, so the rest of a coin is found by following its spenders.
 */
import { equalBytes } from "@noble/curves/utils.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { Draft } from "./build.ts";
import { input, output, payToKey } from "./build.ts";
import type { Chain } from "./chain.ts";
import { hash160, publicKeyOf } from "./keys.ts";
import { outpoint } from "./transactions.ts";

const COINS = 100;
const COIN_ATOMS = 50_000 * UNIT_DIVISOR;

type Coin = { hash: string; index: number; value: number };
type Key = { privateKey: Uint8Array; publicKey: Uint8Array; script: Uint8Array };

const makeKey = (number: number): Key => {
  const privateKey = sha256(utf8ToBytes(`purse ${number}`));
  const publicKey = publicKeyOf(privateKey);
  return { privateKey, publicKey, script: payToKey(hash160(publicKey)) };
};

export class Faucet {
  private readonly chain: Chain;
  // created on first use: creating all of them would take longer than the rest of a program's start
  private readonly keys: Key[] = [];
  private readonly known: (Coin | undefined)[] = [];
  private next = 0;

  constructor(chain: Chain) {
    this.chain = chain;
  }

  private key(number: number): Key {
    this.keys[number] ??= makeKey(number);
    return this.keys[number];
  }

  firstOutputs(): Draft["outputs"] {
    return Array.from({ length: COINS }, (_, number) => output(COIN_ATOMS, this.key(number).script));
  }

  /** Whether these keys can spend the chain's first coins. Chains of earlier versions were created with other keys. */
  ownsChain(): boolean {
    const { outputs } = decodeRawTransaction(this.chain.blocks[1].transactions[0].raw);
    return equalBytes(outputs[0].script, this.key(0).script);
  }

  /**
   * Returns an input worth at least `atoms`, with the key that signs it and receives the change. Each call returns
   * another coin, up to a hundred.
   */
  take(atoms: number): { input: Draft["inputs"][number]; key: Key } {
    for (let tries = 0; tries < COINS; tries++) {
      const number = this.next;
      this.next = (this.next + 1) % COINS;
      const coin = this.find(number);
      if (coin.value >= atoms) return { input: input(coin), key: this.key(number) };
    }
    throw new Error("the network has not that much money");
  }

  private find(number: number): Coin {
    const { chain } = this;
    const last = this.known[number];
    // the transaction that spent a coin may have been removed since
    let coin =
      last && chain.transactions.has(last.hash)
        ? last
        : { hash: chain.blocks[1].transactions[0].hash, index: number, value: COIN_ATOMS };
    for (;;) {
      const spender = chain.spenders.get(outpoint(coin.hash, coin.index));
      if (!spender) break;
      const { outputs } = decodeRawTransaction(spender.raw);
      const index = outputs.findLastIndex(({ script }) => equalBytes(script, this.key(number).script));
      if (index < 0) return { hash: spender.hash, index: 0, value: 0 };
      coin = { hash: spender.hash, index, value: outputs[index].value };
    }
    this.known[number] = coin;
    return coin;
  }
}
