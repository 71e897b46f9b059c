/**
 * Measures how long a proposal takes to open in the running application when 40,000 tickets may vote on it, against
 * 100. The server's list of tickets has been cached before.
 */
import { createHash } from "node:crypto";
import { measureApplication } from "#test/harness/benchApplication.ts";
import { printRatio } from "../speed.ts";

// Functions passed to `evaluate` run in the page.
declare const findProposals: (walletService: string) => Promise<string[]>;
declare const openProposal: (walletService: string, token: string) => Promise<{ text: number; tickets: number }>;

const ROUNDS = 10;

const tickets = (count: number): string[] =>
  Array.from({ length: count }, (_, i) => createHash("sha256").update(String(i)).digest("hex"));

await measureApplication(async ({ control, page, openWallet, runInPage }) => {
  const service = await openWallet("5e".repeat(32));
  await runInPage("test/bench/page/proposal.tsx");
  const tokens = await page.evaluate((key) => findProposals(key), service);
  const open = (token: string) => page.evaluate(([key, token]) => openProposal(key!, token!), [service, token]);

  const proposals = [40_000, 100].map((count, i) => ({ token: tokens[i]!, count, text: Infinity, tickets: Infinity }));
  for (const { token, count } of proposals) {
    // two requests use this path at the same time: for the ticket list and for the proposal itself
    const answer = { vote: { eligibletickets: tickets(count) } };
    for (let calls = 0; calls < 2; calls++) {
      await control.changeNext({ program: "services", instance: "proposals", call: "details" }, answer);
    }
    await open(token);
  }
  for (let round = 0; round < ROUNDS; round++) {
    for (const proposal of proposals) {
      const { text, tickets } = await open(proposal.token);
      proposal.text = Math.min(proposal.text, text);
      proposal.tickets = Math.min(proposal.tickets, tickets);
    }
  }
  const [many, few] = proposals;
  printRatio("time to open a proposal with 40,000 eligible tickets / with 100 (at most 2)", many!.text / few!.text);
  printRatio("time until the wallet's own among them are known, 40,000 / 100", many!.tickets / few!.tickets);
});
