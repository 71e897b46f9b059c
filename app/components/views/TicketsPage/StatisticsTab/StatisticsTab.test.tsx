// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { TicketHeatmapDay } from "#app/reducers/statistics.ts";
import { eventually } from "#test/eventually.ts";
import { sampleTicket } from "#test/gallery/sampleHistory.ts";
import { drawPage } from "#test/page/draw.tsx";
import { bought, putHistory, voted } from "#test/page/fakeHistory.ts";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { addIntensityInfo } from "./Heatmap/grades.ts";
import { StatisticsTab } from "./index.ts";

// Vitest lifts these calls above the imports, so the modules under test get the fakes too.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));

afterEach(cleanup);

const DAY = 86_400;
/**
 * The timestamps are in seconds, as DAY is, while Date.now() counts milliseconds.
 */
const today = Math.trunc(Date.now() / 1000);
const ticket = bought({ height: 10, timestamp: today - 4 * DAY }, { price: 2000 });
/**
 * Bought four days ago and voted one day ago, so the wait is 4 - 1 = 3 days.
 */
const vote = voted({ height: 50, timestamp: today - DAY }, ticket, 2100);

const draw = (changes: { hasTickets?: boolean; getTransactions?: () => Promise<never> } = {}) => {
  putHistory([ticket, vote]);
  const getTickets = vi.fn(async () => [{ status: "voted", ticket, spender: vote, block: { height: 10 } }] as never);
  // By default the request for transactions succeeds with none; a test passes its own function to
  // make it fail.
  const { hasTickets = true, getTransactions = async () => ({ mined: [], unmined: [] }) as never } = changes;
  const wallet = openFakeWallet(
    { getTickets, getTransactions },
    {
      grpc: {
        stakeTransactions: TransactionIndex.empty<ReturnType<typeof sampleTicket>>().with(
          hasTickets ? [sampleTicket(1, "voted")] : [],
        ),
      },
    },
  );
  wallet.history.push("/tickets/statistics");
  return { ...drawPage(<StatisticsTab />, wallet), getTickets };
};

it("has none for a wallet without tickets, and reads nothing", () => {
  const { getTickets } = draw({ hasTickets: false });
  screen.getByText("No Statistics Available");
  expect(getTickets).not.toHaveBeenCalled();
});

it("works the figures out once, and leads from the rewards to the vote times and the heat map", async () => {
  const { user, history, getTickets } = draw();
  await screen.findByText("Total Reward:");
  // The wallet was opened at the bare tab path, so this address comes from the redirect that
  // follows the calculation.
  expect(history.location.pathname).toBe("/tickets/statistics/stakerewards");
  await user.click(screen.getByRole("link", { name: "Vote Time" }));
  // With a single ticket, the average, the median and the 95th percentile are all 3 days.
  expect(screen.getAllByText(/within 3 days/)).toHaveLength(3);
  await user.click(screen.getByRole("link", { name: "Heatmap" }));
  const days = (await screen.findByRole("group", { name: "Ticket Activity" })).querySelectorAll("button");
  expect(days).toHaveLength(182);
  // focus() is called on the element directly, so act is needed to apply the state updates it
  // causes before the next check.
  await act(async () => days[180]!.focus());
  expect(getTickets).toHaveBeenCalledTimes(1);
});

it("offers to load the heat map again when it failed", async () => {
  // The fake reads this variable at each call, so the reload succeeds once it is false.
  let fails = true;
  const { user } = draw({
    getTransactions: async () => {
      if (fails) throw new Error("the wallet is busy");
      return { mined: [], unmined: [] } as never;
    },
  });
  await user.click(await screen.findByRole("link", { name: "Heatmap" }));
  const reload = await screen.findByRole("button", { name: "Reload" });
  fails = false;
  await user.click(reload);
  await eventually(() => screen.getByRole("group", { name: "Ticket Activity" }));
});

// In the first row 49 gives 1 + floor(196 / 100) = 2, and 50 gives 3. Two empty days make the
// biggest count 0, but nothing is divided by it, as a count of 0 returns first. In the last row 1
// gives 1 + floor(4 / 3) = 2.
it.each([
  { counts: [0, 24, 25, 49, 50, 74, 75, 100], grades: [0, 1, 2, 2, 3, 3, 4, 4] },
  { counts: [0, 0], grades: [0, 0] },
  { counts: [1, 3], grades: [2, 4] },
])("days of $counts events have the grades $grades", ({ counts, grades }) => {
  const days = counts.map((count): TicketHeatmapDay => ({ date: new Date(0), count }));
  expect(addIntensityInfo(days).map(({ grade }) => grade)).toEqual(grades);
});
