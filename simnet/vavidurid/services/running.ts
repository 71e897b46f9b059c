/** The two services that work for as long as their stream is open: the ticket buyer and the account mixer. */
import { status } from "@grpc/grpc-js";
import type { AccountMixerService, TicketBuyerService } from "#proto/gen/walletrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { printer } from "#simnet/program.ts";
import { balances } from "../balance.ts";
import { mixAccount } from "../mixing.ts";
import type { Session } from "../session.ts";
import { buyTickets, ticketCost } from "../tickets.ts";

const print = printer("TAVW");

/**
 * Runs `round` now and with every new block until the caller cancels, one run at a time: blocks that arrive during a
 * run cause one more.
 */
const withEachBlock = async (session: Session, signal: AbortSignal, round: () => Promise<void>): Promise<void> => {
  const { wallet } = session;
  let fail: (error: unknown) => void;
  // `work` is started without being awaited, so its errors would reach nobody. This promise
  // carries them to the race at the end, which the caller awaits.
  const failed = new Promise<never>((_resolve, reject) => {
    fail = reject;
  });
  let busy = false;
  let isDue = false;
  const work = async (): Promise<void> => {
    isDue = true;
    // The running loop sees `isDue` and goes round again. Three blocks during one round cause one
    // further round.
    if (busy) return;
    busy = true;
    try {
      while (isDue && !signal.aborted) {
        // Cleared before the round and not after it, or a block that arrives meanwhile would be
        // forgotten.
        isDue = false;
        await round();
      }
    } catch (error) {
      fail(error);
    } finally {
      busy = false;
    }
  };
  // Subscribed before the first round starts, so that a block arriving during it counts.
  const stop = wallet.on(({ type }) => {
    if (type === "attached") void work();
  });
  void work();
  // The subscription ends with either outcome. A round in progress is not interrupted: `signal` is
  // checked only between rounds.
  await Promise.race([session.staysOpen(signal), failed]).finally(stop);
};

export const ticketBuyerFunctions = (session: Session): Functions<typeof TicketBuyerService> => ({
  runTicketBuyer: async (request, { signal }) => {
    const { account, votingAccount, balanceToMaintain, limit, enableMixing, changeAccount, passphrase } = request;
    const { wallet, orderHandler } = session;
    // Checked once before the first round, so that a locked account does not first show up during
    // a purchase.
    if (passphrase.length === 0) wallet.demandUnlocked(account);
    await withEachBlock(session, signal, async () => {
      const spendable = balances(wallet, 0).get(account)?.spendable ?? 0;
      // With 1000 spendable, 200 to keep and a cost of 150, 5 tickets are affordable. A `limit` of
      // 3 reduces that to 3, and 0 means no limit. The limit holds for each round, not for the
      // whole stream. A balance below the reserve gives a negative count and no purchase.
      const affordable = Math.floor((spendable - Number(balanceToMaintain)) / ticketCost(wallet));
      const count = Math.min(affordable, limit || affordable);
      if (count <= 0) return;
      try {
        await buyTickets(wallet, orderHandler, {
          account,
          count,
          changeAccount: enableMixing ? changeAccount : account,
          mixing: enableMixing
            ? { account: request.mixedAccount, branch: request.mixedAccountBranch === 1 ? 1 : 0 }
            : undefined,
          votingAccount,
          vspHost: request.vspHost,
          passphrase,
          unsigned: false,
        });
      } catch (error) {
        // there may be enough coins in the next block
        if (!(error instanceof Failure) || error.message !== "insufficient balance") throw error;
        // Recognised by its exact text, which must stay the same where it is thrown. Other errors
        // leave the round and end the stream.
        print("INF", `Skipping purchase: ${error.message}`);
      }
    });
  },
});

export const accountMixerFunctions = (session: Session): Functions<typeof AccountMixerService> => ({
  runAccountMixer: async ({ mixedAccount, mixedAccountBranch, changeAccount, passphrase }, { send, signal }) => {
    const { wallet } = session;
    wallet.account(mixedAccount);
    if (passphrase.length === 0) wallet.demandUnlocked(changeAccount);
    if (mixedAccountBranch > 1) throw new Failure("no such branch", status.INVALID_ARGUMENT);
    print("INF", `AccountMixer: mixing account ${changeAccount} into account ${mixedAccount}`);
    // An empty message tells the caller that the requests above were accepted, before the first
    // round has finished.
    await send({});
    const branch = mixedAccountBranch === 1 ? 1 : 0;
    // No error is caught here, unlike in the ticket buyer: a failing round ends the stream.
    await withEachBlock(session, signal, () =>
      wallet.spendInTurn(() => mixAccount(wallet, { changeAccount, mixedAccount, branch, passphrase })),
    );
  },
});
