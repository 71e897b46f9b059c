/*
 * Shows the home page with a filled and with a new wallet, and the accounts page, as whole
 * screens. Sample accounts, history and fifteen days of computed balances are gathered in one
 * state object, which two of the three screens receive.
 */
import type { ReactNode } from "react";
import { AccountsPage } from "#app/components/views/AccountsPage/index.ts";
import { HomePage } from "#app/components/views/HomePage/index.ts";
import type { DailyBalancePoint } from "#app/reducers/statistics.ts";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";
import { sampleTicket, sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { sampleAccounts } from "#test/gallery/sampleWallet.ts";

const coins = 100_000_000;

/** Fifteen days with incoming and outgoing coins. */
const dailyBalances = Array.from({ length: 15 }, (_, day): DailyBalancePoint => {
  // Swings between 0 and 2 coins and rounds to whole units. On day 0 the sine is 0, so it gives
  // exactly one coin and spendable is 1200 + 60 = 1260 coins.
  const wave = (step: number) => Math.round(coins * (Math.sin(day * step) + 1));
  const unused = { immatureNonWallet: 0, lockedNonWallet: 0, total: 0, stakeRewards: 0, stakeFees: 0, totalStake: 0 };
  const balances = { ...unused, spendable: 1200 * coins + 60 * wave(0.5), locked: 400 * coins, immature: wave(0.9) };
  // Outgoing coins are negative: on day 0 sent is -20 coins and received is 25.
  const moved = { sent: -20 * wave(1.3), received: 25 * wave(0.7), voted: 12 * wave(1.1), revoked: 0, ticket: 0 };
  // Months count from zero, so 10 is November, and days past 30 roll over: day 14 asks for
  // November 34 and gets December 4.
  return { time: new Date(2026, 10, 20 + day), series: { ...balances, ...moved } };
});

const hidden = { ...sampleAccounts[0]!, accountNumber: 4, accountName: "old", total: 0, spendable: 0, hidden: true };
/**
 * Takes the zero balances from hidden but must switch its flag back. The account number is
 * 2147483647, the largest signed 32-bit integer.
 */
const imported = { ...hidden, accountNumber: 2 ** 31 - 1, accountName: "imported", hidden: false };

const full = {
  statistics: { dailyBalances },
  daemon: { walletName: "harbour" },
  grpc: {
    balances: [...sampleAccounts, hidden, imported],
    recentRegularTransactions: [sampleTransaction(1, { isPending: true }), sampleTransaction(2), sampleTransaction(3)],
    recentStakeTransactions: [sampleTicket(1, "immature"), sampleTicket(2, "live"), sampleTicket(3, "voted")],
    getTSpendPoliciesResponse: [{ hash: "", policy: "abstain" }],
  },
};

/**
 * The fixed height gives a full page room, and the relative position makes this box the reference
 * for absolutely positioned content.
 */
const Screen = ({ children }: { children: ReactNode }) => (
  <div style={{ position: "relative", width: "100%", height: 800 }}>{children}</div>
);

export const title = "Overview and accounts";

export default () => (
  <>
    <Sample title="Overview" wide bare>
      <Screen>
        <Placed state={full}>
          <HomePage />
        </Placed>
      </Screen>
    </Sample>
    <Sample title="Overview of a new wallet" wide bare>
      <Screen>
        <Placed>
          <HomePage />
        </Placed>
      </Screen>
    </Sample>
    <Sample title="Accounts" wide bare>
      <Screen>
        <Placed path="/accounts" state={full}>
          <AccountsPage />
        </Placed>
      </Screen>
    </Sample>
  </>
);
