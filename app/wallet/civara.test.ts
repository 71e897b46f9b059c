/*
 * Looks up a wallet's ballot with a stubbed `fetch` and a fake `committedTickets`, and checks
 * which requests reach the server. Lists of eligible tickets are stored as files in a temporary
 * home that both tests share, so each test has its own token.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { useTemporaryHome } from "#test/bridge/testBridge.ts";
import { createCallLog } from "./callLog.ts";
import { proposalCalls } from "./civara.ts";

let restoreHome: () => void;
beforeAll(() => {
  restoreHome = useTemporaryHome();
});
afterAll(() => restoreHome());

it("finds the wallet's tickets and vote among all, and requests the tickets once in each run while the vote is active", async () => {
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (url: string) => {
    asked.push(url.split("/").pop() as string);
    const votes = [
      { ticket: "0c0d", votebit: "1" },
      { ticket: "0a0b", votebit: "2" },
    ];
    return Response.json({ vote: { eligibletickets: ["0c0d", "0a0b"] }, votes });
  });
  const hashes: Uint8Array[][] = [];
  const start = async () => {
    // The new import starts with an empty `requested` set while the stored file remains, as in a
    // new run of the application.
    vi.resetModules();
    const { proposalCalls } = await import("./civara.ts");
    return proposalCalls(createCallLog({ notify: () => {} }), {
      committedTickets: async (_service, tickets) => {
        hashes.push(tickets);
        return { ticketAddresses: [{ ticket: "0a0b", address: "Ts" }] };
      },
    });
  };
  const first = await start();
  for (const { getWalletBallot, isVoteActive } of [
    { ...first, isVoteActive: false },
    { ...first, isVoteActive: true },
    { ...first, isVoteActive: true },
    // the stored list may be false
    { ...(await start()), isVoteActive: true },
  ]) {
    const params = { cvURL: "https://p.org/api", token: "abc", isVoteActive };
    expect(await getWalletBallot("wallet", params)).toEqual({
      walletEligibleTickets: [{ ticket: "0a0b", address: "Ts" }],
      votebit: "2",
    });
    // The list is saved in a `setImmediate` callback queued before this one, so the next call can
    // already find it.
    await new Promise(setImmediate);
  }
  // With the vote inactive nothing is stored, so the second call requests the details again; the
  // third uses the stored list, and the new run does not.
  expect(asked).toEqual(["details", "results", "details", "results", "results", "details", "results"]);
  expect(hashes).toEqual(Array(4).fill([Uint8Array.of(0x0d, 0x0c), Uint8Array.of(0x0b, 0x0a)]));
  vi.unstubAllGlobals();
});

it("keeps no list of eligible tickets from which some or all are missing", async () => {
  const answers = [[], ["0a0b", null], ["0a0b", "0c0d"]];
  vi.stubGlobal("fetch", async (url: string) =>
    Response.json(url.endsWith("details") ? { vote: { eligibletickets: answers.shift() } } : {}),
  );
  let found = 0;
  const { getWalletBallot } = proposalCalls(createCallLog({ notify: () => {} }), {
    committedTickets: async (_service, tickets) => {
      found = tickets.length;
      return { ticketAddresses: [] };
    },
  });
  const ask = async () => {
    await getWalletBallot("wallet", { cvURL: "https://p.org/api", token: "def", isVoteActive: true });
    await new Promise(setImmediate);
    return found;
  };
  await expect(ask()).rejects.toThrow("There are no eligible tickets");
  // The list with `null` passes on one ticket and isn't stored, so the next call takes the third
  // answer; the last call finds that one stored.
  expect([await ask(), await ask(), await ask()]).toEqual([1, 2, 2]);
  expect(answers).toEqual([]);
  vi.unstubAllGlobals();
});
