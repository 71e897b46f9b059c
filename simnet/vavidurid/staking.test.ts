/*
 * Drives a wallet daemon through its RPC client on a simulated network and checks what becomes of
 * its tickets, VSP fees and votes. Each test gets a new network, held in one shared variable, so
 * no wallet or policy carries over to the next. Tests that buy tickets first mine a block and
 * unlock the wallet, then purchase, and mine again where a later state is needed. Results are read
 * back through the same services, or by decoding the raw transactions they return.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { DefaultRelayFeePerKb, TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { decodeVoteScript } from "#app/helpers/tickets.ts";
import { isMixedSplitTx } from "#app/helpers/transactions.ts";
import {
  TicketBuyerService,
  GetTicketsResponse_TicketDetails_TicketStatus as TicketStatus,
  VotingService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";

import { isSignedBy, signatureHashes } from "#simnet/chain/keys.ts";
import { eventually } from "#test/eventually.ts";

import type { TestNetwork } from "#test/simnet/testNetwork.ts";
import { coins, openTestNetwork, passphrase, unlock } from "#test/simnet/testNetwork.ts";

let network: TestNetwork;
beforeEach(async () => {
  network = await openTestNetwork();
});
afterEach(() => network.close());

it("registers the wallet's choices with a VSP, which votes accordingly once its fee is paid", async () => {
  const wallet = await network.create("wallet", 7);
  const { call } = wallet.client;
  const vsp = { vspHost: "https://vsp.test", vspPubkey: "key" };
  // Counts the tickets whose fee has a given status. In the steps below, 1 stands for paid, 2 for
  // failed and 3 for confirmed.
  const byFee = async (feeStatus: 0 | 1 | 2 | 3): Promise<number> =>
    (await call(WalletService, "getVSPTicketsByFeeStatus", { feeStatus })).ticketsHashes.length;
  await network.control.mine();
  await unlock(wallet);

  // Only the first fee is refused. The purchase catches that error, marks the ticket as errored
  // and goes on, so both tickets are bought and the counts are one paid and one failed.
  await network.control.refuseNext({ program: "vavidurid", call: "VspFee" }, "the VSP is closed");
  const { ticketHashes } = await call(WalletService, "purchaseTickets", { ...vsp, numTickets: 2 });
  expect([await byFee(1), await byFee(2)]).toEqual([1, 1]);
  await call(WalletService, "syncVSPFailedTickets", { ...vsp, account: 0 });
  expect([await byFee(1), await byFee(2)]).toEqual([2, 0]);
  const { vsps } = await call(WalletService, "getTrackedVSPTickets");
  expect(vsps).toMatchObject([{ host: vsp.vspHost, tickets: [{ state: 1 }, { state: 1 }] }]);

  await call(VotingService, "setVoteChoices", { choices: [{ agendaId: "maxtreasuryspend", choiceId: "yes" }] });
  // The VSP's entries took the wallet's preferences at the time of purchase, so the choice made
  // since then has to be sent for the tickets already registered.
  await call(WalletService, "setBallotdVoteChoices", { ...vsp, feeAccount: 0 });
  await network.control.missVote(rawHashToHex(ticketHashes[1]));
  // Must be enough blocks for the fees to reach six confirmations, and for one ticket to vote and
  // the other to be revoked.
  await network.control.mine(40);
  expect(await byFee(3)).toBe(2);
  // Promise.all keeps the order of the hashes, so the second result is the ticket that was made to
  // miss its vote.
  const [voted, revoked] = await Promise.all(
    ticketHashes.map((ticketHash) => call(WalletService, "getTicket", { ticketHash })),
  );
  expect(voted.ticket!.ticketStatus).toBe(TicketStatus.VOTED);
  expect(revoked.ticket!.ticketStatus).toBe(TicketStatus.REVOKED);
  const vote = decodeRawTransaction(voted.ticket!.spender!.transaction);
  expect(decodeVoteScript("testnet", vote.outputs[1].script)?.voteChoices).toEqual({ maxtreasuryspend: "yes" });
  expect(vote.inputs[1].prevTxId).toBe(rawHashToHex(ticketHashes[0]));
  // A vote spends its ticket as input 1, so the signature is checked against the ticket's first
  // output. Bytes 4 to 23 of that script are the 20-byte key hash: one byte marks the ticket, and
  // three more precede the hash in a pay-to-key script.
  const { script } = decodeRawTransaction(voted.ticket!.ticket!.transaction).outputs[0];
  const signed = signatureHashes(vote)(1, script);
  expect(isSignedBy(script.subarray(4, 24), vote.inputs[1].sigScript!, signed)).toBe(true);
});

it("buys tickets for as long as the stream is open", async () => {
  const wallet = await network.create("wallet", 8);
  const { client } = wallet;
  await network.control.mine();
  await unlock(wallet);
  const buyer = client.stream(TicketBuyerService, "runTicketBuyer", { balanceToMaintain: coins(100), limit: 1 });
  // Cancelling the stream raises an error event, which Node would throw if there were no listener.
  buyer.on("error", () => {});
  const stake = () => client.call(WalletService, "stakeInfo");
  await eventually(async () => expect(await stake()).toMatchObject({ ownMempoolTix: 1 }));
  await network.control.mine();
  // With a limit of 1, the first ticket is mined and becomes immature while the buyer puts a
  // second one in the mempool. The buyer works in the background, hence the repeated checks.
  await eventually(async () => expect(await stake()).toMatchObject({ ownMempoolTix: 1, immature: 1 }));
  buyer.cancel();
});

it("splits coins in a mix before it buys tickets, as many as possible", async () => {
  const wallet = await network.create("wallet", 17);
  const { call } = wallet.client;
  await network.control.mine();
  await call(WalletService, "nextAccount", { accountName: "mixed", passphrase });
  await unlock(wallet);
  const mixing = { enableMixing: true, mixedAccount: 1, mixedSplitAccount: 1, changeAccount: 0 };
  // Without mixing the requested count is fixed, so a shortage fails the purchase. The same count
  // succeeds below, because a mixed purchase is cut down to what the balance can pay for.
  await expect(call(WalletService, "purchaseTickets", { numTickets: 100 })).rejects.toThrow(/.insufficient balance/);
  await call(WalletService, "setAccountPassphrase", {
    accountNumber: 1,
    newAccountPassphrase: passphrase,
    walletPassphrase: passphrase,
  });
  // The split coins go to the mixed account, which then signs the tickets, so it must be unlocked
  // as well as the account that pays.
  await call(WalletService, "unlockAccount", { accountNumber: 1, passphrase });

  const { ticketPrice } = await call(WalletService, "ticketPrice");
  const bought = await call(WalletService, "purchaseTickets", { numTickets: 100, ...mixing });
  // The wallet holds 500 coins here; at a price of 150 that gives 3 tickets. The wallet also
  // counts the ticket fee, which this formula leaves out, so the two agree only while the fees do
  // not cost a whole ticket. At exactly 100, the formula would give 5 but the wallet at most 4.
  expect(bought.ticketHashes.length).toBe(Math.floor(500 / (Number(ticketPrice) / UNIT_DIVISOR)));
  const split = decodeRawTransaction(bought.splitTx);
  expect(isMixedSplitTx(split, DefaultRelayFeePerKb, Number(ticketPrice))).toMatchObject({ isMix: true });
  await network.control.mine();
  expect(await call(WalletService, "stakeInfo")).toMatchObject({ immature: bought.ticketHashes.length, unspent: 0 });
});

it("stores the wallet's treasury votes, and accepts them only with the private passphrase", async () => {
  const wallet = await network.create("wallet", 19);
  const { call } = wallet.client;
  const key = Buffer.from(TestNetParams.CvKeys[0], "hex");
  const [spend] = (await call(VotingService, "tSpendPolicies")).policies;
  expect(spend.policy).toBe("abstain");
  const setBoth = async (policy: string): Promise<void> => {
    await call(VotingService, "setTreasuryPolicy", { key, policy });
    await call(VotingService, "setTSpendPolicy", { hash: spend.hash, policy });
  };
  // The wallet has not been unlocked yet, and the lock is checked before the policy.
  await expect(call(VotingService, "setTreasuryPolicy", { key, policy: "yes" })).rejects.toThrow("account 0 is locked");
  await expect(call(VotingService, "setTSpendPolicy", { hash: spend.hash, policy: "yes" })).rejects.toThrow(
    "is locked",
  );
  await unlock(wallet);
  await expect(setBoth("perhaps")).rejects.toThrow('unknown policy "perhaps"');
  // Two rounds show that a later policy replaces the earlier one instead of adding an entry.
  await setBoth("no");
  await setBoth("yes");

  // After a restart the policies can only come from what was saved, and the new daemon has no
  // wallet until one is opened.
  await wallet.stop();
  const again = (await network.start("wallet")).client;
  await again.call(WalletLoaderService, "openWallet");
  const { policies } = await again.call(VotingService, "treasuryPolicies");
  // The keys come back in the order of the network's parameters, including those without a stored
  // policy.
  expect(policies.map((one) => [Buffer.from(one.key).toString("hex"), one.policy])).toEqual(
    TestNetParams.CvKeys.map((one, i) => [one, i === 0 ? "yes" : "abstain"]),
  );
  expect((await again.call(VotingService, "tSpendPolicies")).policies).toEqual([{ ...spend, policy: "yes" }]);
});

it("returns the address to which a ticket's coins return, for the wallet's own tickets only", async () => {
  const wallet = await network.create("wallet", 20);
  const { call } = wallet.client;
  await network.control.mine();
  await unlock(wallet);
  const { ticketHashes } = await call(WalletService, "purchaseTickets", { numTickets: 2 });
  // The middle hash is no ticket of this wallet, and the other two are in reverse order of
  // purchase. The answer must leave out the stranger and otherwise follow the request.
  const tickets = [ticketHashes[1], new Uint8Array(32), ticketHashes[0]];
  const { ticketaddresses } = await call(WalletService, "committedTickets", { tickets });
  expect(ticketaddresses.map(({ ticket }) => ticket)).toEqual([ticketHashes[1], ticketHashes[0]]);
  for (const { address } of ticketaddresses) {
    expect(await call(WalletService, "validateAddress", { address })).toMatchObject({ isMine: true });
  }
});
