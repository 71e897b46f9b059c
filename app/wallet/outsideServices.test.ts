/** The bridge's requests to external servers, and the hosts that it trusts. */
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { getGlobalCfg } from "#app/config/index.ts";
import type { ExternalAnswer, ExternalRequest } from "#app/constants/channels.ts";
import { answerConfirmations, startBridge, useTemporaryHome } from "#test/bridge/testBridge.ts";
import { externalFetch } from "./externalFetch.ts";

let restoreHome: () => void;
/**
 * Filled in the order of sending, and a new array for each test.
 */
let requests: ExternalRequest[];
/**
 * The reply to whatever request comes next. It isn't reset between tests, so a test that fetches
 * must set it first.
 */
let answer: ExternalAnswer;
/**
 * The body is text, as from a server, so that the bridge's own parsing and checks run.
 */
const json = (data: unknown, status = 200) => ({ status, body: JSON.stringify(data) });

// One home serves all tests here, so a test that needs an unchanged setting compares it with a
// value read beforehand.
beforeAll(() => {
  restoreHome = useTemporaryHome();
});
afterAll(() => restoreHome());
beforeEach(() => {
  requests = [];
  const invoke = async (_channel: string, request: ExternalRequest) => {
    requests.push(request);
    return answer;
  };
  // The real externalFetch stays in use, and only the channel beneath it is replaced. Each request
  // therefore ends up in the list above instead of on the network.
  vi.stubGlobal("fetch", externalFetch({ invoke: invoke as never }));
});
afterEach(() => {
  vi.unstubAllGlobals();
});

const trusted = () => getGlobalCfg().get("allowed_vsp_hosts");

it("trusts the listed VSPs that accept tickets, and requests the list once", async () => {
  const { wallet, sentOn } = startBridge({ "reload-allowed-external-request": true });
  const open = { network: "testnet", closed: false };
  // 264 characters, more than the 253 that a DNS name may have.
  const tooLong = `${"a".repeat(260)}.org`;
  // Names that would lead elsewhere or look like another host: a path with a query, a fragment, a
  // user part before the real host, a right-to-left override, a Cyrillic letter that looks like
  // "a", and an empty name.
  const misleading = ["own.example/admin?x=", "own.example/#", "c.org@own.example", "gro.liv\u202ee", "\u0430.org", ""];
  // All of them are marked as open, so only their names can be the reason to drop them.
  const dropped = Object.fromEntries([...misleading, tooLong].map((host) => [host, open]));
  answer = json({ "a.org": open, "b.org": { closed: true }, ...dropped, "c.org": open });
  const listed = [
    { host: "a.org", vspData: open },
    { host: "c.org", vspData: open },
  ];
  await expect(wallet.getAllVSPs()).resolves.toEqual(listed);
  await expect(wallet.getAllVSPs()).resolves.toEqual(listed);
  expect(trusted()).toEqual(["https://a.org", "https://c.org"]);
  // This counts the reload messages. The second call brings the same hosts and sends no further
  // one.
  expect(sentOn("reload-allowed-external-request")).toHaveLength(1);
});

it("refuses a list that would block the page", async () => {
  const { wallet } = startBridge({ "reload-allowed-external-request": true });
  // Ten times the limit of 1000. The list is refused as a whole, not cut short.
  answer = json(Object.fromEntries(Array.from({ length: 10_000 }, (_, at) => [`vsp${at}.org`, {}])));
  await expect(wallet.getAllVSPs()).rejects.toThrow("Expected <=1000 but received 10000");
});

it("asks the user before it trusts another VSP, and only once", async () => {
  const bridge = startBridge();
  const { wallet, sentOn } = bridge;
  const before = trusted();
  answerConfirmations(bridge, false);
  await expect(wallet.allowVSPHost("https://new.org")).rejects.toThrow("User rejected confirmation");
  // A refusal must leave both the stored setting and the main process as they were.
  expect({ trusted: trusted(), sent: sentOn("allow-vsp-host") }).toEqual({ trusted: before, sent: [] });

  const shown = answerConfirmations(bridge, true);
  await wallet.allowVSPHost("https://new.org");
  await wallet.allowVSPHost("https://new.org");
  expect(shown).toHaveLength(1);
  expect(trusted()).toContain("https://new.org");
  // The second call asks nothing, but it still tells the main process about the host.
  expect(sentOn("allow-vsp-host")).toEqual([["https://new.org"], ["https://new.org"]]);
});

it("stores the hosts of the newest lists only, and always those that the user confirmed", async () => {
  const bridge = startBridge({ "reload-allowed-external-request": true });
  answerConfirmations(bridge, true);
  await bridge.wallet.allowVSPHost("https://confirmed.org");
  for (const list of ["old", "new"]) {
    // Each list has 1000 hosts, the most that is accepted. The second one replaces the hosts of
    // the first, so old999 disappears while the confirmed host stays.
    answer = json(Object.fromEntries(Array.from({ length: 1000 }, (_, at) => [`${list}${at}.org`, {}])));
    await bridge.wallet.getAllVSPs();
  }
  expect(trusted()).toEqual(
    expect.arrayContaining(["https://confirmed.org", "https://new0.org", "https://new999.org"]),
  );
  expect(trusted()).not.toContain("https://old999.org");
});

it("asks no question about a host that can't exist", async () => {
  const bridge = startBridge();
  const shown = answerConfirmations(bridge, true);
  // The length is checked before the question, so the user never sees such a host.
  await expect(bridge.wallet.allowVSPHost(`https://${"a".repeat(260)}`)).rejects.toThrow("The host's name is too long");
  expect(shown).toEqual([]);
});

it("keeps the page from trusting a VSP by itself", () => {
  const { wallet } = startBridge();
  const view = wallet.getGlobalCfg();
  const before = view.get("allowed_vsp_hosts");
  const hosts = ["https://evil.org"];
  // The second attempt mixes the protected key with a harmless one, and it must fail as well.
  for (const attempt of [
    () => view.set("allowed_vsp_hosts", hosts),
    () => view.setAll({ theme: "light", allowed_vsp_hosts: hosts }),
  ]) {
    expect(attempt).toThrow("Cannot set global config key 'allowed_vsp_hosts' from UI code");
  }
  expect(view.get("allowed_vsp_hosts")).toEqual(before);
  view.setAll({ theme: "dark", locale: "de" });
  // Read through a new view, so the values were stored and not just kept in the first one.
  expect(wallet.getGlobalCfg().values).toMatchObject({ theme: "dark", locale: "de" });
});

it("sends exactly the text that the wallet signed", async () => {
  const { wallet } = startBridge();
  answer = json({ feetxstatus: "confirmed" });
  // The signature covers the body's exact text, so the record must be serialised without added
  // spaces or other changes, and the signature passed on as it is.
  const asked = wallet.getVSPTicketStatus({ host: "https://a.org", sig: "c2ln", json: { tickethash: "ab" } });
  await expect(asked).resolves.toEqual({ status: 200, data: { feetxstatus: "confirmed" } });
  expect(requests).toEqual([
    {
      url: "https://a.org/api/v3/ticketstatus",
      method: "POST",
      headers: { "content-type": "application/json", "vsp-client-signature": "c2ln" },
      body: '{"tickethash":"ab"}',
    },
  ]);
});

it("takes no other text for the hash of a fee transaction", async () => {
  const { wallet } = startBridge();
  answer = json({ feetxstatus: "confirmed", feetxhash: "../../shutdown" });
  const { data } = await wallet.getVSPTicketStatus({ host: "https://a.org", json: { tickethash: "ab" } });
  // Text that is no hash is replaced by an empty string, and the rest of the answer is kept.
  expect(data).toEqual({ feetxstatus: "confirmed", feetxhash: "" });
});

// 204 counts as a success in HTTP, but it is refused here like 400.
it.each([400, 204])("rejects for status %i and names the address", async (status) => {
  const { wallet } = startBridge();
  answer = { status, body: "" };
  await expect(wallet.getVSPInfo("https://a.org")).rejects.toThrow(
    `error status ${status} when fetching 'https://a.org/api/v3/vspinfo'`,
  );
});

it("sends POST requests to the proposal server, with an empty record if there are no parameters", async () => {
  const { civara, wallet } = startBridge();
  answer = json({ vetted: {} });
  await civara.getVotesInventory({ cvURL: "https://p.org/api" });
  answer = json({ votes: [] });
  await wallet.getProposalVoteResults({ cvURL: "https://p.org/api", token: "t" });
  // Without parameters the body is "{}" and not empty. The server's address only forms the URL and
  // stays out of the body.
  expect(requests.map(({ url, method, body }) => [method, url, body])).toEqual([
    ["POST", "https://p.org/api/ticketvote/v1/inventory", "{}"],
    ["POST", "https://p.org/api/ticketvote/v1/results", '{"token":"t"}'],
  ]);
});
