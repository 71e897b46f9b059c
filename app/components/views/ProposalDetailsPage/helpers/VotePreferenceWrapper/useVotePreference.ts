/*
 * Holds the picked vote choice and casts it through a fetch machine once a passphrase is
 * submitted.
 */
import { useState } from "react";
import { updateVoteChoice } from "#app/actions/GovernanceActions.ts";
import { useFetch } from "#app/hooks/index.ts";
import type { Proposal } from "#app/reducers/governance.ts";
import { useDispatch } from "#app/store/react.ts";

/** The selected choice, and the vote once it is cast. */
export const useVotePreference = (proposal: Proposal) => {
  const dispatch = useDispatch();
  const [newVoteChoice, setVoteOption] = useState<string>();
  const [state, send] = useFetch<{ privatePassphrase: string }>({
    load: async ({ privatePassphrase = "" }) => {
      // Without a choice the load resolves and nothing is dispatched.
      if (!newVoteChoice) return;
      try {
        await dispatch(updateVoteChoice(proposal, newVoteChoice, privatePassphrase));
      } catch (error) {
        // A new choice must be picked before a retry dispatches anything. The rethrow keeps the
        // failed vote from counting as a resolved load.
        setVoteOption(undefined);
        throw error;
      }
    },
  });
  return {
    newVoteChoice,
    setVoteOption,
    isVoting: state.matches("loading"),
    voteSubmitHandler: (privatePassphrase: string) =>
      send({ type: state.matches("failure") ? "RETRY" : "FETCH", privatePassphrase }),
  };
};
