/** The simulated block explorer: the treasury's balance, and the current and past agendas. */

import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import type { ExplorerAgenda } from "#app/helpers/serviceAnswers.ts";
import { AGENDAS } from "#simnet/vavidurid/agendas.ts";
import { BadRequest, type Routes } from "./http.ts";

/** Newest first. */
const PAST: readonly ExplorerAgenda[] = [
  ["changesubsidysplitr2", "Change the share of the block reward that goes to the tickets", true],
  ["blake3pow", "Change the hash that a block's maker works on", true],
  ["explicitverupgrades", "Accept new versions of transactions and scripts only after a vote", true],
  ["reverttreasurypolicy", "Change the limit on what the treasury may spend", false],
].map(([id, description, hasPassed]) => ({
  id: String(id),
  name: String(id),
  description: String(description),
  status: "finished",
  activated: hasPassed ? 1652745600 : 0,
}));

/**
 * In atoms, like the share below: the balance at height 0.
 */
const TREASURY_ATOMS = 850_000 * UNIT_DIVISOR;
const TREASURY_SHARE = 0.8 * UNIT_DIVISOR;

/**
 * The key's "*" matches the part of the path that the handler receives as `part`; here it is the
 * address between the fixed texts.
 */
export const explorer: Routes = {
  "GET /api/agendas": (): ExplorerAgenda[] => [
    ...AGENDAS.map(({ id, description }) => ({ id, name: id, description, status: "started", activated: 0 })),
    ...PAST,
  ],
  "GET /api/address/*/totals": ({ network, part }) => {
    // Only the treasury's own address has totals. For another one, `answerWith` turns this error
    // into status 400 with the text as its message.
    if (part !== network.params.TreasuryAddress) throw new BadRequest(`no totals of ${part}`);
    return { address: part, tav_unspent: 1234.5678 };
  },
  "GET /api/treasury/balance": ({ network }) => {
    const { height } = network.chain.tip;
    // Grows by the same share with each block, so it needs no stored state: at height 100 it is
    // 850,000 + 100 * 0.8 = 850,080 coins, expressed in atoms.
    return { height, balance: TREASURY_ATOMS + height * TREASURY_SHARE };
  },
};

/** General status of the network. */
export const networkStatus: Routes = {
  "GET /api/status": ({ network }) => ({ network: network.name, height: network.chain.tip.height }),
};
