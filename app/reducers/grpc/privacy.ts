/** The account mixer. */
import type { StreamedResponse } from "#app/constants/records.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "#app/reducers/core/slice.ts";

/**
 * Tracks a run of the account mixer and whether it may run at all. An attempt clears the old
 * error, a success stores the stream and sets `accountMixerRunning`, and a stop clears both again.
 * Apart from that, two actions about the balance switch `isMixerDisabled` on and off.
 */
const fields = {
  application: {},
  wallet: {
    mixedAccountSpendableBalance: none<number>(),
    changeAccountSpendableBalance: none<number>(),
    accountMixerRunning: false,
    mixerStreamer: none<StreamedResponse<unknown>>(),
    /** an error, or its text */
    mixerStreamerError: none<unknown>(),
    isMixerDisabled: false,
    createMixerAccountAttempt: false,
  },
};

export type PrivacyPayloads = Requests<"CREATEMIXERACCOUNTS" | "STOPMIXER"> & {
  MIXERACCOUNTS_SPENDABLE_BALANCE: {
    balances: { mixedAccountSpendableBalance?: number; changeAccountSpendableBalance?: number };
  };
  RUNACCOUNTMIXER_ATTEMPT: Bare;
  RUNACCOUNTMIXER_SUCCESS: { mixerStreamer: StreamedResponse<unknown> };
  RUNACCOUNTMIXER_FAILED: Failure;
  RUNACCOUNTMIXER_NOBALANCE: Failure;
  RUNACCOUNTMIXER_SUFFICIENTBALANCE: Bare;
  STOPMIXER_SUCCESS: Bare;
};

export const privacy = slice(fields, {
  // Both balances are written each time, so one that is missing in `balances` becomes undefined
  // and does not keep its earlier number.
  MIXERACCOUNTS_SPENDABLE_BALANCE: ({ balances }) => ({
    mixedAccountSpendableBalance: balances.mixedAccountSpendableBalance,
    changeAccountSpendableBalance: balances.changeAccountSpendableBalance,
  }),
  RUNACCOUNTMIXER_ATTEMPT: { mixerStreamerError: undefined },
  RUNACCOUNTMIXER_SUCCESS: ({ mixerStreamer }) => ({
    accountMixerRunning: true,
    mixerStreamer,
    mixerStreamerError: undefined,
  }),
  // The error is stored as it arrives, so a reader of `mixerStreamerError` has to handle an object
  // as well as a text.
  RUNACCOUNTMIXER_FAILED: ({ error }) => ({ accountMixerRunning: false, mixerStreamerError: error }),
  // Sets the lasting flag too: a new attempt clears the error but leaves `isMixerDisabled` true
  // until the balance is reported as sufficient.
  RUNACCOUNTMIXER_NOBALANCE: ({ error }) => ({ mixerStreamerError: error, isMixerDisabled: true }),
  RUNACCOUNTMIXER_SUFFICIENTBALANCE: { mixerStreamerError: undefined, isMixerDisabled: false },
  STOPMIXER_SUCCESS: { accountMixerRunning: false, mixerStreamer: undefined },
  ...request("CREATEMIXERACCOUNTS", "createMixerAccountAttempt"),
} satisfies Rules<StateOf<typeof fields>, PrivacyPayloads>);
