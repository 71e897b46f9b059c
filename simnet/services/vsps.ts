/** Simulated VSPs, which vote with the wallets' tickets for a fee, and their public list. */
import { createHash } from "node:crypto";
import { setTimeout as pause } from "node:timers/promises";
import { newAddressPubKeyHash } from "#app/helpers/addresses.ts";
import type { VSPInfo, VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";
import type { Chain, VspTicket } from "#simnet/chain/chain.ts";
import { messageSigner } from "#simnet/chain/keys.ts";
import type { Call, Routes } from "./http.ts";

export type Vsp = {
  name: string;
  testnet: boolean;
  feepercentage: number;
  ballotdversion: string;
  /** The delay of its answer to a request for its information. */
  delayMs?: number;
  /** Without a public key, no tickets can be registered with it. */
  hasNoKey?: boolean;
};

export const VSPS: readonly Vsp[] = [
  { name: "good", testnet: true, feepercentage: 1, ballotdversion: "1.3.0" },
  // longer than the application's timeout
  { name: "slow", testnet: true, feepercentage: 2, ballotdversion: "1.3.0", delayMs: 6000 },
  { name: "keyless", testnet: true, feepercentage: 3, ballotdversion: "1.3.0", hasNoKey: true },
  { name: "outdated", testnet: true, feepercentage: 0.5, ballotdversion: "1.0.9" },
  { name: "mainnet", testnet: false, feepercentage: 1, ballotdversion: "1.3.0" },
];

/** `hostOf` returns a VSP's host with its port. */
export const listing = (hostOf: (vsp: Vsp) => string): Routes => ({
  "GET /": () =>
    Object.fromEntries([
      ...VSPS.map((vsp) => {
        const { feepercentage, ballotdversion, testnet } = vsp;
        return [
          hostOf(vsp),
          { network: testnet ? "testnet" : "mainnet", ballotdversion, feepercentage, closed: false },
        ] as const;
      }),
      ["closed.invalid", { network: "testnet", ballotdversion: "1.3.0", feepercentage: 0.1, closed: true }] as const,
    ]),
});

const FEE_CONFIRMATIONS = 6;

const feeStatus = (chain: Chain, { feeStatus, feeHash }: VspTicket): string => {
  const fee = chain.transactions.get(feeHash);
  if (fee && fee.height >= 0 && chain.tip.height - fee.height + 1 >= FEE_CONFIRMATIONS) return "confirmed";
  return { started: "none", paid: "broadcast", errored: "error", confirmed: "confirmed" }[feeStatus];
};

/** The client reads an error text only in an answer with status 200. */
const refuse = (code: number, message: string) => ({ code, message });

/** The request must be signed with the key of the ticket's commitment address. */
const ticketStatus = (origin: string, { network, text, body, header }: Call): VSPTicketStatus => {
  const { chain, params } = network;
  const ticket = chain.vspTickets.get(String(body.tickethash));
  if (ticket?.host !== origin) return refuse(9, "unknown ticket");
  const signer = messageSigner(text, Buffer.from(header("VSP-Client-Signature"), "base64"));
  if (!signer || newAddressPubKeyHash(signer, params, 0) !== ticket.commitmentAddress) {
    return refuse(5, "bad client signature");
  }
  return {
    feetxstatus: feeStatus(chain, ticket),
    feetxhash: ticket.feeHash,
    treasurypolicy: ticket.treasuryPolicies ?? {},
    tspendpolicy: ticket.tspendPolicies ?? {},
  };
};

export const vspServer = (vsp: Vsp, origin: string): Routes => ({
  "GET /api/v3/vspinfo": async (): Promise<Partial<VSPInfo>> => {
    if (vsp.delayMs) await pause(vsp.delayMs);
    const pubkey = createHash("sha256").update(origin).digest("base64");
    return { feepercentage: vsp.feepercentage, ...(!vsp.hasNoKey && { pubkey }) };
  },
  "POST /api/v3/ticketstatus": (call) => ticketStatus(origin, call),
});
