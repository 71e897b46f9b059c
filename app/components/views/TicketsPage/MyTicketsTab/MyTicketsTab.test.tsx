// @vitest-environment happy-dom
import { act, cleanup, screen, within } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { TicketStatus, TransactionRecord } from "#app/constants/records.ts";
import { eventually } from "#test/eventually.ts";
import { sampleTicket } from "#test/gallery/sampleHistory.ts";
import { drawPage } from "#test/page/draw.tsx";
import { bought, putHistory } from "#test/page/fakeHistory.ts";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { MyTickets } from "./index.ts";
import { activeTicketLists } from "./TicketsQRModal.tsx";

/**
 * Created with vi.hoisted because the mock below is moved above the imports and needs it there. It
 * is an object so that a test can replace "before" later and the mock still finds the new
 * function.
 */
const history = vi.hoisted(() => ({ before: async () => {} }));

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
vi.mock("#app/middleware/walletHistory.ts", async () => {
  const { streamHistory } = await import("#test/page/fakeHistory.ts");
  return {
    streamHistory: async (...args: Parameters<typeof streamHistory>) => {
      // Runs ahead of each read of the history, so a test can hold a page back by returning a
      // promise that it resolves later.
      await history.before();
      return streamHistory(...args);
    },
  };
});

afterEach(() => {
  cleanup();
  // Without this, a promise that is still held by one test would also block the reads of the next.
  history.before = async () => {};
});

const HEIGHT = 1500;

/** A ticket in each block; the one in block 7 was missed, the others voted. */
const tickets = Array.from({ length: HEIGHT }, (_, i) =>
  bought({ height: i + 1, timestamp: 1_790_000_000 + i }, { price: 1 }),
);
const statusOf = ({ height }: TransactionRecord): TicketStatus => (height === 7 ? "missed" : "voted");

/** Elements have no height in this test, so the end of the list is always visible. */
const draw = () => {
  // The history has to be filled before the page is drawn, because the page starts to read once it
  // is mounted.
  putHistory(tickets);
  const byHash = new Map(tickets.map((ticket) => [ticket.txHash, ticket]));
  const wallet = openFakeWallet(
    {
      getTransactions: async () => ({ mined: [], unmined: [] }),
      getServiceEndpoints: () => ({}) as never,
      getTicket: async (_service, hash) => {
        // The request carries the hash bytes in the reverse order of the hex text in txHash, so
        // they are turned round before the lookup: the bytes 03 02 01 give "010203".
        const ticket = byHash.get(Buffer.from(hash).reverse().toString("hex"))!;
        return { ticket, status: statusOf(ticket) } as never;
      },
    },
    { grpc: { currentBlockHeight: HEIGHT } },
  );
  const drawn = drawPage(<MyTickets />, wallet);
  const choose = async (menu: "order" | "status", option: string) => {
    // Both menus have the same accessible name and can only be told apart by position: the order
    // comes first, then the status.
    await drawn.user.click(screen.getAllByRole("button", { name: "EyeFilterMenu" })[menu === "order" ? 0 : 1]!);
    await drawn.user.click(screen.getByRole("button", { name: option }));
  };
  return {
    ...drawn,
    choose,
    // Reads the store and not the page, so it gives the tickets in the order in which they were
    // loaded.
    heights: () => Array.from(drawn.store.getState().grpc.stakeTransactions, (tx) => tx.height),
  };
};

/**
 * The text appears only after the whole history was read, which for 1500 blocks can take longer
 * than the default wait of one second.
 */
const atEnd = () => screen.findByText("No More Tickets", {}, { timeout: 20_000 });

it("finds the one ticket of a rare status, however far back, and one by its hash", async () => {
  const { user, choose } = draw();
  await choose("status", "missed");
  await atEnd();
  const missed = screen.getByRole("link");
  expect(within(missed).getByText("Missed")).toBeTruthy();
  await choose("status", "All");
  // The ticket at index 9 is the one in block 10. Its hash is typed in capitals to show that the
  // filter ignores case.
  await user.type(screen.getByPlaceholderText("Filter by Hash"), tickets[9]!.txHash!.toUpperCase());
  expect(screen.getAllByRole("link")).toHaveLength(1);
});

it("keeps the order that was chosen while a page was read", async () => {
  let goOn = () => {};
  // Each read stores its own resolve function in goOn, so calling goOn releases the latest read
  // that is waiting.
  history.before = () => new Promise((resolve) => (goOn = resolve));
  const { choose, heights } = draw();
  await choose("order", "Oldest");
  // Later reads must pass freely; only the one that began before the order was changed is still
  // held, and the next line releases it.
  history.before = async () => {};
  await act(async () => goOn());
  await atEnd();
  expect(heights()).toEqual(tickets.map(({ height }) => height));
});

it("stops reading when asked, and goes on when asked again", async () => {
  let goOn = () => {};
  history.before = () => new Promise((resolve) => (goOn = resolve));
  const { user, heights } = draw();
  // The spy still calls the function that holds the page, and counts how many pages were asked
  // for.
  const pages = vi.spyOn(history, "before");
  await eventually(() => expect(pages).toHaveBeenCalledTimes(1));
  await act(async () => goOn());
  await eventually(() => expect(pages).toHaveBeenCalledTimes(2));
  // The second page is being held at this moment. It is released after the cancellation, and no
  // third read may follow it.
  await user.click(await screen.findByRole("button", { name: "Cancel listing tickets" }));
  await screen.findByText("Loading more tickets canceled");
  await act(async () => goOn());
  await eventually(() => expect(heights().length).toBeGreaterThan(50));
  expect(pages).toHaveBeenCalledTimes(2);
  history.before = async () => {};
  await user.click(screen.getByRole("button", { name: "Return listing tickets" }));
  await atEnd();
  // The full count shows that going on neither skips nor repeats the tickets around the point
  // where reading stopped.
  expect(heights()).toHaveLength(HEIGHT);
});

it.each([
  { active: 0, codes: [] },
  { active: 10, codes: [10] },
  { active: 25, codes: [10, 10, 5] },
])("hands $active active tickets on in codes of $codes", ({ active, codes }) => {
  // The remainder of at divided by 3 takes the three active statuses in turn. The voted ticket put
  // in front of them must not appear in a code.
  const statuses: TicketStatus[] = ["unmined", "immature", "live"];
  const listed = Array.from({ length: active }, (_, at) => sampleTicket(at, statuses[at % 3]!));
  const lists = activeTicketLists([sampleTicket(99, "voted"), ...listed]).map((text) => JSON.parse(text) as string[]);
  expect(lists.map(({ length }) => length)).toEqual(codes);
  // Joined together, the codes must give the same hashes in the same order, so for 25 tickets the
  // split into 10, 10 and 5 loses none.
  expect(lists.flat()).toEqual(listed.map(({ txHash }) => txHash));
});
