// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { Route, Routes } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import {
  compareInventory,
  getTokenAndInitialBatch,
  loadMoreProposals,
  viewProposalDetails,
} from "#app/actions/GovernanceActions.ts";
import { PROPOSAL_TEXTS } from "#simnet/services/proposalTexts.ts";
import { eventually } from "#test/eventually.ts";
import { drawPage } from "#test/page/draw.tsx";
import { type FakeProposals, fakeProposals, openWithProposals } from "#test/page/fakeProposals.ts";
import { heldCalls } from "#test/page/fakeWallet.ts";
import { ProposalDetailsPage } from "./index.ts";

// Vitest hoists this call above the imports, so the page's modules receive the fake bridge when
// they are first loaded.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Unmounts the page after each test, so that the next test's screen queries don't find its
// elements.
afterEach(cleanup);

const TICKETS = ["1a", "2b"].map((ticket) => ({ ticket, address: "Ts" }));

/**
 * Opens the page on a store that has already loaded the token inventory and the finished votes.
 * Calling redraw mounts the page again on the same store, as when a user comes back to it.
 */
const draw = async (server: FakeProposals, token: string, tickets = TICKETS) => {
  // Throws for other schemes, so that a test can tell from the mock's results which addresses were
  // really opened.
  const openExternalURL = vi.fn((url: string) => {
    if (!/^https?:/.test(url)) throw new Error(`Unsupported external URL ${url}`);
  });
  server.ballot.walletEligibleTickets = tickets;
  const page = openWithProposals(server, {
    answers: { openExternalURL },
  });
  await page.dispatch(getTokenAndInitialBatch());
  await page.dispatch(loadMoreProposals("finishedVote"));
  // Not awaited, so that a test can look at the page while the proposal is still loading.
  page.dispatch(viewProposalDetails(token));
  const routes = (
    <Routes>
      <Route path="/proposal/details/:token/*" element={<ProposalDetailsPage />} />
    </Routes>
  );
  const redraw = () => drawPage(routes, page);
  return { ...page, ...redraw(), redraw, openExternalURL };
};

it("an untrusted text loads nothing, runs nothing, and only opens web pages after a confirmation", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const { name, text } = PROPOSAL_TEXTS.find(({ isMalicious }) => isMalicious)!;
  // The token reads like a relative path, yet the page must still open for this very proposal.
  const token = "../../wallets";
  const server = fakeProposals({ started: [token] });
  server.records[token] = { name, description: text };
  const { user, openExternalURL, container } = await draw(server, token);
  await screen.findByText("A chart of the costs");
  // Links are drawn without an anchor or an address attribute, so even "a" and "[href]" must find
  // nothing.
  expect(container.querySelectorAll("img, iframe, script, a, [src], [href], [onclick]")).toHaveLength(0);

  const links = Array.from(container.querySelectorAll<HTMLElement>(".markdown-body [role=link]"));
  const asked: (string | undefined)[] = [];
  for (const link of links) {
    await user.click(link);
    // Takes the address out of the dialog's sentence "Click Confirm to open the link: … in an
    // external browser."
    asked.push(/link: (.*) in an/.exec(screen.getByRole("dialog").textContent!)?.[1]);
    await user.click(screen.getByRole("button", { name: "Confirm" }));
    expect(screen.queryByRole("dialog")).toBeNull();
  }
  // What the user confirmed and what was passed on must be the same addresses in the same order.
  expect(asked).toEqual(openExternalURL.mock.calls.flat());
  // Results have the order of the calls, which was just shown to be the order of the asked
  // addresses, so index i pairs them. Calls that threw are dropped.
  const opened = openExternalURL.mock.results.flatMap(({ type }, i) => (type === "return" ? [asked[i]] : []));
  expect(opened).toEqual(["https://example.com/plain"]);
});

it("shows that the text is loading while it is parsed", async () => {
  const server = fakeProposals({ started: ["p0"] });
  // Holds the parser's answer back until the test gives it, which keeps the loading state on the
  // screen long enough to check it.
  const texts = heldCalls<[string], string>();
  const { parseProposal } = server.civara;
  server.civara.parseProposal = texts.call;
  await draw(server, "p0");
  await eventually(() => expect(texts.asked).toHaveLength(1));
  expect(screen.getByRole("progressbar", { name: "Loading proposals" })).toBeDefined();
  texts.asked[0]!.answer(await parseProposal("Text of p0"));
  await screen.findByText("Text of p0");
  expect(screen.queryByRole("progressbar", { name: "Loading proposals" })).toBeNull();
});

it("names a link's address as the browser will read it", async () => {
  const server = fakeProposals({ started: ["p0"] });
  server.records.p0 = { name: "p0", description: "[go](https://bank.example@\u0430pple.example/\u202Emoc.tseb)" };
  const { user, openExternalURL } = await draw(server, "p0");
  await user.click(await screen.findByRole("link", { name: "go" }));
  // The user name is gone, the host is in its ASCII form, and the reversing character is
  // percent-encoded.
  const address = "https://xn--pple-43d.example/%E2%80%AEmoc.tseb";
  expect(screen.getByRole("dialog").textContent).toContain(`link: ${address} in an`);
  await user.click(screen.getByRole("button", { name: "Confirm" }));
  expect(openExternalURL).toHaveBeenCalledWith(address);
});

// The list nests 500 levels deep. The table has 400 columns and 400 rows with one written cell
// each; the missing cells are filled in, so under 3,000 characters would become 400 × 400 =
// 160,000 cells.
it.each([
  { what: "a deep list", description: `${"- ".repeat(500)}end` },
  { what: "a table of 160,000 cells", description: `${"|a".repeat(400)}\n${"|-".repeat(400)}\n${"|a\n".repeat(400)}` },
])("shows a text with $what as it was written, since drawing it could take minutes", async ({ description }) => {
  const server = fakeProposals({ started: ["p0"] });
  server.records.p0 = { name: "p0", description };
  const { container } = await draw(server, "p0");
  await eventually(() => expect(container.textContent).toContain(description));
  // No nested list and no table cell means that the text was not drawn as Markdown.
  expect(container.querySelectorAll("ul ul, td")).toHaveLength(0);
});

it("loads a proposal once, and again when its vote has started since", async () => {
  const server = fakeProposals({ authorized: ["p0"] });
  const { dispatch, unmount, redraw } = await draw(server, "p0");
  await screen.findByText("Text of p0");
  expect(screen.queryByText("My voting preference:")).toBeNull();
  unmount();
  redraw();
  await screen.findByText("Text of p0");
  // The second mount used the details in the store and didn't ask the server again.
  expect(server.opened).toEqual(["p0"]);
  // Moves the proposal from authorized to started on the server. The page learns of it through
  // compareInventory, which makes the loaded details outdated.
  Object.assign(server.vetted, { authorized: [], started: ["p0"] });
  await act(() => dispatch(compareInventory()));
  await screen.findByText("My voting preference:");
  expect(server.opened).toEqual(["p0", "p0"]);
});

it("opens a proposal while another one is loading, and loads it again if its vote starts meanwhile", async () => {
  const server = fakeProposals({ started: ["p0"], authorized: ["p1"] });
  const { call, asked } = heldCalls<unknown[], typeof server.ballot>();
  const { getProposalDetails } = server.civara;
  const { dispatch } = await draw(server, "p0");
  await screen.findByText("My voting preference:");
  // Replaced only after p0 has loaded, so the held calls are those for p1.
  const slow = heldCalls<unknown[], void>();
  server.civara.getProposalDetails = (params) => slow.call().then(() => getProposalDetails(params));
  server.civara.getWalletBallot = call;
  await act(async () => dispatch(viewProposalDetails("p1")));
  // The vote on p1 starts while its first request is still open, so that answer is already
  // outdated when it arrives.
  Object.assign(server.vetted, { authorized: [], started: ["p0", "p1"] });
  await act(() => dispatch(compareInventory()));
  slow.asked[0]!.answer();
  // The outdated answer leads to a second request, and the wallet's ballot is awaited after that
  // one is answered.
  await eventually(() => expect(slow.asked).toHaveLength(2));
  slow.asked[1]!.answer();
  await eventually(() => expect(asked).toHaveLength(1));
  await act(async () => asked[0]!.answer(server.ballot));
  await screen.findByText("My voting preference:");
});

it("shows the text while the wallet's tickets are loading, and an error when that fails", async () => {
  const server = fakeProposals({ started: ["p0"] });
  const { call, asked } = heldCalls<unknown[], typeof server.ballot>();
  server.civara.getWalletBallot = call;
  const { user } = await draw(server, "p0");
  await screen.findByText("Text of p0");
  expect(screen.getByRole("progressbar", { name: "Loading your tickets" })).toBeTruthy();
  await eventually(() => expect(asked).toHaveLength(1));
  // Refusing the ballot must leave the error with its Reload button, and reloading must ask the
  // wallet a second time.
  await act(async () => asked[0]!.refuse(new Error("the wallet is busy")));
  await screen.findByText(/the wallet is busy/);
  await user.click(screen.getByRole("button", { name: "Reload" }));
  await eventually(() => expect(asked).toHaveLength(2));
  await act(async () => asked[1]!.answer(server.ballot));
  await screen.findByText("My voting preference:");
});

// Without tickets a running vote can't be joined, but a finished one still shows its options. They
// can be chosen only in the started stage.
it.each([
  { stage: "started", tickets: TICKETS, says: "My voting preference:" },
  { stage: "started", tickets: [], says: "Voting is only available upon participation in Staking." },
  { stage: "approved", tickets: [], says: "My voting preference:" },
])("for a proposal that is $stage, a wallet with $tickets shows: $says", async ({ stage, tickets, says }) => {
  await draw(fakeProposals({ [stage]: ["p0"] }), "p0", tickets);
  await screen.findByText(says);
  const options = screen.queryAllByRole("radio");
  expect(options.map((option) => (option as HTMLInputElement).disabled)).toEqual(
    options.map(() => stage !== "started"),
  );
});
