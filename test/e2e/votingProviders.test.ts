/**
 * Tests tickets at voting service providers: the page's commands with the real bridge, and the wallet daemon and VSPs
 * of the local network, over TLS.
 */
import { request } from "node:https";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { base64 } from "@scure/base";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { unlockAllAcctAndExecFn } from "#app/actions/accounts/accountLocks.ts";
import { setAccountsPass } from "#app/actions/accounts/accountPassphrases.ts";
import { setVoteChoicesAttempt } from "#app/actions/governance/agendas.ts";
import { setTreasuryPolicy } from "#app/actions/governance/treasury.ts";
import { signMessageAttempt } from "#app/actions/privacy/signedMessages.ts";
import { purchaseTicketsAttempt } from "#app/actions/staking/ticketPurchase.ts";
import { decodeRawTransaction } from "#app/actions/transactions/transactionInputs.ts";
import * as vsp from "#app/actions/VSPActions.ts";
import { closeWalletRequest } from "#app/actions/WalletLoaderActions.ts";
import { VSP_FEE_PROCESS_CONFIRMED, VSP_FEE_PROCESS_ERRORED, VSP_FEE_PROCESS_PAID } from "#app/constants/quelmont.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { hexToBytes } from "#app/helpers/byteActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { type RunningServices, startServices } from "#simnet/services/services.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, launch, PASSPHRASE } from "#test/page/launch.ts";

// Vitest moves this call above the imports, so the actions imported above already get the test's
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/** The page's window trusts the services' certificate since its start; a test adds it to each request. */
const fetchTrusting =
  (ca: string): typeof fetch =>
  (url, { method, headers, body } = {}) =>
    new Promise((resolve, reject) => {
      // The certificate goes into the request's own options, so nothing else in the process
      // accepts it. The response is made once the whole body has been read.
      const call = request(String(url), { method, headers: headers as Record<string, string>, ca }, async (answer) =>
        resolve(new Response(await text(answer), { status: answer.statusCode })),
      );
      // Registering the handler returns the request, which is then sent. A failed connection
      // rejects the promise, as the real fetch does.
      call.on("error", reject).end(body);
    });

let home: Home;
let services: RunningServices;

beforeEach(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome();
  // the simulated VSPs answer with realistic delays
  vi.unstubAllGlobals();
  // The certificate and the environment come from the running services, so the stubs below must
  // follow this line. The stub of fetch must also come after the globals are restored above, or it
  // would be undone.
  services = await startServices(join(process.env.HOME!, "simnet"));
  vi.stubGlobal("fetch", fetchTrusting(services.certificate));
  for (const [name, value] of Object.entries(services.environment)) vi.stubEnv(name, value);
});

// The home is removed last, after the services have been told to stop. The stub of fetch stays
// until the next test's setup restores the globals.
afterEach(async () => {
  services.stop();
  vi.unstubAllEnvs();
  await home.remove();
});

/** Opens a wallet with coins, whose accounts have its passphrase. */
const openWallet = async (seed?: string) => {
  const page = launch(home);
  const { dispatch, getState } = page.store;
  await page.create("staker", seed);
  await page.openWallet();
  await home.control.mine();
  // Purchases need both a VSP to choose and coins to spend, so this waits until the four VSPs are
  // listed and the block mined above has given the account a balance.
  await eventually(() => {
    expect(selectors.getAvailableVSPs(getState())).toHaveLength(4);
    expect(selectors.defaultSpendingAccount(getState())?.spendable).toBeGreaterThan(0);
  });
  await dispatch(setAccountsPass(PASSPHRASE));
  /** Returns the notices since the last call. */
  const notices = () => {
    // Reads and empties the list in one go. Each notice becomes its id followed by its values,
    // such as ["tickets.purchaseTicketsHeader", 2]; messages without an id are left out. The
    // values keep the order in which they were set, and the expectations below depend on it.
    const { messages } = getState().snackbar;
    dispatch({ type: "SNACKBAR_DISMISS_MESSAGES", newMessages: [] });
    return messages.flatMap(({ message, values }) =>
      "id" in message ? [[message.id, ...Object.values(values ?? {})]] : [],
    );
  };
  // Drops the notices from opening the wallet, so that a test's first call returns only its own.
  notices();
  /** Waits until the wallet has checked the tickets at every VSP, one of which is slow. */
  const managed = async () => {
    // Waits for the flag to rise before waiting for it to fall. Waiting for false alone would
    // succeed at once if the check had not started yet.
    await eventually(() => expect(selectors.isProcessingManaged(getState())).toBe(true));
    await eventually(() => expect(selectors.isProcessingManaged(getState())).toBe(false));
  };
  return { dispatch, getState, notices, managed };
};

it("buys tickets, retries a failed fee payment, reads their status from the VSP, and sends it the vote choices", async () => {
  const { control } = home;
  const { dispatch, getState, notices, managed } = await openWallet();
  const { host, pubkey } = await dispatch(vsp.getRandomVSP(1));
  // The following steps need a VSP that answers, so the test makes sure that the choice fell on
  // that one.
  expect(host).toBe(services.vsps.good);

  // Only the next call is refused. Of the two tickets bought below, one therefore ends with a
  // failed fee and the other is paid.
  await control.refuseNext({ program: "vavidurid", call: "VspFee" }, "the VSP is closed");
  const account = selectors.defaultSpendingAccount(getState())!;
  await dispatch(purchaseTicketsAttempt(PASSPHRASE, account, 2, { host, pubkey }));
  // The notice counts both tickets, as the purchase itself succeeded.
  expect(notices()).toEqual([["tickets.purchaseTicketsHeader", 2]]);
  const [errored, ...others] = await dispatch(vsp.getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_ERRORED));
  expect(others).toEqual([]);
  await dispatch(vsp.syncVSPTicketsRequest({ passphrase: PASSPHRASE, vspHost: host, vspPubkey: pubkey, account: 0 }));
  expect(notices()).toEqual([["sync.vsp.success"]]);
  await managed();
  // A function, because the lists change during the test and each use must read the current state.
  const hashes = () => selectors.getVSPTicketsHashes(getState())!;
  // An empty array in the pattern matches only an empty list, so no ticket is left in another fee
  // status after the retry.
  expect(hashes()).toMatchObject({ 0: [], 2: [], 3: [] });
  expect(hashes()[VSP_FEE_PROCESS_PAID]).toHaveLength(2);
  expect(hashes()[VSP_FEE_PROCESS_PAID]).toContain(errored);

  await control.mine();
  // The new block reaches the wallet with a delay, so the lookup is repeated until the ticket has
  // become immature.
  const ticket = await eventually(() => {
    const found = selectors.stakeTransactions(getState()).get(errored!);
    expect(found?.status).toBe("immature");
    return found!;
  });
  const decodedTx = dispatch(decodeRawTransaction(ticket.rawTx!, ticket.txHash));
  // Asks about the same ticket each time, so differences between the answers come from the
  // passphrase or from what the VSP has learnt since.
  const askVSP = (passphrase = PASSPHRASE) => dispatch(vsp.getVSPTicketStatus(passphrase, ticket, decodedTx));
  const feeHash = expect.stringMatching(/^[0-9a-f]{64}$/);
  expect(await askVSP()).toMatchObject({ feetxstatus: "broadcast", feetxhash: feeHash, treasurypolicy: {} });
  notices();
  // A wrong passphrase doesn't reject: the result is undefined, and the reason arrives as a
  // notice.
  expect(await askVSP("wrong")).toBeUndefined();
  expect(notices()).toEqual([["errors.wrongPassphrase", expect.stringContaining("invalid passphrase")]]);

  // Signing for a ticket needs unlocked accounts, so the call is wrapped in the function that
  // unlocks them.
  const signed = await dispatch(
    unlockAllAcctAndExecFn(PASSPHRASE, () => dispatch(vsp.getTicketSignature(ticket.txHash, "text"))),
  );
  // The ticket's signature must equal one made with the address in its second output. One is
  // returned in hex and the other in base64, hence the conversion.
  const { address } = decodedTx.outputs[1]!.decodedScript;
  expect(base64.encode(hexToBytes(signed))).toBe(await dispatch(signMessageAttempt(address!, "text", PASSPHRASE)));
  notices();

  // a failure at one VSP does not affect the others
  const partly = expect.arrayContaining([
    ["set.ballotdvote.single.failed", "Error: timeout exceded", services.vsps.slow],
    ["set.ballotdvote.single.failed", "Error: missing pubkey", services.vsps.keyless],
    ["set.vote.partial.success"],
  ]);
  await dispatch(setVoteChoicesAttempt("maxtreasuryspend", "yes", PASSPHRASE));
  // The slow VSP fails only after its timeout, so the notices are read when the attempt is over.
  await eventually(() => expect(selectors.setBallotdVoteChoicesAttempt(getState())).toBe(false));
  expect(notices()).toEqual(partly);
  // The policy for this key must show up in the VSP's answer after the next blocks.
  const [key] = TestNetParams.CvKeys;
  await dispatch(setTreasuryPolicy(key!, "no", PASSPHRASE));
  expect(notices()).toEqual(partly);

  // Six blocks take the fee transaction from broadcast to confirmed. The wallet's own lists follow
  // only with its next check, which is awaited below.
  await control.mine(6);
  expect(await askVSP()).toMatchObject({ feetxstatus: "confirmed", treasurypolicy: { [key!]: "no" } });
  await managed();
  expect(hashes()[VSP_FEE_PROCESS_CONFIRMED]).toHaveLength(2);

  const atVSP = [{ host: `https://${host}`, tickets: expect.arrayContaining(hashes()[VSP_FEE_PROCESS_CONFIRMED]!) }];
  expect(await dispatch(vsp.getRecentlyUpdatedUsedVSPs())).toEqual([]);
  // Storing a new version marks the VSP as recently updated, so its tickets are listed. Resending
  // the choices must clear the mark again, as the last of these three queries shows.
  dispatch(vsp.updateUsedVSPs({ host, ballotdversion: "1.0.0" }));
  const updated = await dispatch(vsp.getRecentlyUpdatedUsedVSPs());
  expect(updated).toEqual(atVSP);
  expect(dispatch(vsp.getNotAbstainVotes())).toMatchObject([{ agendaId: "maxtreasuryspend", choiceId: "yes" }]);
  notices();
  await dispatch(vsp.resendBALLOTDVoteChoices(updated, PASSPHRASE));
  expect(notices()).toEqual([["set.vote.success"]]);
  expect(await dispatch(vsp.getRecentlyUpdatedUsedVSPs())).toEqual([]);

  // Enough blocks for the ticket to mature and vote. The vote in the chain must carry the choice
  // made earlier, and a ticket that has voted no longer counts as unspent.
  await control.mine(40);
  await eventually(() => {
    const voted = selectors.stakeTransactions(getState()).get(errored!);
    expect(voted).toMatchObject({ status: "voted", voteScript: { voteChoices: { maxtreasuryspend: "yes" } } });
  });
  expect(await dispatch(vsp.getUnspentUnexpiredVspTickets())).toEqual([]);
});

it.each([
  { what: "is slow", change: { delayMs: 1000 } },
  { what: "fails", change: { refuse: { message: "no list" } } },
])("sends the vote choices to the tickets' VSP before the wallet closes when the listing $what", async ({ change }) => {
  const { control } = home;
  const { dispatch, getState } = await openWallet();
  const { host, pubkey } = await dispatch(vsp.getRandomVSP(1));
  const account = selectors.defaultSpendingAccount(getState())!;
  await dispatch(purchaseTicketsAttempt(PASSPHRASE, account, 1, { host, pubkey }));
  // Given after the purchase, so that the delay or the refusal affects the listing requested for
  // the vote choices and not the purchase.
  await control.network.ask("order", { program: "services", call: "listing", ...change });
  await dispatch(setVoteChoicesAttempt("maxtreasuryspend", "yes", PASSPHRASE));
  // The check below runs once, without retries, so the choices must have reached the VSP by the
  // time closing has finished.
  await dispatch(closeWalletRequest());
  // the first bit approves the previous block, the third is the agenda's "yes"
  expect([...control.network.chain.vspTickets.values()]).toMatchObject([{ voteBits: 0b101 }]);
});

it("registers the tickets of a restored wallet with a VSP", async () => {
  // Gives 64 hex digits. The same seed fills the chain and restores the wallet, so the wallet
  // finds tickets it has no VSP for.
  const seed = "5e".repeat(32);
  await home.control.fill({ seed, transactions: 300, days: 5 });
  const { dispatch, getState } = await openWallet(seed);
  expect(await dispatch(vsp.getUnspentUnexpiredVspTickets())).toEqual([]);
  const host = services.vsps.good!;
  const { pubkey } = await dispatch(vsp.getVSPInfo(host));
  // Without a passphrase the action returns the error instead of throwing it; with the right one
  // it returns null.
  expect(String(await dispatch(vsp.processUnmanagedTickets(undefined, host, pubkey!)))).toMatch("is locked");
  expect(await dispatch(vsp.processUnmanagedTickets(PASSPHRASE, host, pubkey!))).toBeNull();
  const paid = selectors.getVSPTicketsHashes(getState())![VSP_FEE_PROCESS_PAID]!;
  // The number of tickets depends on the generated history, so only their presence is checked.
  expect(paid.length).toBeGreaterThan(0);
  // from then on, the ticket's details contain its VSP
  const named = () => new Set(selectors.unspentTickets(getState()).map(({ ticketTx }) => ticketTx.vspHost));
  // A set with a single member shows that every unspent ticket names this VSP; one without a VSP
  // would add undefined.
  await eventually(() => expect(named()).toEqual(new Set([`https://${host}`])));
  const [group, ...others] = (await dispatch(vsp.getUnspentUnexpiredVspTickets()))!;
  expect(others).toEqual([]);
  expect(group).toEqual({ host: `https://${host}`, tickets: expect.arrayContaining(paid) });
});
