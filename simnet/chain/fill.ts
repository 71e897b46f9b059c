/**
 * Invents the life of a wallet, block by block: payments received and sent, and now and then a ticket. Its signatures
 * are of the right keys and size and no more, since a hundred thousand real ones take minutes.
 */

import { randomBytes } from "node:crypto";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { required } from "#app/helpers/required.ts";
import type { Draft } from "./build.ts";
import { commitment, draft, feeOf, hashOf, input, output, payToKey, staked } from "./build.ts";
import { ticketPrice } from "./economy.ts";
import { accountKey, hash160, signatureScript } from "./keys.ts";
import type { Purse } from "./purse.ts";

/** Addresses that the wallet uses in turn, of each branch. */
const ADDRESSES = 100;

/** Enough for any transaction made here. */
const FEE = feeOf(500);

/** Coins that the wallet holds before it begins to spend. */
const HELD = 200;

const fakeSignature = new Uint8Array(71).fill(0x30);

type Key = { publicKey: Uint8Array; script: Uint8Array };
type Coin = { hash: string; index: number; value: number; key: Key };

/** Gives a function that makes the next transactions for a block of the given height. */
export const inventor = (seed: Uint8Array, params: ChainParams, purse: Purse, ticketEvery: number) => {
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
  /** One after the other: a wallet doesn't look far beyond the last address in use. */
  const nextChange = () => internal[changes++ % ADDRESSES];

  const spend = ({ key, ...coin }: Coin) => input(coin, signatureScript(fakeSignature, key.publicKey));

  const receive = (key: Key): Draft => {
    const atoms = Math.round((0.5 + ((made * 7919) % 1000) / 20) * UNIT_DIVISOR);
    const { input, key: payer } = purse.take(atoms + FEE);
    input.sigScript = signatureScript(fakeSignature, payer.publicKey);
    const payment = draft([input], [output(atoms, key.script), output(input.valueIn - atoms - FEE, payer.script)]);
    coins.push({ hash: hashOf(payment), index: 0, value: atoms, key });
    return payment;
  };

  /** Takes two coins and leaves one, so that as many come as go. */
  const send = (spent: Coin[], key: Key): Draft => {
    const total = spent.reduce((sum, { value }) => sum + value, 0);
    const atoms = Math.round(total * 0.6);
    const change = total - atoms - FEE;
    const payment = draft(spent.map(spend), [output(change, key.script), output(atoms, payToKey(randomBytes(20)))]);
    coins.push({ hash: hashOf(payment), index: 0, value: change, key });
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
