/** Votes on proposals, agendas and treasury spending, in the running application on the local network. */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import {
  EXTERNALREQUEST_CIVARA,
  EXTERNALREQUEST_DAZORUV,
  EXTERNALREQUEST_STAKEPOOL_LISTING,
} from "#app/constants/quelmont.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import type { VotesInventory } from "#app/helpers/serviceAnswers.ts";
import { WalletService } from "#proto/gen/walletrpc_pb.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { startServices } from "#simnet/services/services.ts";
import { eventually } from "#test/eventually.ts";
import { checkAccessibility } from "#test/harness/accessibility.ts";
import { dataDirectoryOf, startApplication } from "#test/harness/application.ts";
import { homeWith, homeWithWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";
import { openTestNetwork } from "#test/simnet/testNetwork.ts";

const TICKETS = 3;

/**
 * Creates a home with two wallets of the same seed, whose tickets are live at a VSP, just before a new vote on a
 * proposal starts.
 */
const homeWithTickets = async () => {
  const allowed = [EXTERNALREQUEST_STAKEPOOL_LISTING, EXTERNALREQUEST_DAZORUV];
  // The home holds two wallets, so none may be opened automatically. Each test chooses one by its
  // name.
  const home = await homeWith({ auto_wallet_launching: false, allowed_external_requests: allowed });
  const directory = join(home, ".quelmont-simnet");
  // The services run only during the preparation, because the purchase needs a VSP to turn to.
  // They are stopped before the home is handed over.
  const services = await startServices(directory);
  const wallets = join(dataDirectoryOf(home), "wallets/testnet");
  const { control, create, close } = await openTestNetwork({ directory, wallets, passphrase: PASSPHRASE });
  const { call } = (await create("mine", 7)).client;
  await control.mine();
  // Buying tickets needs the wallet's private keys, so the account has to be unlocked first.
  await call(WalletService, "unlockAccount", { passphrase: Buffer.from(PASSPHRASE) });
  const vsp = { vspHost: `https://${services.vsps.good}`, vspPubkey: "key" };
  await call(WalletService, "purchaseTickets", { ...vsp, numTickets: TICKETS });
  // The same number 7 gives this wallet the seed of "mine". It is created after the purchase, when
  // the tickets already exist.
  await create("copy", 7);
  // Voting is switched off before the many blocks that follow, as the tests count on all the
  // tickets still being there. The number of blocks always leads to a height one above a multiple
  // of 16: at height 20 the remainder is 4, so 29 blocks are mined, which gives 49. At least 18
  // blocks pass, which gives the tickets time to become live.
  await control.change({ voting: false });
  // a vote begins every 16 blocks
  await control.mine(33 - (control.network.chain.tip.height % 16));
  // The preparation has to let go of the directory and the wallets before the application opens
  // them.
  await close();
  services.stop();
  const settings = { discoveraccounts: true, needs_ballotd_process_tickets: false };
  for (const name of ["mine", "copy"]) {
    // The wallets were made without the application, so the settings that it reads for each of
    // them are written here.
    await writeFile(join(wallets, name, "config.json"), JSON.stringify(settings));
  }
  return home;
};

/**
 * A test can call this several times with the same home, but has to stop the previous application
 * first.
 */
const start = async (home: string, wallet = "mine") => {
  const quelmont = await startApplication({ home });
  const page = await openWallet(quelmont, wallet);
  const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  onTestFinished(() => control.leave());
  return { quelmont, page, control };
};

/**
 * The tab can be given as a pattern, for labels in which more text follows the name.
 */
const goTo = async (page: Frame, tab: string | RegExp) => {
  await page.getByRole("link", { name: "Governance", exact: true }).click();
  await page.getByRole("tab", { name: tab }).click();
};

/** Opens the newest proposal under vote, for which the wallet's tickets are eligible. */
const openProposal = async (page: Frame) => {
  await goTo(page, /^Voting/);
  await page.getByRole("tabpanel").getByRole("button").filter({ hasText: "blocks left" }).first().click();
  // The tickets have to be loaded before a vote can be cast for them, so the callers can go on
  // only after this text.
  await page.getByText(`Tickets eligible for voting: ${TICKETS}`).waitFor();
};

/** The number of votes on the proposal's card. */
const tally = async (page: Frame): Promise<number> =>
  Number.parseInt(
    await page
      .getByText(/^\d+\/\d+ votes$/)
      .last()
      .innerText(),
    10,
  );

/**
 * The button is looked for inside the dialog, so a button with the same label on the screen behind
 * it is not pressed.
 */
const giveIn = async (page: Frame) => {
  await page.getByLabel("Private Passphrase").fill(PASSPHRASE);
  await page.getByRole("dialog").getByRole("button", { name: "Continue" }).click();
};

/**
 * Returns as soon as the passphrase is given, without waiting for a result, because one caller
 * expects success and another an error.
 */
const vote = async (page: Frame, choice: string) => {
  await page.getByRole("radio", { name: choice }).click();
  await page.getByRole("button", { name: "Cast Vote" }).click();
  await giveIn(page);
};

it("votes on a proposal once, and shows the choice from then on", async () => {
  const home = await homeWithTickets();
  const first = await start(home);
  await first.page.getByRole("link", { name: "Governance", exact: true }).click();
  // The home's settings don't allow requests to Civara yet. The permission is saved, so the later
  // launches in this test go straight to the proposals.
  await first.page.getByRole("button", { name: "Enable Civara Integration" }).click();
  await openProposal(first.page);
  // The number before the slash is read: "12/30 votes" gives 12. With three tickets, the count has
  // to be 15 after the vote.
  const before = await tally(first.page);
  // The reply to the first attempt gets lost, so the application has to find out or try again. The
  // exact count below shows that the votes were neither dropped nor counted twice.
  await first.control.loseNextAnswer({ program: "services", instance: "proposals", call: "castballot" });
  await vote(first.page, "Yes");
  await first.page.getByText("Your vote has been cast!").waitFor();
  await first.page.getByText("Voted", { exact: true }).waitFor();
  expect(await tally(first.page)).toBe(before + TICKETS);
  await first.quelmont.stop();

  const second = await start(home);
  await openProposal(second.page);
  await second.page.getByText("Voted", { exact: true }).waitFor();
  expect(await second.page.getByRole("radio", { name: "Yes" }).isChecked()).toBe(true);
  expect(await second.page.getByRole("radio", { name: "Yes" }).isDisabled()).toBe(true);
  await second.quelmont.stop();

  // another wallet with the same tickets, which has not loaded the first one's vote
  const { page, control } = await start(home, "copy");
  // The empty result has to be arranged before the proposal is opened. If the wallet saw the
  // earlier vote, the choices would be disabled and "No" could not be selected.
  await control.changeNext({ program: "services", instance: "proposals", call: "results" }, { votes: [] });
  await openProposal(page);
  await vote(page, "No");
  await page.getByText("ticket has already voted").waitFor();
  // A refused vote must not stay on the screen as the wallet's choice, and the count must be the
  // same as after the first wallet's vote.
  expect(await page.getByRole("radio", { name: "No" }).isChecked()).toBe(false);
  expect(await tally(page)).toBe(before + TICKETS);
});

it("sends the wallet's choices for agendas and the treasury to the VSP", async () => {
  const { page, control } = await start(await homeWithTickets());
  // Reads the first ticket known to the VSP, anew at each call. While there is none the result is
  // undefined, which fails the match, and `eventually` tries again.
  const wishes = () => control.network.chain.vspTickets.values().next().value;

  await goTo(page, /^Consensus Changes/);
  await page.getByRole("button", { name: /^maxtreasuryspend/ }).click();
  await page.getByRole("radio", { name: "yes" }).click();
  // Must come before the button is pressed, because it applies to the next call. The choice has to
  // be saved although the first reply is lost.
  await control.loseNextAnswer({ program: "vavidurid", call: "SetVoteChoices" });
  await page.getByRole("button", { name: "Update Preference" }).click();
  await giveIn(page);
  await page.getByText("Preference: yes").last().waitFor();
  // one of the VSPs is slow, another has no key
  await page.getByText(/^You have partially updated your wallet vote choices/).waitFor();
  // The messages on the page don't tell when this VSP has stored the choice, so its record is
  // asked repeatedly.
  await eventually(() => expect(wishes()).toMatchObject({ voteBits: 5 }));

  await goTo(page, "Treasury Spending");
  // The index is the position of the card on the screen. The treasury's card is 0, so the first
  // "no" and the first button are used; the other card is 1, so the second "yes" and the second
  // button are used.
  for (const [card, { kind, choice, call }] of [
    { kind: "treasury", choice: "no", call: "SetTreasuryPolicy" },
    { kind: "tspend", choice: "yes", call: "SetTSpendPolicy" },
  ].entries()) {
    await control.loseNextAnswer({ program: "vavidurid", call });
    await page.getByRole("radio", { name: choice }).nth(card).click();
    await page.getByRole("button", { name: "Update Preference" }).nth(card).click();
    await giveIn(page);
    await page.getByText(`Your ${kind} policy has been successfully updated!`).waitFor();
  }
  const [key] = TestNetParams.CvKeys;
  await eventually(() => expect(wishes()).toMatchObject({ treasuryPolicies: { [key!]: "no" } }));
  // These policies are stored under keys that the test doesn't know, so only the values are
  // compared. There has to be exactly one.
  expect(Object.values(wishes()!.tspendPolicies!)).toEqual(["yes"]);
});

it("opens open votes from the overview, and continues by keyboard", async () => {
  const allowed_external_requests = [EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DAZORUV];
  const { page, control } = await start(await homeWithWallet({ settings: { allowed_external_requests } }));
  // `page` is a frame here, and the keyboard belongs to the page that contains it.
  const { keyboard } = page.page();
  const overview = page.getByRole("link", { name: "Overview" });

  await page.getByText("1 new consensus agenda").click();
  await page.getByRole("button", { name: /^blake3pow/ }).press("Enter");
  await page.getByRole("button", { name: "Back" }).waitFor();
  await checkAccessibility(page);
  await page.getByRole("button", { name: "Back" }).press("Enter");
  const card = page.getByRole("button", { name: /^blake3pow/ });
  // Going back has to return the focus to the card that was opened. It is polled because the list
  // is first rendered again.
  await expect.poll(() => card.evaluate((element) => element === document.activeElement)).toBe(true);
  await checkAccessibility(page);

  await overview.click();
  await page.getByText("1 active tspend").click();
  await page.getByRole("heading", { name: "Treasury Spending" }).waitFor();
  await checkAccessibility(page);

  await overview.click();
  await page.getByText(/^\d new active proposals$/).click();
  const proposal = page.getByRole("button", { name: /Faster checks/ });
  await proposal.focus();
  await checkAccessibility(page);
  // Only the next request is refused, so "Reload" gets the real answer. It is arranged before
  // Enter, which sends the request.
  await control.refuseNext({ program: "services", instance: "proposals", call: "details" }, "busy", 503);
  await keyboard.press("Enter");
  await page.getByText(/error status 503/).waitFor();
  await page.getByRole("button", { name: "Reload" }).press("Enter");
  await page.getByText("Light wallets ask for more than they need.").waitFor();
  await page.locator("blockquote", { hasText: "Measured, not guessed." }).waitFor();
  await checkAccessibility(page);

  await page.getByRole("button", { name: "Back" }).press("Enter");
  // until there is more than one page of finished proposals
  await control.mine(80);
  await page.getByRole("button", { name: "Refresh" }).press("Enter");
  await page.getByRole("tab", { name: "Finished Voting" }).press("Enter");
  // The expected number comes from the application's own client in the page. The call is given as
  // text because these names exist only there.
  const { vetted } = (await page.evaluate(
    "civara.getVotesInventory({ cvURL: wallet.getServiceEndpoints().CIVARA_URL_TESTNET }).then(({ data }) => data)",
  )) as VotesInventory;
  const finished = page.getByRole("tabpanel").getByRole("button", { name: /Approved|Rejected/ });
  await expect
    .poll(async () => {
      // Scrolling to the last card makes the list load more, so each attempt gets further down.
      // With 5 approved and 3 rejected proposals, the polling ends at 8 cards.
      await finished.last().scrollIntoViewIfNeeded();
      return finished.count();
    })
    .toBe([...vetted.approved!, ...vetted.rejected!].length);
});
