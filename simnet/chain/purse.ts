/**
 * The network's own money: a hundred coins from the first block's coinbase. Each lies under a key of its own, and so
 * does the change of whatever spends it: what is left of a coin is found by following its spenders.
 */
import { sha256 } from "@noble/hashes/sha2.js";
import { utf8ToBytes } from "@noble/hashes/utils.js";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { Draft } from "./build.ts";
import { input, output, payToKey } from "./build.ts";
import type { Chain } from "./chain.ts";
import { hash160, signatureScript } from "./keys.ts";
import { outpoint } from "./transactions.ts";

const COINS = 100;
const COIN_ATOMS = 50_000 * UNIT_DIVISOR;

type Coin = { hash: string; index: number; value: number };

/** A signature by the right key of nothing in particular: whoever checks would have to run scripts. */
export const unreadSignature = new Uint8Array(71).fill(0x30);

export class Purse {
  private readonly chain: Chain;
  // they only look like keys: computing real ones takes time at every start, and nobody asks for the private ones
  private readonly publicKeys = Array.from({ length: COINS }, (_, i) =>
    Uint8Array.of(2, ...sha256(utf8ToBytes(`purse ${i}`))),
  );
  private readonly scripts = this.publicKeys.map((key) => payToKey(hash160(key)));
  private readonly known: (Coin | undefined)[] = [];
  private next = 0;

  constructor(chain: Chain) {
    this.chain = chain;
  }

  firstOutputs(): Draft["outputs"] {
    return this.scripts.map((script) => output(COIN_ATOMS, script));
  }

  /**
   * An input worth at least `atoms` and a script for what is left of it. Each call gives another coin, up to a hundred.
   */
  take(atoms: number): { input: Draft["inputs"][number]; changeScript: Uint8Array } {
    for (let tries = 0; tries < COINS; tries++) {
      const number = this.next;
      this.next = (this.next + 1) % COINS;
      const coin = this.find(number);
      if (coin.value < atoms) continue;
      const sigScript = signatureScript(unreadSignature, this.publicKeys[number]);
      return { input: input(coin, sigScript), changeScript: this.scripts[number] };
    }
    throw new Error("the network has not that much money");
  }

  private find(number: number): Coin {
    const { chain } = this;
    const last = this.known[number];
    // what a coin was spent in may have been dropped since
    let coin =
      last && chain.transactions.has(last.hash)
        ? last
        : { hash: chain.blocks[1].transactions[0].hash, index: number, value: COIN_ATOMS };
    for (;;) {
      const spender = chain.spenders.get(outpoint(coin.hash, coin.index));
      if (!spender) break;
      const { outputs } = decodeRawTransaction(spender.raw);
      const index = outputs.findLastIndex(({ script }) => Buffer.compare(script, this.scripts[number]) === 0);
      if (index < 0) return { hash: spender.hash, index: 0, value: 0 };
      coin = { hash: spender.hash, index, value: outputs[index].value };
    }
    this.known[number] = coin;
    return coin;
  }
}
