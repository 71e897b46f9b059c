// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { TicketStatus } from "#app/constants/records.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";
import { eventually } from "#test/eventually.ts";
import { sampleTicket } from "#test/gallery/sampleHistory.ts";
import { drawPage } from "#test/page/draw.tsx";
import { lockedAccounts, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { MyVSPTickets } from "./index.ts";

// Lifted above the imports by Vitest, so the code under test imports the fake bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

afterEach(cleanup);

/** The last one has already voted, so it is not listed. */
const listed: { hash: string; status: TicketStatus; fee: VSPFeeStatus }[] = [
  { hash: "confirmed", status: "live", fee: 3 },
  { hash: "paid", status: "immature", fee: 1 },
  { hash: "errored", status: "live", fee: 2 },
  { hash: "unpaid", status: "unmined", fee: 0 },
  { hash: "gone", status: "voted", fee: 3 },
];

/**
 * fees picks the tickets that exist in a test; by default all four fee statuses are present.
 */
const draw = ({ fees = [0, 1, 2, 3] }: { fees?: VSPFeeStatus[] } = {}) => {
  const tickets = listed.filter(({ fee }) => fees.includes(fee));
  // The records and the hashes answered below come from the same list, so each hash finds its
  // ticket.
  const records = tickets.map(({ hash, status }, at) => sampleTicket(at, status, { txHash: hash }));
  const syncVSPTickets = vi.fn(async () => ({}));
  const account = testAccount(0, "default");
  const wallet = openFakeWallet(
    {
      ...lockedAccounts([account]).answers,
      // Answers by fee alone, so the status 3 also returns "gone"; it is left off the list because
      // it has voted.
      getVSPTicketsByFeeStatus: async (_service, status) => ({
        ticketHashes: tickets.filter(({ fee }) => fee === status).map(({ hash }) => hash),
      }),
      allowVSPHost: async () => {},
      // The remembered VSP has only a host; its key comes from here.
      getVSPInfo: async () => ({ status: 200, data: { pubkey: "its key", feepercentage: 1 } }) as never,
      syncVSPTickets,
    },
    {
      grpc: {
        balances: [account],
        stakeTransactions: TransactionIndex.empty<(typeof records)[0]>().with(records),
        getStakeTxsAux: { noMoreTransactions: true, lastTransaction: null },
      },
      vsp: { rememberedVspHost: { host: "good.org" } },
    },
  );
  return { ...drawPage(<MyVSPTickets />, wallet), syncVSPTickets };
};

/**
 * Each row is a link, and the first of these words in its text is its fee status. A row without
 * one gives undefined, which fails the comparison.
 */
const fees = () =>
  screen.queryAllByRole("link").map((row) => /Processing|Paid|Error|Confirmed/.exec(row.textContent!)?.[0]);
const syncButton = () => screen.queryByRole("button", { name: "Sync Failed VSP Tickets" });

it("lists the tickets that are to vote by the state of their fee, and one state alone", async () => {
  const { user } = draw();
  // The order is that of feeStatuses, not of the sample: the fees 3, 1, 2, 0 are shown as 0, 1, 2,
  // 3.
  await eventually(() => expect(fees()).toEqual(["Processing", "Paid", "Error", "Confirmed"]));
  await user.click(screen.getByRole("button", { name: "EyeFilterMenu" }));
  await user.click(screen.getByRole("button", { name: "Fee Error" }));
  expect(fees()).toEqual(["Error"]);
});

it("pays failed fees again, to the remembered VSP once its key is known", async () => {
  const { user, syncVSPTickets } = draw();
  await user.click(await screen.findByRole("button", { name: "Sync Failed VSP Tickets" }));
  await screen.findByText("good.org");
  await user.type(screen.getByLabelText("Private Passphrase"), "right{Enter}");
  // Exactly one call, with the host and the key of the same VSP.
  await eventually(() => expect(syncVSPTickets.mock.calls).toEqual([["wallet", "good.org", "its key", 0, 0]]));
});

it("offers no second payment while no fee has failed", async () => {
  // Two tickets have fee 3, but "gone" is not listed, so one row remains.
  draw({ fees: [3] });
  await eventually(() => expect(fees()).toEqual(["Confirmed"]));
  // Checked after the list has appeared, since the button would be missing before the answers as
  // well.
  expect(syncButton()).toBeNull();
  screen.getByText("No More Tickets");
});
