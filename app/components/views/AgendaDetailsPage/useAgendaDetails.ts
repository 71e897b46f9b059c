/*
 * Joins the agenda named in the route with the wallet's stored vote and a local, still unsaved
 * choice. Submitting sends the local choice together with the passphrase.
 */
import { useState } from "react";
import { useParams } from "react-router";
import { setVoteChoicesAttempt } from "#app/actions/ClientActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The agenda in the route, if it still exists, and the selected choice. */
export const useAgendaDetails = () => {
  const { name = "" } = useParams();
  const dispatch = useDispatch();
  const selectedChoice = useSelector(selectors.agendaChoice)(name);
  // The stored vote is only the starting value: a later change in the store does not overwrite
  // what the user has selected.
  const [newSelectedChoice, setNewSelectedChoice] = useState(selectedChoice);
  return {
    agenda: useSelector(selectors.allAgendas).find((agenda) => agenda.name === name),
    selectedChoice,
    newSelectedChoice,
    setNewSelectedChoice,
    isLoading: useSelector(selectors.setBallotdVoteChoicesAttempt),
    updatePreferences: (passphrase: string) => dispatch(setVoteChoicesAttempt(name, newSelectedChoice, passphrase)),
  };
};
