/*
 * Shows two steps of the wallet setup with fixed data, without any setup behind them. One empty
 * function takes the place of the handlers, so submitting or cancelling has no effect here.
 */
import { SetAccountsPassphrase } from "#app/components/views/GetStartedPage/SetupWallet/SetAccountsPassphrase/SetAccountsPassphrase.tsx";
import { SetMixedAcctPage } from "#app/components/views/GetStartedPage/SetupWallet/SetMixedAcctPage/SetMixedAcctPage.tsx";
import { Placed } from "#test/gallery/Placed.tsx";
import { Sample } from "#test/gallery/Sample.tsx";

const nothing = () => undefined;

/**
 * The sums cover an account with none, one with many and one with few, so that the page can be
 * seen with different amounts side by side.
 */
const accounts = [
  { acctIdx: 0, coinjoinSum: 0 },
  { acctIdx: 1, coinjoinSum: 412 },
  { acctIdx: 2, coinjoinSum: 3 },
];

export const title = "Wallet setup";

export default () => (
  <Placed>
    <Sample title="The accounts of the mixer" wide bare stacked>
      <SetMixedAcctPage coinjoinSumByAcct={accounts} onSubmit={nothing} cancel={nothing} />
    </Sample>
    <Sample title="Passphrases of the accounts" wide bare stacked>
      <SetAccountsPassphrase onSubmitAccountsPassphrase={nothing} error="Wrong private passphrase entered." />
    </Sample>
  </Placed>
);
