// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { EXTERNALREQUEST_DAZORUV } from "#app/constants/quelmont.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { type FakeProposals, fakeProposals, openWithProposals } from "#test/page/fakeProposals.ts";
import { GovernancePage } from "./index.ts";

// Vitest hoists this call above the imports, so the page and everything it imports get the fake
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Unmounts the page after each test, so that the next test's queries don't find its elements.
afterEach(cleanup);

/**
 * For example, tokens(3) gives p0, p1 and p2.
 */
const tokens = (count: number, prefix = "p") => Array.from({ length: count }, (_, i) => `${prefix}${i}`);

/** Renders the page at a tab. Elements have no height in this test, so a list loads all its pages. */
const draw = (
  server: FakeProposals,
  path: string,
  allowedExternalRequests?: string[],
  answers?: Partial<WalletBridge>,
) => {
  // Created once per page, so repeated calls of getGlobalCfg return the same object, while
  // getWalletCfg makes a new one each time.
  const config = memoryConfig({ allowed_external_requests: [] });
  // The test's own answers are spread last, so they replace these defaults.
  const page = openWithProposals(server, {
    allowedExternalRequests,
    answers: {
      getGlobalCfg: () => config as never,
      getWalletCfg: () => memoryConfig(),
      allowExternalRequest: async () => true as never,
      getTickets: async () => [],
      ...answers,
    },
  });
  // The path is set before the page is drawn, so the first render already shows the wanted tab.
  page.history.push(path);
  return { ...page, ...drawPage(<GovernancePage />, page) };
};

/**
 * Waits for the card to appear. The word boundary after the token keeps p1 from also matching p11.
 */
const card = (token: string) => screen.findByRole("button", { name: new RegExp(`^Proposal ${token}\\b`) });
/**
 * Looks only at what is drawn now, so a test must first await a card or a message.
 */
const cards = () => screen.queryAllByRole("button", { name: /^Proposal p/ });

it("loads all proposals of a stage, also when one has left it since the inventory", async () => {
  const server = fakeProposals({ authorized: tokens(12) });
  // The inventory still lists p3 as authorized but its summary has another status, so 11 of the 12
  // cards stay in the first tab and p3 turns up under Voting.
  server.summaries.p3 = { status: 3 };
  const { user } = draw(server, "/governance/proposals");
  // p11 is the last token of the inventory, so waiting for it lets the later batches arrive before
  // the cards are counted.
  await card("p11");
  expect(cards()).toHaveLength(11);
  await user.click(screen.getByRole("tab", { name: /^Voting/ }));
  await card("p3");
  await user.click(screen.getByRole("tab", { name: "Abandoned" }));
  await screen.findByText("No Proposals Available");
  // The sorted batches equal the 12 tokens, which proves that each was requested exactly once: p3
  // isn't fetched again for the second tab.
  expect(server.batches.flat().sort()).toEqual(tokens(12).sort());
});

it("sends no request until the user allows it", async () => {
  const server = fakeProposals({ started: ["p0"] });
  const getVotesInventory = vi.spyOn(server.civara, "getVotesInventory");
  // The empty list withholds permission for Civara. The path points at a proposal tab, yet neither
  // the tab nor a request may appear.
  const { user } = draw(server, "/governance/proposals/activevote", []);
  expect(screen.queryByRole("tab", { name: /^Voting/ })).toBeNull();
  expect(getVotesInventory).not.toHaveBeenCalled();
  await user.click(screen.getByRole("button", { name: "Enable Civara Integration" }));
  await card("p0");
  // One inventory request and one batch with p0 alone: enabling the integration must not load
  // anything twice.
  expect([getVotesInventory.mock.calls.length, server.batches]).toEqual([1, [["p0"]]]);
});

// The inventory request fails before any token is known, the batch request after that. Both must
// end in the same message with a Reload button.
it.each(["getVotesInventory", "getProposalsBatch"] as const)(
  "shows a failed request for %s, which can be retried",
  async (call) => {
    const server = fakeProposals({ started: tokens(3) });
    // Kept so that the working answer can be put back before the retry.
    const answer = server.civara[call];
    Object.assign(server.civara, { [call]: () => Promise.reject(new Error("the server is down")) });
    const { user } = draw(server, "/governance/proposals/activevote");
    await screen.findByText(/the server is down/);
    Object.assign(server.civara, { [call]: answer });
    await user.click(screen.getByRole("button", { name: "Reload" }));
    await card("p2");
  },
);

it("filters finished proposals by one outcome, and removes the filter", async () => {
  // Both proposals are approved, so the Rejected filter leaves an empty list.
  const { user } = draw(fakeProposals({ approved: ["p0", "p1"] }), "/governance/proposals/voted");
  await card("p1");
  const choose = async (outcome: string) => {
    await user.click(screen.getByRole("button", { name: "EyeFilterMenu" }));
    await user.click(screen.getByRole("button", { name: outcome }));
  };
  // The second choice works only if the menu is still there above the empty list.
  await choose("Rejected");
  await screen.findByText("No Proposals Available");
  await choose("Approved");
  expect(cards()).toHaveLength(2);
});

/**
 * The changes are spread last, so they override the defaults of a started agenda.
 */
const agenda = (name: string, changes = {}) => ({
  ...{ id: name, name, status: "started", activated: 0, description: `About ${name}` },
  ...changes,
});

it("finds agendas with an incomplete regular expression, and warns of outdated VSPs", async () => {
  const { user, store } = draw(fakeProposals({}), "/governance/blockchain", [EXTERNALREQUEST_DAZORUV]);
  // Lets React finish the renders that the dispatch causes, so that the queries below see the new
  // agendas.
  act(() => {
    // The first name contains a parenthesis, so that the invalid pattern "(" has something to find
    // as plain text.
    const allAgendas = [agenda("new(er"), agenda("old", { status: "finished", activated: 5 })];
    store.dispatch({ type: "GETALLAGENDAS_SUCCESS", allAgendas });
  });
  // Three letters are enough to tell the cards apart: "new(er" becomes "new".
  const names = () => screen.queryAllByRole("button", { name: /Agenda ID/ }).map((one) => one.textContent?.slice(0, 3));
  const search = screen.getByPlaceholderText("Filter by Name");
  const found: Record<string, unknown[]> = {};
  for (const typed of ["  ", "^o", "(", "OLD"]) {
    await user.clear(search);
    await user.type(search, typed);
    found[typed] = names();
  }
  // Blanks find everything, "^o" works as a pattern, "(" as plain text, and "OLD" finds nothing
  // because case matters.
  expect(found).toEqual({ "  ": ["new", "old"], "^o": ["old"], "(": ["new"], OLD: [] });
  // The last search, "OLD", is still in the field, so the message about the search is the one
  // shown.
  expect(screen.getByText("No agendas matched your search.")).toBeTruthy();
  await user.clear(search);
  await user.click(screen.getByRole("button", { name: "EyeFilterMenu" }));
  await user.click(screen.getByRole("button", { name: "Oldest" }));
  expect(names()).toEqual(["old", "new"]);

  expect(screen.queryByText(/minimum version/)).toBeNull();
  const vsp = (host: string, outdated: boolean) => ({ host, outdated }) as never;
  act(() => {
    // Only a.org is both outdated and in use: b.org is up to date, and c.org below has a ticket
    // but isn't in this list. One host remains, hence the singular wording.
    store.dispatch({ type: "DISCOVERAVAILABLEVSPS_SUCCESS", availableVSPs: [vsp("a.org", true), vsp("b.org", false)] });
    const vsps = ["a", "b", "c"].map((name) => ({ host: `https://${name}.org`, tickets: ["ticket"] }));
    store.dispatch({ type: "GETUNSPENTUNEXPIREDVSPTICKETS_SUCCESS", vsps });
  });
  expect(screen.getByText(/minimum version/).textContent).toMatch("at a VSP that");
  expect(screen.getByText("https://a.org")).toBeTruthy();
  expect(screen.queryByText("https://b.org")).toBeNull();
});

it("a treasury policy shows the wallet's value at first, and a spend without one shows abstain", async () => {
  const server = fakeProposals({});
  const [key] = TestNetParams.CvKeys;
  // No external request is allowed here; the policies come from the actions dispatched below.
  const page = draw(server, "/governance/proposals", []);
  act(() => {
    const treasuryPoliciesResponse = [{ key: key!, policy: "no" }];
    page.store.dispatch({ type: "GETTREASURY_POLICIES_SUCCESS", treasuryPoliciesResponse });
    page.store.dispatch({ type: "GETTSPEND_POLICIES_SUCCESS", tspendPoliciesResponse: [{ hash: "ab", policy: "" }] });
  });
  await page.user.click(screen.getByRole("tab", { name: "Treasury Spending" }));
  // Reads the checked radios in page order, so the treasury key's policy comes before the spend's.
  const chosen = () => screen.getAllByRole("radio", { checked: true }).map((one) => (one as HTMLInputElement).value);
  expect(chosen()).toEqual(["no", "abstain"]);
});
