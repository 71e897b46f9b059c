// @vitest-environment happy-dom
/**
 * Replaces every field of every answer of the simulated services, one after the other, by other kinds of values. The
 * screens must show what is left or a readable error, and no vote may count without its receipt.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { request } from "node:https";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { act, cleanup, screen } from "@testing-library/react";
import type { ReactElement } from "react";
import { Route, Routes } from "react-router";
import { afterAll, afterEach, beforeAll, expect, it, vi } from "vitest";
import { checkQuelmontVersion } from "#app/actions/application/applicationLife.ts";
import { getTokenAndInitialBatch, updateVoteChoice } from "#app/actions/GovernanceActions.ts";
import { getAllAgendasAttempt } from "#app/actions/governance/agendas.ts";
import { getTreasuryBalance } from "#app/actions/governance/treasury.ts";
import * as vsp from "#app/actions/VSPActions.ts";
import { VSPSelect } from "#app/components/inputs/index.ts";
import { GovernancePage } from "#app/components/views/GovernancePage/index.ts";
import { ProposalDetailsPage } from "#app/components/views/ProposalDetailsPage/index.ts";
import { VSPStatus } from "#app/components/views/TransactionPage/TransactionContent/VSPStatus.tsx";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DAZORUV } from "#app/constants/quelmont.ts";
import { getAllVspsInfo, getVSPInfo, getVSPTicketStatus } from "#app/middleware/vspapi.ts";
import { getAvailableVSPs, proposalDetails } from "#app/selectors/index.ts";
import { createCallLog } from "#app/wallet/callLog.ts";
import { proposalCalls } from "#app/wallet/civara.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { startServices } from "#simnet/services/services.ts";
import { AGENDAS } from "#simnet/vavidurid/agendas.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { fakeProposals, openWithProposals } from "#test/page/fakeProposals.ts";
import { lockedAccounts, testAccount } from "#test/page/fakeWallet.ts";
import { address, buyTicket, sign } from "#test/simnet/ticketOwner.ts";
import { errorReport, PROGRAMMING_ERROR } from "./errors.ts";
import { checked } from "./schemas.ts";
import {
  ballotReceipts,
  explorerAgendas,
  proposalsBatch,
  voteSummaries,
  votesInventory,
  vspInfo,
  vspListing,
} from "./serviceAnswers.ts";

// Vitest moves this call above the imports, so the application's modules get the test bridge from
// the start.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

let directory: string;
let control: Awaited<ReturnType<typeof controlNetwork>>;
let services: Awaited<ReturnType<typeof startServices>>;
/** A proposal under vote, and the tickets of the wallet, which may vote on it. */
let token: string;
/**
 * Both are bought in beforeAll. Their number is also the number of receipts that a confirmed vote
 * needs.
 */
let tickets: string[];

/** The services' answers, by request. */
const answers = new Map<string, unknown>();
/** The one that differs now. */
let changed: { request: string; answer: unknown } | undefined;
/**
 * Counts the calls of the replaced fetch that have no answer yet; settled waits for it to return
 * to 0.
 */
let pending = 0;

/**
 * Asks a simulated service directly through Node, since fetch is replaced below and ends up here
 * itself. The services' own certificate has to be named as the authority, and without a shared
 * agent no connection is reused between requests.
 */
const ask = (url: string, { method, headers, body }: RequestInit): Promise<string> =>
  new Promise((resolve, reject) => {
    const options = { method, headers: headers as Record<string, string>, ca: services.certificate, agent: false };
    request(url, options as never, (response) => resolve(text(response)))
      .on("error", reject)
      .end(body);
  });

const BALLOT = "/castballot";

const answerOf = async (url: string, options: RequestInit): Promise<unknown> => {
  // a ticket votes only once
  const request = url.endsWith(BALLOT) ? url : `${url} ${options.body ?? ""}`;
  // Compares the request and not the answer, because the changed answer can itself be undefined.
  // The stored answers stay as the service gave them: a change goes past them and is over when
  // `changed` is reset.
  if (changed?.request === request) return changed.answer;
  // Each request reaches the service once and is then repeated from memory, which keeps thousands
  // of page loads fast and equal. For a ballot the key leaves out the body, so later votes get the
  // receipts of the first.
  if (!answers.has(request)) answers.set(request, JSON.parse(await ask(url, options)));
  return answers.get(request);
};

beforeAll(async () => {
  directory = mkdtempSync(join(tmpdir(), "quelmont-answers-"));
  control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0, voting: false });
  services = await startServices(directory);
  // The page finds the services through these variables: getServiceEndpoints reads process.env
  // when it is called, which is after this point.
  for (const [name, value] of Object.entries(services.environment)) vi.stubEnv(name, value);
  vi.stubGlobal("fetch", async (url: string, options: RequestInit = {}) => {
    pending += 1;
    // The count must also go down after a failure, or settled would wait forever.
    const answer = await answerOf(url, options).finally(() => {
      pending -= 1;
    });
    // The status is 200 even for a changed answer, so that its content alone is tested. The copy
    // keeps the page from altering what is stored for the next load.
    return { status: 200, json: async () => structuredClone(answer) };
  });
  tickets = [await buyTicket(control), await buyTicket(control)];
  await control.mine();
  // Goes past the stored answers, because this one changes while blocks are mined.
  const inventory = async () => {
    const url = `${services.environment.QUELMONT_CIVARA_URL_TESTNET}/ticketvote/v1/inventory`;
    return JSON.parse(await ask(url, { method: "POST" })).vetted;
  };
  token = (await inventory()).authorized[0];
  // The proposal was chosen while it was merely authorized. Blocks are mined until its vote has
  // started, since the voting screen needs one that is open.
  while (!(await inventory()).started.includes(token)) await control.mine();
  // Registers the first ticket with the VSP that the screen "a ticket's status" asks about it
  // later. Host and ticket must be the same in both places.
  await control.network.ask("putVspTicket", {
    ticket: tickets[0]!,
    host: `https://${services.vsps.good}`,
    votingAddress: address,
    commitmentAddress: address,
    feeAtoms: 1,
    feeHash: tickets[0]!,
    feeStatus: "paid",
    voteBits: 1,
  });
});
afterAll(() => {
  services.stop();
  control.leave();
  rmSync(directory, { recursive: true });
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});
afterEach(cleanup);

/**
 * Builds a new page for each check, so that no state of one changed answer reaches the next. Log
 * lines, notifications and console errors all end in one list, in which faultsOf looks for
 * programming errors.
 */
const open = () => {
  const logged: string[] = [];
  const log = (_level: string, line: string) => logged.push(line);
  const notify = (_channel: string, _level: string, line: string) => logged.push(line);
  vi.spyOn(console, "error").mockImplementation((...args) => logged.push(...args.map((arg) => errorReport(arg))));
  const server = fakeProposals({});
  const { civara, cachedVotes } = server;
  // Claims both tickets for the wallet, with the address that belongs to the signing function of
  // the same helper.
  const committedTickets = async () => ({ ticketAddresses: tickets.map((ticket) => ({ ticket, address })) });
  // These are the application's real calls. They replace the fake ones in the object that the page
  // is opened with, so its requests run through the replaced fetch and the schemas.
  const { getVotesInventory, getProposalsBatch, getProposalsVoteSummaryBatch, getProposalDetails, ...others } =
    proposalCalls(createCallLog({ notify: notify as never }), { committedTickets });
  const { getWalletBallot, getProposalVoteResults, castBallot } = others;
  Object.assign(civara, { getVotesInventory, getProposalsBatch, getProposalsVoteSummaryBatch, getProposalDetails });
  Object.assign(civara, { getWalletBallot, getProposalVoteResults, castBallot });
  // Created once for each page, so every call of getGlobalCfg returns the same object;
  // getWalletCfg creates a new one each time.
  const config = memoryConfig();
  const page = openWithProposals(server, {
    allowedExternalRequests: [EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DAZORUV],
    answers: {
      ...lockedAccounts([testAccount(0, "default")]).answers,
      log,
      getServiceEndpoints: () => serviceEndpoints(process.env),
      getGlobalCfg: () => config as never,
      getWalletCfg: () => memoryConfig(),
      getTickets: async () => [],
      validateAddress: async () => ({ accountNumber: 0 }) as never,
      // Signs with the ticket owner's key, because the ballot goes to a service and not to a stub.
      signMessages: async (_service, messages) => ({
        replies: messages.map(({ message }) => ({ signature: sign(message).toString("hex"), error: "" })),
      }),
      signMessage: async (_service, _address, message) => ({ signature: sign(message).toString("hex") }),
      getAllVSPs: getAllVspsInfo,
      allowVSPHost: async () => {},
      getVSPInfo,
      getVSPTicketStatus,
    },
  });
  return { ...page, logged, cachedVotes };
};

type Page = ReturnType<typeof open>;

/** Waits until no request is open and the page has handled the last answer. */
const settled = () =>
  act(async () => {
    // An open request sets the count back, so at least two turns of the event loop in a row must
    // pass without one. A single quiet turn isn't enough: the page may just be about to send the
    // next request because of the last answer.
    for (let quiet = 0; quiet < 3; quiet++) {
      await new Promise(setImmediate);
      if (pending > 0) quiet = 0;
    }
  });

const drawn = async (page: Page, element: ReactElement, path = "/wallet") => {
  // The address comes first, since the routes choose by it what to draw.
  page.history.push(path);
  drawPage(element, page);
  await settled();
};

/** Each opens what depends on some of the services. */
const screens: Record<string, (page: Page) => Promise<unknown>> = {
  "the agendas": async (page) => {
    const [agenda] = AGENDAS;
    // Stands for what the wallet itself knows. It is put into the state before the explorer is
    // asked, so the agenda must be shown even if the explorer's answer is useless.
    const agendasList = [{ ...agenda!, choicesList: [] }] as never;
    page.dispatch({ type: "GETAGENDAS_SUCCESS", agendas: { version: 1, agendasList } });
    await Promise.all([page.dispatch(getAllAgendasAttempt()), page.dispatch(getTreasuryBalance())]);
    await drawn(page, <GovernancePage />, "/governance/blockchain");
    // the wallet can vote on it, whatever the explorer says
    screen.getByText(agenda!.description);
  },
  "the proposals": (page) => drawn(page, <GovernancePage />, "/governance/proposals/activevote"),
  "a vote on a proposal": async (page) => {
    await page.dispatch(getTokenAndInitialBatch());
    const route = <Route path="/proposal/details/:token" element={<ProposalDetailsPage />} />;
    await drawn(page, <Routes>{route}</Routes>, `/proposal/details/${encodeURIComponent(token)}`);
    const proposal = proposalDetails(page.getState(), token);
    // With a changed answer, the proposal may be missing or have no eligible tickets; then there
    // is nothing to vote on. A rejected vote is a permitted result, so its error is dropped here,
    // and faultsOf judges whether the page took it for a success.
    if (proposal?.hasEligibleTickets) await page.dispatch(updateVoteChoice(proposal, "yes", "right")).catch(() => {});
    await settled();
  },
  "the VSPs": async (page) => {
    await page.dispatch(vsp.discoverAvailableVSPs());
    // Can fail if the changed listing leaves no VSP to choose from, which is no fault of the page.
    await page.dispatch(vsp.getRandomVSP(1)).catch(() => {});
    const options = getAvailableVSPs(page.getState()) ?? [];
    await drawn(page, <VSPSelect options={options} value={{ host: services.vsps.good! }} />);
  },
  "a ticket's status": async (page) => {
    const ticket = { txHash: tickets[0]!, status: "voted", ticketTx: { vspHost: `https://${services.vsps.good}` } };
    const decoded = { outputs: [{ decodedScript: {} }, { decodedScript: { address } }] };
    const status = await page.dispatch(vsp.getVSPTicketStatus("right", ticket as never, decoded as never));
    await drawn(
      page,
      <VSPStatus txHash="" VSPTicketStatus={status} isAskingVSP={false} getVSPTicketStatus={() => {}} />,
    );
  },
  "the newest release": (page) => page.dispatch(checkQuelmontVersion()),
};

/** The places of all fields and list entries. Of several records with the same fields, the first stands for all. */
const placesIn = (value: unknown): string[][] => {
  // A plain value has one place, itself, written as the empty path. So { a: 1, b: { c: 2 } } has
  // the places [], [a], [b] and [b, c].
  if (typeof value !== "object" || value === null) return [[]];
  const forms = new Set<string>();
  const places = Object.entries(value).flatMap(([key, field]) => {
    const isRecord = typeof field === "object" && !Array.isArray(field);
    // A record is known by its field names, another list entry by its type, and any other field by
    // its key. Of ["x", "y", 3], the entries 0 and 2 are visited. Without this, the number of page
    // loads would grow with the length of each list.
    const form = isRecord ? Object.keys(field).join() : Array.isArray(value) ? typeof field : key;
    if (forms.has(form)) return [];
    forms.add(form);
    return placesIn(field).map((place) => [key, ...place]);
  });
  return [[], ...places];
};

/** Replaces the value in one place; undefined removes it. */
const withChange = (answer: unknown, [key, ...rest]: string[], value: unknown): unknown => {
  if (key === undefined) return value;
  // Copies on the way down, so the stored answer remains whole for the next change. With the path
  // [a, b] and the value 7, { a: { b: 1 } } becomes { a: { b: 7 } }.
  const copy = structuredClone(answer) as Record<string, unknown>;
  copy[key] = withChange(copy[key], rest, value);
  return copy;
};

// JSON can hold half a character, and a number as large as infinity: 1e999
const OTHERS = [null, undefined, "text \ud800", 7, [], {}, Number.POSITIVE_INFINITY, -1e308];

/** What is wrong with the page, if anything. */
const faultsOf = ({ logged, getState, cachedVotes }: Page, answer: unknown): string[] => {
  // Error messages of the schemas quote the wrong value, as in "received undefined". That is a
  // readable error and must not match the pattern below.
  const shown = document.body.textContent!.replaceAll(/received \S+/gi, "");
  // Object() turns null and undefined into an empty object, which can be destructured.
  const { vetted, receipts } = Object(answer);
  // Two signs that the page took the vote as cast: it stored the vote, or it reported a success.
  const hasVoted = cachedVotes.size > 0 || getState().snackbar.messages.some(({ type }) => type === "Success");
  // Needs a receipt for each ticket, and each must be an object: isExtensible returns false for
  // null, numbers and texts.
  const isConfirmed =
    Array.isArray(receipts) && receipts.length === tickets.length && receipts.every(Object.isExtensible);
  // An empty list means a sound page. The third check matters when the inventory was changed but
  // still names started votes; the last one applies to changed ballot answers alone.
  return [
    ...logged.filter((line) => line.includes(PROGRAMMING_ERROR)),
    ...(/NaN|∞|Infinity|e\+\d|undefined|\[object|Invalid Date/.test(shown) ? [`shows ${shown}`] : []),
    ...(shown.includes("No Proposals Available") && (vetted?.started ?? []).length > 0 ? ["hides the proposals"] : []),
    ...(changed?.request.endsWith(BALLOT) && hasVoted && !isConfirmed ? ["has voted without receipts"] : []),
  ];
};

it("keeps only what the screens can use of a hostile answer", () => {
  // One more than the schemas allow. Spread into an object below, it gives as many keys.
  const many = Array(100_001).fill(0);
  expect(() => checked(explorerAgendas, many, "the server")).toThrow("length");
  expect(() => checked(proposalsBatch, { records: { ...many } }, "the server")).toThrow("Too many records");
  // these are stored in the wallet's settings
  expect(checked(vspListing, { "a.org": { ballotdversion: "1".repeat(1e6) }, "b.org": {} }, "")).toEqual({
    "b.org": {},
  });
  expect(() => checked(vspInfo, { pubkey: "A".repeat(1e6) }, "the server")).toThrow("pubkey: Invalid length");
  // A remark of a service is cut after 100 characters. In the next one, the line breaks and the
  // character that reverses the writing direction shrink to one blank.
  expect(checked(vspInfo, { error: "x".repeat(1e6) }, "the server").error).toBe(`${"x".repeat(100)}…`);
  const { receipts } = checked(ballotReceipts, { receipts: [{ errorcontext: "busy\n\n\u202eWarning" }] }, "the server");
  expect(receipts).toEqual([{ errorcontext: "busy Warning" }]);
  // The message quotes the wrong value, so it must be shortened as well. The dot matches no line
  // break, which makes this one line of at most 201 characters.
  expect(() => checked(ballotReceipts, { receipts: "x".repeat(1e6) }, "the server")).toThrow(/^.{1,200}…$/);
  // the page would draw such names for minutes
  const long = "大".repeat(100_000);
  const record = { status: 2, version: 1, timestamp: 1, username: long, name: long };
  // Names and descriptions are cut to 500 characters and their record is kept, whereas an agenda
  // whose own name is too long is left out below.
  const short = long.slice(0, 500);
  expect(checked(proposalsBatch, { records: { ab12: record } }, "the server").records.ab12).toMatchObject({
    username: short,
    name: short,
  });
  const agendas = [{ name: "a", status: "started", description: long }];
  expect(checked(explorerAgendas, agendas, "the server")).toMatchObject([{ description: short }]);
  expect(checked(explorerAgendas, [{ name: long, status: "started" }], "the server")).toEqual([]);
  // these become part of an address
  const { vetted } = checked(
    votesInventory,
    { vetted: { started: ["abcdef\u{1f600}", "../12", "ab12"] } },
    "the server",
  );
  // The two malformed tokens are dropped one by one, and the sound one beside them survives.
  expect(vetted.started).toEqual(["ab12"]);
  expect(checked(explorerAgendas, [{ name: "half \ud800", status: "finished" }], "the server")).toEqual([]);
});

it.each([
  { option: "yes 2", isReadable: true },
  { option: "yes 1", isReadable: false },
  { option: "no 2", isReadable: false },
])("a vote with the options 'no 1' and '$option' is readable: $isReadable", ({ option, isReadable }) => {
  // Silences the log line about the record that was left out.
  vi.spyOn(console, "error").mockReturnValue();
  const results = ["no 1", option].map((text) => {
    const [id, bit] = text.split(" ");
    return { id, votebit: Number(bit), votes: 0 };
  });
  const summary = { status: 3, duration: 1, endblockheight: 1, eligibletickets: 1, results };
  const { summaries } = checked(voteSummaries, { summaries: { ab12: summary } }, "the server");
  // If two options share a bit, as in "yes 1", or a name, as in "no 2", a vote could not be
  // assigned to one of them. Such a summary disappears from the result without an error.
  expect(Object.keys(summaries)).toEqual(isReadable ? ["ab12"] : []);
});

/**
 * Lives outside the test because the screens share it: a service address that one screen has been
 * through is not changed again on a later one. It holds addresses without bodies, so the first
 * request to each stands for the others.
 */
const tried = new Set<string>();

it.each(Object.keys(screens))("%s: sound with any change of an answer", async (name) => {
  const show = screens[name]!;
  const faults: Record<string, unknown> = {};
  // Collects faults under a description instead of failing at once, so one run lists every change
  // that the page can't bear. An exception while showing the screen counts as a fault too.
  const check = async (what: string) => {
    const page = open();
    try {
      await show(page);
      const found = faultsOf(page, changed?.answer);
      if (found.length > 0) faults[what] = found;
    } catch (error) {
      faults[what] = error;
    }
    // Many pages are drawn within one test, while afterEach runs just at its end. A page left in
    // the document would add its text to the next check.
    cleanup();
  };
  // After this, the load without a change fills the map with exactly the requests of this screen,
  // and proves that the screen is sound to begin with.
  answers.clear();
  await check("no change");
  // Loops over a copy, since a changed answer can lead the page to new requests, which are added
  // to the map meanwhile.
  for (const [request, answer] of [...answers]) {
    const [path] = request.split(" ");
    // on the first screen that needs it
    if (tried.has(path!)) continue;
    tried.add(path!);
    for (const place of placesIn(answer)) {
      for (const value of OTHERS) {
        changed = { request, answer: withChange(answer, place, value) };
        // Numbers are printed directly because JSON.stringify would show infinity as null, which
        // is another of the tried values.
        await check(`${path} ${place.join(".")} = ${typeof value === "number" ? value : JSON.stringify(value)}`);
      }
    }
  }
  // Otherwise the next screen would start with the last change still in force.
  changed = undefined;
  expect(faults).toEqual({});
});
