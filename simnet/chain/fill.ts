/**
 * Generates a wallet's history, block by block: received and sent payments, and some tickets. Its signatures have the
 * right keys and size but are not valid, since a hundred thousand real ones would take minutes.
 */

import { randomBytes } from "node:crypto";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { transactionHash } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import type { Draft } from "./build.ts";
import { commitment, draft, feeOf, input, output, payToKey, staked } from "./build.ts";
import { ticketPrice } from "./economy.ts";
import type { Faucet } from "./faucet.ts";
import { accountKey, hash160, signatureScript } from "./keys.ts";

/** The number of addresses that the wallet uses in rotation, on each branch. */
const ADDRESSES = 100;

/** A fee that is high enough for any generated transaction. */
const FEE = feeOf(500);

/** Coins that the wallet holds before it begins to spend. */
const HELD = 200;

const fakeSignature = new Uint8Array(71).fill(0x30);

type Key = { publicKey: Uint8Array; script: Uint8Array };
type Coin = { hash: string; index: number; value: number; key: Key };

/** Returns a function that generates the next transactions, for a block of the given height. */
export const transactionGenerator = (seed: Uint8Array, params: ChainParams, faucet: Faucet, ticketEvery: number) => {
  const account = accountKey(seed, params, 0);
  const [external, internal] = [0, 1].map((branch) => {
    const node = account.deriveChild(branch);
    return Array.from({ length: ADDRESSES }, (_, i): Key => {
      const publicKey = required(node.deriveChild(i).publicKey, "public key");
      return { publicKey, script: payToKey(hash160(publicKey)) };
    });
  });
  const coins: Coin[] = [];
  let made = 0;
  let changes = 0;
  /** Used in order, because a wallet does not search far beyond the last used address. */
  const nextChange = () => internal[changes++ % ADDRESSES];

  const spend = ({ key, ...coin }: Coin) => input(coin, signatureScript(fakeSignature, key.publicKey));

  const receive = (key: Key): Draft => {
    const atoms = Math.round((0.5 + ((made * 7919) % 1000) / 20) * UNIT_DIVISOR);
    const { input, key: payer } = faucet.take(atoms + FEE);
    input.sigScript = signatureScript(fakeSignature, payer.publicKey);
    const payment = draft([input], [output(atoms, key.script), output(input.valueIn - atoms - FEE, payer.script)]);
    coins.push({ hash: transactionHash(payment), index: 0, value: atoms, key });
    return payment;
  };

  /** Spends two coins and creates one as change, so that the number of coins stays about the same. */
  const send = (spent: Coin[], key: Key): Draft => {
    const total = spent.reduce((sum, { value }) => sum + value, 0);
    const atoms = Math.round(total * 0.6);
    const change = total - atoms - FEE;
    const payment = draft(spent.map(spend), [output(change, key.script), output(atoms, payToKey(randomBytes(20)))]);
    coins.push({ hash: transactionHash(payment), index: 0, value: change, key });
    return payment;
  };

  const buyTicket = (coin: Coin, price: number, voting: Key, change: Key): Draft =>
    draft(
      [spend(coin)],
      [
        output(price, staked("ticket", voting.script)),
        output(0, commitment(hash160(voting.publicKey), coin.value)),
        output(coin.value - price - FEE, staked("change", change.script)),
      ],
    );

  return (count: number, height: number): Draft[] => {
    const price = ticketPrice(height, params);
    return Array.from({ length: count }, () => {
      const turn = made++;
      const address = external[turn % ADDRESSES];
      if (turn % ticketEvery === ticketEvery - 1) {
        const large = coins.findIndex(({ value }) => value > price + FEE);
        if (large >= 0) return buyTicket(coins.splice(large, 1)[0], price, address, nextChange());
      }
      return turn % 2 === 1 && coins.length > HELD ? send(coins.splice(0, 2), nextChange()) : receive(address);
    });
  };
};
