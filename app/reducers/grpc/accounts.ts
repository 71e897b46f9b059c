/** The accounts, their balances and the blocks at which those change. */
import type { AccountBalance, Accounts } from "#app/constants/records.ts";
import { none, type Requests, type Rules, type StateOf, slice } from "#app/reducers/core/slice.ts";

/** For each block height, the accounts whose balances change there. */
export type MaturingBlockHeights = Readonly<Record<number, readonly number[]>>;

/**
 * Keeps the heights strictly above `height`. Object keys are strings, hence the conversion before
 * comparing: with entries at 100 and 105 and a height of 100, only 105 remains.
 */
const above = (heights: MaturingBlockHeights, height: number): MaturingBlockHeights =>
  Object.fromEntries(Object.entries(heights).filter(([maturing]) => Number(maturing) > height));

/**
 * Returns `next`, but reuses the unchanged records of `known`, so that only components of changed accounts render
 * again.
 */
const unchangedKept = (known: AccountBalance[], next: AccountBalance[]): AccountBalance[] => {
  const before = new Map(known.map((balance) => [balance.accountNumber, balance]));
  const kept = next.map((balance) => {
    // Records are matched by account number, not by position, so a reordered answer still reuses
    // them. An account that was not known before has no old record and takes the new one.
    const old = before.get(balance.accountNumber);
    const fields = Object.keys(balance) as (keyof AccountBalance)[];
    return old && fields.every((field) => old[field] === balance[field]) ? old : balance;
  });
  // Returning `known` itself lets the reducer see an unchanged field and keep the whole state. The
  // length check matters when the last account is missing: [a, b] followed by [a] would otherwise
  // pass the comparison and keep b.
  return kept.length === known.length && kept.every((balance, i) => balance === known[i]) ? known : kept;
};

const fields = {
  application: {},
  wallet: {
    balances: [] as AccountBalance[],
    getAccountsResponse: none<Accounts>(),
    maturingBlockHeights: {} as MaturingBlockHeights,
  },
};

export type AccountsPayloads = Requests<
  | "GETACCOUNTNUMBER"
  | "GETACCOUNTS"
  | "GETBALANCE"
  | "LOCKACCOUNT"
  | "RELOCKACCOUNTS"
  | "SETACCOUNTPASSPHRASE"
  | "UNLOCKACCOUNT"
> & {
  GETBALANCE_SUCCESS: { balances: AccountBalance[] };
  GETACCOUNTS_SUCCESS: { response: Accounts };
  MATURINGHEIGHTS_CHANGED: { maturingBlockHeights: MaturingBlockHeights };
  GETSTARTUPTRANSACTIONS_SUCCESS: { maturingBlockHeights: MaturingBlockHeights };
  NEWBLOCKCONNECTED: { currentBlockHeight: number };
};

export const accounts = slice(fields, {
  GETBALANCE_SUCCESS: ({ balances }, state) => ({ balances: unchangedKept(state.balances, balances) }),
  GETACCOUNTS_SUCCESS: ({ response }) => ({ getAccountsResponse: response }),
  MATURINGHEIGHTS_CHANGED: ({ maturingBlockHeights }) => ({ maturingBlockHeights }),
  GETSTARTUPTRANSACTIONS_SUCCESS: ({ maturingBlockHeights }) => ({ maturingBlockHeights }),
  // Balances at the new block's height have already changed, so that height is dropped together
  // with all lower ones.
  NEWBLOCKCONNECTED: ({ currentBlockHeight }, { maturingBlockHeights }) => ({
    maturingBlockHeights: above(maturingBlockHeights, currentBlockHeight),
  }),
} satisfies Rules<StateOf<typeof fields>, AccountsPayloads>);
