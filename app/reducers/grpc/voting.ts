/** What the wallet's tickets vote on: consensus changes and the treasury's spending. */
import type { Agendas, TreasuryPolicy, TSpendPolicy, VoteChoice } from "#app/constants/records.ts";
import type { ExplorerAgenda } from "#app/helpers/serviceAnswers.ts";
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
 * Stores what can be voted on and what the wallet has chosen, as the last successful requests
 * returned it. The explorer's agendas and the treasury's balance lie under `application` and are
 * emptied when the daemon closes, while the wallet's own choices and policies lie under `wallet`.
 * Three flags show that a change of choices or policies is being saved; the loaded lists are
 * replaced by the GET actions.
 */
const fields = {
  application: {
    allAgendas: [] as ExplorerAgenda[],
    treasuryBalance: none<number>(),
  },
  wallet: {
    getAgendasResponse: none<Agendas>(),
    getVoteChoicesResponse: none<VoteChoice[]>(),
    setVoteChoicesRequestAttempt: false,
    getTreasuryPoliciesResponse: none<TreasuryPolicy[]>(),
    setTreasuryPolicyRequestAttempt: false,
    getTSpendPoliciesResponse: none<TSpendPolicy[]>(),
    setTSpendPolicyRequestAttempt: false,
  },
};

export type VotingPayloads = Requests<
  | "SETVOTECHOICES"
  | "SETTREASURY_POLICY"
  | "SETTSPEND_POLICY"
  | "GETAGENDAS"
  | "GETALLAGENDAS"
  | "GETVOTECHOICES"
  | "GETTREASURY_BALANCE"
  | "GETTREASURY_POLICIES"
  | "GETTSPEND_POLICIES"
> & {
  GETAGENDAS_SUCCESS: { agendas: Agendas };
  GETALLAGENDAS_SUCCESS: { allAgendas: ExplorerAgenda[] };
  GETVOTECHOICES_SUCCESS: { voteChoicesConfig: VoteChoice[] };
  GETTREASURY_POLICIES_SUCCESS: { treasuryPoliciesResponse: TreasuryPolicy[] };
  GETTSPEND_POLICIES_SUCCESS: { tspendPoliciesResponse: TSpendPolicy[] };
  GETTREASURY_BALANCE_SUCCESS: { treasuryBalance: number };
  /**
   * Makes the balance undefined, which a reader can tell from a real balance of 0.
   */
  RESET_TREASURY_BALANCE: Bare;
  /**
   * Ends the same attempt as `SETVOTECHOICES`: its rule lowers `setVoteChoicesRequestAttempt`, so
   * the flag does not stay set when the failure is reported under this name.
   */
  SETBALLOTDVOTECHOICE_FAILED: Failure;
  CLOSEDAEMON_SUCCESS: Bare;
};

export const voting = slice(fields, {
  // Not the same data as `allAgendas`: this answer is of type `Agendas` and belongs to the
  // wallet's fields, the other is the explorer's list.
  GETAGENDAS_SUCCESS: ({ agendas }) => ({ getAgendasResponse: agendas }),
  GETALLAGENDAS_SUCCESS: ({ allAgendas }) => ({ allAgendas }),
  // The payload's name differs from the field's, so it is mapped here, as it is for the two kinds
  // of policies below.
  GETVOTECHOICES_SUCCESS: ({ voteChoicesConfig }) => ({ getVoteChoicesResponse: voteChoicesConfig }),
  ...request("SETVOTECHOICES", "setVoteChoicesRequestAttempt"),
  SETBALLOTDVOTECHOICE_FAILED: { setVoteChoicesRequestAttempt: false },
  GETTREASURY_POLICIES_SUCCESS: ({ treasuryPoliciesResponse }) => ({
    getTreasuryPoliciesResponse: treasuryPoliciesResponse,
  }),
  ...request("SETTREASURY_POLICY", "setTreasuryPolicyRequestAttempt"),
  GETTSPEND_POLICIES_SUCCESS: ({ tspendPoliciesResponse }) => ({ getTSpendPoliciesResponse: tspendPoliciesResponse }),
  ...request("SETTSPEND_POLICY", "setTSpendPolicyRequestAttempt"),
  GETTREASURY_BALANCE_SUCCESS: ({ treasuryBalance }) => ({ treasuryBalance }),
  RESET_TREASURY_BALANCE: { treasuryBalance: undefined },
  // the next node may use another network
  CLOSEDAEMON_SUCCESS: { allAgendas: [], treasuryBalance: undefined },
} satisfies Rules<StateOf<typeof fields>, VotingPayloads>);
