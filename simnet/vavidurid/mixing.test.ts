/*
 * Runs the account mixer over gRPC against a simulated network, first with a locked account, then
 * with an unlocked one. Mining drives the mixing until account 0 holds too little, and the
 * balances and history then show what it cost and which transactions it made.
 */
import { status } from "@grpc/grpc-js";
import { afterEach, beforeEach, expect, it } from "vitest";
import { MIN_MIX_DENOMINATION_ATOMS, MIN_RELAY_FEE_ATOMS } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { isMixTx } from "#app/helpers/transactions.ts";
import { AccountMixerService, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { eventually } from "#test/eventually.ts";
import type { TestNetwork } from "#test/simnet/testNetwork.ts";
import { coins, history, openTestNetwork, passphrase, unlock } from "#test/simnet/testNetwork.ts";

let network: TestNetwork;
beforeEach(async () => {
  network = await openTestNetwork();
});
afterEach(() => network.close());

/**
 * Below this sum not even the smallest denomination can be mixed, so it marks the end of the work.
 */
const THRESHOLD = BigInt(MIN_MIX_DENOMINATION_ATOMS + MIN_RELAY_FEE_ATOMS);

it("mixes an unlocked account's coins until the rest is too small", async () => {
  const wallet = await network.create("wallet", 8);
  const { client } = wallet;
  await network.control.mine();
  await client.call(WalletService, "nextAccount", { accountName: "mixed", passphrase });
  const spendable = async (accountNumber: number): Promise<bigint> =>
    (await client.call(WalletService, "balance", { accountNumber })).spendable;

  // The request leaves the source account unset, which means 0; hence the account in the expected
  // error.
  const locked = client.stream(AccountMixerService, "runAccountMixer", { mixedAccount: 1 });
  locked.resume();
  await expect(new Promise((_resolve, reject) => locked.on("error", reject))).rejects.toThrow("account 0 is locked");

  await unlock(wallet);
  const mixer = client.stream(AccountMixerService, "runAccountMixer", { mixedAccount: 1 });
  // The listener must exist before the cancellation, because a stream error without one is thrown.
  const ended = new Promise<Error>((resolve) => mixer.on("error", resolve));
  await new Promise((resolve) => mixer.once("data", resolve));
  // Each attempt mines another block, since change left by one mix is mixed again in a later one.
  await eventually(async () => {
    await network.control.mine();
    expect(await spendable(0)).toBeLessThan(THRESHOLD);
  });
  mixer.cancel();
  expect(await ended).toMatchObject({ code: status.CANCELLED });

  // Both accounts belong to the wallet, so whatever is missing from their sum went to fees. The
  // other participants pay their own share.
  const fees = coins(500) - (await spendable(0)) - (await spendable(1));
  expect(fees).toBeGreaterThan(0n);
  expect(fees).toBeLessThan(coins(0.01));
  // The oldest transaction funds the wallet and spends none of its coins.
  const [received, ...mixes] = await history(wallet);
  expect(received.debits).toEqual([]);
  for (const { transaction } of mixes) {
    expect(isMixTx(decodeRawTransaction(transaction))).toMatchObject({ isMix: true });
  }
});
