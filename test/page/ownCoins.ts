/**
 * Calculates the coins of a seed independently of the wallet daemon: from the chain's transactions and the seed's keys.
 */
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { returnScript } from "#simnet/chain/build.ts";
import type { Network } from "#simnet/chain/client.ts";
import { accountKey, hash160 } from "#simnet/chain/keys.ts";
import { outpoint } from "#simnet/chain/transactions.ts";

type Keys = { accountNumber: number; externalKeys: number; internalKeys: number };

/** How many addresses to search, since the daemon may have used some that the page does not know. */
const AHEAD = 40;

const PAID_KEY = /76a914([0-9a-f]{40})88ac$/;

/** Returns a function that tells whether a script pays to the accounts, using the seed's keys. */
export const ownScripts = ({ params }: Pick<Network, "params">, seed: string) => {
  const branches = new Map<
    string,
    { nodes: { deriveChild: (index: number) => { publicKey: Uint8Array | null } }; known: number }
  >();
  const ownKeys = new Set<string>();
  const learn = (account: number, branch: number, count: number) => {
    const name = `${account}/${branch}`;
    const keys = branches.get(name) ?? {
      nodes: accountKey(hexToBytes(seed), params, account).deriveChild(branch),
      known: 0,
    };
    branches.set(name, keys);
    for (; keys.known < count; keys.known++)
      ownKeys.add(rawToHex(hash160(keys.nodes.deriveChild(keys.known).publicKey!)));
  };
  return (accounts: readonly Keys[]) => {
    for (const { accountNumber, externalKeys, internalKeys } of accounts) {
      if (accountNumber === 2 ** 31 - 1) continue;
      learn(accountNumber, 0, externalKeys + AHEAD);
      learn(accountNumber, 1, internalKeys + AHEAD);
    }
    return (script: Uint8Array): boolean => ownKeys.has(PAID_KEY.exec(rawToHex(script))?.[1] ?? "");
  };
};

/** Returns a function that adds up, in atoms, everything that the accounts own: coins, and what tickets will return. */
export const ownCoins = (network: Network, seed: string) => {
  const { chain } = network;
  const scriptsOf = ownScripts(network, seed);
  return (accounts: readonly Keys[]): number => {
    const isOwn = scriptsOf(accounts);
    let atoms = 0;
    for (const { hash, raw, kind } of chain.transactions.values()) {
      const { outputs } = decodeRawTransaction(raw);
      for (const { value, script, index } of outputs) {
        if (value === 0 || chain.spenders.has(outpoint(hash, index))) continue;
        const isTicket = kind === "ticket" && index === 0;
        if (isOwn(isTicket ? returnScript(outputs[1]!.script) : script)) atoms += value;
      }
    }
    return atoms;
  };
};
