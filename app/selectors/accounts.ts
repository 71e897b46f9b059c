/** The open wallet: its connections, its accounts with their balances, and the accounts of its mixer. */
import { weakMapMemoize } from "reselect";
import type { AvailableWallet } from "#app/constants/channels.ts";
import { IMPORTED_ACCOUNT, IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { AccountBalance, Balance } from "#app/constants/records.ts";
import type { State } from "#app/store/index.ts";
import { createSelector } from "./createSelector.ts";
import { field, flag } from "./field.ts";
import { createSelectorEager } from "./fp.ts";
import { currencyDisplay, network, unitDivisor } from "./settings.ts";

/** One account as an option of the account pickers. */
export type AccountOption = Omit<AccountBalance, "accountNumber" | "accountName"> & {
  /** the account's number */
  value: number;
  /** name, spendable amount and unit */
  label: string;
  name: string;
  /**
   * The spendable amount in the chosen unit followed by the unit, such as "1.5 TAV"; `label` ends
   * with the same text.
   */
  spendableAndUnit: string;
};

/** One wallet as an entry in the list of wallets. */
export type AvailableWalletOption = Pick<
  AvailableWallet,
  "network" | "finished" | "isWatchingOnly" | "displayWalletGradient"
> & { label: string; value: AvailableWallet; lastAccess?: Date };

// the wallet daemon's connections
export const walletService = field("grpc", "walletService");
export const agendaService = field("grpc", "agendaService");
export const votingService = field("grpc", "votingService");
export const accountMixerService = field("grpc", "accountMixerService");
export const decodeMessageService = field("grpc", "decodeMessageService");
export const messageVerificationService = field("grpc", "messageVerificationService");
export const ticketBuyerService = field("grpc", "ticketBuyerService");

export const getWalletName = field("daemon", "walletName");
export const getSelectedWallet = field("walletLoader", "selectedWallet");
export const previousWallet = field("daemon", "previousWallet");
export const isWatchingOnly = flag("walletLoader", "isWatchingOnly");
/**
 * The same function under a second name, so the two cannot differ.
 */
export const isChangePassPhraseDisabled = isWatchingOnly;
export const getNetworkResponse = field("grpc", "getNetworkResponse");
export const getNetworkError = field("grpc", "getNetworkError");

/** After a change of the network, the list still contains the other network's wallets until it is read again. */
export const sortedAvailableWallets = createSelector(
  [field("daemon", "availableWallets"), network],
  (wallets = [], current) =>
    wallets
      .filter((wallet) => wallet.network === current)
      .map(walletOption)
      .sort((a, b) => Number(b.lastAccess ?? 0) - Number(a.lastAccess ?? 0)),
);

/**
 * Keeps the whole record as `value`, so that whoever picks an entry gets the original object back.
 * A last access that is missing or 0 becomes undefined, which the sort above counts as 0 and thus
 * places last. Being a constant, it is not yet set when `sortedAvailableWallets` is defined, which
 * works because it is read when that selector's rule runs.
 */
const walletOption = (value: AvailableWallet): AvailableWalletOption => ({
  label: `${value.wallet} (${value.network})`,
  value,
  network: value.network,
  finished: value.finished,
  isWatchingOnly: value.isWatchingOnly,
  displayWalletGradient: value.displayWalletGradient,
  lastAccess: value.lastAccess ? new Date(value.lastAccess) : undefined,
});

// accounts
export const balances = field("grpc", "balances");
export const getAccountsResponse = field("grpc", "getAccountsResponse");
export const accounts = createSelector([getAccountsResponse], (response) => response?.accountsList ?? []);
/**
 * `toSorted` returns a copy; sorting in place would reorder the list held in the store.
 */
export const sortedAccounts = createSelector([balances], (all) =>
  all.toSorted((a, b) => a.accountNumber - b.accountNumber),
);
export const hiddenAccounts = field("daemon", "hiddenAccounts");

/**
 * Goes by the name, not the number, so a record must carry exactly this name to be kept out of the
 * pickers and the spendable total.
 */
const isImported = ({ accountName }: AccountBalance) => accountName === IMPORTED_ACCOUNT;

/**
 * Builds a selector that adds up one amount over the accounts accepted by `counts`, or over all of
 * them if no condition is given. An empty list gives 0. The sum is a plain number, so
 * recalculating it at each call does not make its readers see a change.
 */
const total = (amount: keyof Balance, counts: (account: AccountBalance) => boolean = () => true) =>
  createSelectorEager([balances], (all) =>
    all.reduce((sum, account) => (counts(account) ? sum + account[amount] : sum), 0),
  );

/**
 * Includes the hidden accounts and the imported one, unlike the spendable total below.
 */
export const totalBalance = total("total");
export const spendableTotalBalance = total("spendable", (account) => !isImported(account));
export const unconfirmedTotalBalance = total("unconfirmed", (account) => !isImported(account));
export const lockedByTicketsTotalBalance = total("lockedByTickets");
export const immatureRewardTotalBalance = total("immatureReward");
export const immatureStakeGenerationTotalBalance = total("immatureStakeGeneration");
/**
 * Everything that is not spendable, obtained by subtraction and not by adding up the separate
 * locked amounts. Because the spendable total skips the imported account, all of that account's
 * coins end up here: with totals 6 and 7 and 5 spendable in the first account, the result is 13 -
 * 5 = 8.
 */
export const lockedTotalBalance = createSelectorEager(
  [totalBalance, spendableTotalBalance],
  (all, spendable) => all - spendable,
);

/** Reuses an account's option until its record or the unit changes, so that only its own components render again. */
const accountOption = createSelector([unitDivisor, currencyDisplay], (divisor, unit) =>
  weakMapMemoize(({ accountNumber, accountName, ...account }: AccountBalance): AccountOption => {
    // Uses the plain conversion of a number to text, without rounding or padding: 150000000 atoms
    // give "1.5", and 10 atoms give "1e-7".
    const spendableAndUnit = `${account.spendable / divisor} ${unit}`;
    return {
      ...account,
      value: accountNumber,
      label: `${accountName}: ${spendableAndUnit}`,
      name: accountName,
      spendableAndUnit,
    };
  }),
);

/**
 * Filters first, then looks up each record's cached option, so the list's elements stay the same
 * objects while the records do. The option function must be called with the account alone: `map`
 * also passes the index and the array, `weakMapMemoize` caches by all its arguments, and a new
 * array would therefore produce new options for unchanged accounts.
 */
const accountOptions = (isOffered: (account: AccountBalance) => boolean) =>
  createSelector([balances, accountOption], (all, option) => all.filter(isOffered).map((account) => option(account)));

export const visibleAccounts = accountOptions((account) => !isImported(account) && !account.hidden);
/**
 * Account 0 is offered even when it is empty or hidden. Another account needs coins to spend, but
 * may be hidden: hidden account 1 with 3 spendable is listed here and not in `visibleAccounts`.
 */
export const spendingAccounts = accountOptions(
  (account) => account.accountNumber === 0 || (!isImported(account) && account.spendable > 0),
);
/** Accounts with a passphrase of their own, locked or not. */
export const unlockableAccounts = createSelector([balances], (all) =>
  all.filter(({ accountNumber, encrypted }) => accountNumber < IMPORTED_ACCOUNT_NUMBER && encrypted),
);

// requests about accounts and their addresses
export const getNextAddressRequestAttempt = field("control", "getNextAddressRequestAttempt");
export const nextAddress = ({ control }: State) => control.getNextAddressResponse?.address;
/**
 * Undefined also when the address belongs to a hidden or the imported account, since the search
 * covers the visible options. It needs no cache of its own because it returns an option that is
 * already cached.
 */
export const nextAddressAccount = createSelectorEager(
  [visibleAccounts, field("control", "getNextAddressResponse")],
  (visible, response) => response && visible.find(({ value }) => value === response.accountNumber),
);
export const nextChangeAddress = ({ control }: State) => control.getNextChangeAddressResponse?.address;
export const accountExtendedKey = ({ control }: State) => control.getAccountExtendedKeyResponse?.accExtendedPubKey;
export const getNextAccountRequestAttempt = field("control", "getNextAccountRequestAttempt");
export const getNextAccountError = field("control", "getNextAccountError");
export const renameAccountRequestAttempt = field("control", "renameAccountRequestAttempt");
export const renameAccountError = field("control", "renameAccountError");
export const changePassphraseRequestAttempt = field("control", "changePassphraseRequestAttempt");
export const changePassphraseSuccess = field("control", "changePassphraseSuccess");
export const changePassphraseError = field("control", "changePassphraseError");
export const isSettingAccountsPassphrase = field("control", "settingAccountsPassphrase");
export const discoverUsageAttempt = field("control", "discoverUsageAttempt");

// the mixer's accounts; account 0 counts as none
export const getPrivacyEnabled = field("walletLoader", "privacyEnabled");
export const getAllowSendFromUnmixed = field("walletLoader", "allowSendFromUnmixed");
export const getMixedAccount = field("walletLoader", "mixedAccount");
export const getChangeAccount = field("walletLoader", "changeAccount");
export const getMixedAccountBranch = field("walletLoader", "mixedAccountBranch");
/** Until the mixer's own request is answered, the amounts are those of the list of accounts. */
const listedBalance = (state: State, account?: number | null) =>
  balances(state).find(({ accountNumber }) => accountNumber === account)?.spendable;
/**
 * `??` and not `||`, so that an answered balance of 0 is kept and does not fall back to the list.
 * With no answer and no matching account the result is undefined.
 */
export const getMixedAccountSpendableBalance = (state: State) =>
  state.grpc.mixedAccountSpendableBalance ?? listedBalance(state, getMixedAccount(state));
export const getChangeAccountSpendableBalance = (state: State) =>
  state.grpc.changeAccountSpendableBalance ?? listedBalance(state, getChangeAccount(state));
export const getAccountMixerRunning = field("grpc", "accountMixerRunning");
export const getAccountMixerError = field("grpc", "mixerStreamerError");
export const getIsMixerDisabled = field("grpc", "isMixerDisabled");
export const createMixerAccountAttempt = field("grpc", "createMixerAccountAttempt");

/**
 * Builds a selector for the name of the account whose number `account` reads. A number of 0, null
 * or undefined gives no name, even though an account 0 may be in the list; a number that is not
 * listed gives undefined too.
 */
const nameOf = (account: (state: State) => number | null | undefined) =>
  createSelectorEager([balances, account], (all, number) =>
    number ? all.find(({ accountNumber }) => accountNumber === number)?.accountName : undefined,
  );

export const getMixedAccountName = nameOf(getMixedAccount);
export const getChangeAccountName = nameOf(getChangeAccount);

/**
 * One shared array, so that selectors which do not cache still return the same object at each
 * call. A literal `[]` in its place would look like a change to whoever compares by identity. It
 * must not be modified.
 */
const NO_ACCOUNTS: number[] = [];

/** The accounts that the pickers leave out while only mixed coins may be spent. */
export const getNotMixedAccounts = createSelector([balances, getMixedAccount], (all, mixed) =>
  mixed ? all.map(({ accountNumber }) => accountNumber).filter((number) => number !== mixed) : NO_ACCOUNTS,
);
/**
 * With accounts 0, 1 and 2 and mixed account 2, this gives [0, 1] while unmixed sending is not
 * allowed, and an empty list once it is. Both branches return an existing array, so caching is not
 * needed.
 */
export const getNotMixedAcctIfAllowed = createSelectorEager(
  [getAllowSendFromUnmixed, getNotMixedAccounts],
  (allowed, notMixed) => (allowed ? NO_ACCOUNTS : notMixed),
);

/**
 * `||` turns null and undefined into 0, so that without a mixed account the option of account 0 is
 * found.
 */
const optionOf = (number: number | null | undefined, options: AccountOption[]) =>
  options.find(({ value }) => value === (number || 0));

/**
 * Searches the visible accounts, not those for spending: a mixed account without coins is still
 * the default, while a hidden one gives undefined.
 */
export const defaultSpendingAccount = createSelectorEager([getMixedAccount, visibleAccounts], optionOf);
export const defaultSpendingAccountDisregardMixedAccount = createSelectorEager([visibleAccounts], (visible) =>
  optionOf(0, visible),
);
