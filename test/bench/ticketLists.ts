/**
 * Measures how a list's length affects the time to open it, and to search it for tickets of a rare status; and whether
 * the page reacts while it calculates their vote times.
 */
import { printRatio } from "../speed.ts";
import { measureInPage } from "./page/openPage.ts";
import type { TicketMeasures } from "./page/ticketLists.tsx";

// Functions passed to `evaluate` run in the page.
declare const tickets: TicketMeasures;

const ROUNDS = 10;

await measureInPage("test/bench/page/ticketLists.tsx", async (page) => {
  const { long, short } = await page.evaluate(() => tickets.opening(20_000, 100));
  printRatio("time to open a list of 20,000 tickets / of 100 (at most 1.5)", long / short);
  const search = await page.evaluate(() => tickets.searching(20_000, 2_000));
  printRatio("time per ticket to read on for a rare status, 20,000 / 2,000 (at most 1.5)", search.long / search.short);
  const standstills: number[] = [];
  for (let round = 0; round < ROUNDS; round++) standstills.push(await page.evaluate(() => tickets.standstill(20_000)));
  // other processes can only prolong it
  printRatio(
    "vote times of 20,000 tickets: longest standstill of the page / whole time (at most 0.1)",
    Math.min(...standstills),
  );
});
