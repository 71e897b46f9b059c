/*
 * Keeps the form for a new channel and sends it. Each change of a field stores its value and, for
 * the node and the local amount, also decides anew whether the channel can be opened. Opening runs
 * in the background, with a flag that the button uses.
 */
import { useEffect, useState } from "react";
import type { MessageDescriptor } from "react-intl";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { useLNPage } from "../hooks/useLNPage.ts";
import { checkNode } from "./checkNode.ts";

type Amount = { atomValue: number };

/**
 * Serves both as the initial state and as the reset after success, so a new field has to be added
 * here.
 */
const EMPTY = {
  node: "",
  nodeError: undefined as MessageDescriptor | undefined,
  isNodeChecked: false,
  localAmtAtoms: null as number | null,
  pushAmtAtoms: null as number | null,
  canOpen: false,
};

/** The state of the form that opens a channel. */
export const useNewChannel = () => {
  const { openChannel, isMainNet, recentNodes, describeGraph } = useLNPage();
  const { pubKey } = useSelector(selectors.location).query;
  const [form, setForm] = useState(EMPTY);
  const [opening, setOpening] = useState(false);
  const { node, nodeError, isNodeChecked, localAmtAtoms, pushAmtAtoms, canOpen } = form;
  // Merges into the latest state instead of the one of this render, so that changes made shortly
  // after each other do not undo one another.
  const change = (changes: Partial<typeof EMPTY>) => setForm((before) => ({ ...before, ...changes }));

  // the overview's search opens this form
  useEffect(() => {
    // Fills in the node without checking it, so neither an error nor a success shows yet.
    if (pubKey) setForm((before) => ({ ...before, node: pubKey }));
  }, [pubKey]);

  const open = async () => {
    // An amount of 0 or null ends here, as does an empty node.
    if (!node || !localAmtAtoms) return;
    setOpening(true);
    try {
      // A push amount of 0 is sent as null. If this throws, the form keeps its input for another
      // try, finally ends the loading state, and the error goes on to runInBackground.
      await openChannel(node, localAmtAtoms, pushAmtAtoms || null);
      setForm(EMPTY);
    } finally {
      setOpening(false);
    }
  };

  return {
    node,
    nodeError,
    nodeShowSuccess: isNodeChecked && !nodeError,
    localAmtAtoms,
    pushAmtAtoms,
    canOpen,
    opening,
    isMainNet,
    recentNodes,
    /** There is no node to search. */
    hideSearchBt: "nodeList" in describeGraph && describeGraph.nodeList.length <= 1,
    // Stores the trimmed text, so a pasted key with spaces around it passes the check.
    onNodeChanged: (text: string) => {
      const typed = text.trim();
      const error = checkNode(typed);
      const isEnough = Boolean(localAmtAtoms && localAmtAtoms > 0);
      change({ node: typed, nodeError: error, isNodeChecked: true, canOpen: isEnough && !error });
    },
    // a node that fails this check may still be valid for the daemon
    onLocalAmtChanged: ({ atomValue }: Amount) =>
      change({ localAmtAtoms: atomValue, canOpen: atomValue > 0 && node !== "" }),
    onPushAmtChanged: ({ atomValue }: Amount) => change({ pushAmtAtoms: atomValue }),
    /** An error is shown as a notice. */
    onOpenChannel: () => runInBackground(open()),
  };
};
