/*
 * Connects the network tab to the store: it sends the requests and sorts their outcome into a
 * node, an error, routes and a loading flag. The requests' results are not returned to the caller
 * but read from the store on a later render.
 */
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { getNetworkInfo, getNodeInfo, getRoutesInfo } from "#app/actions/LNActions.ts";
import type { LNNodeInfo } from "#app/constants/lightning.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useCommands, useSelector } from "#app/store/react.ts";

const commands = { getNetworkInfo, getNodeInfo, getRoutesInfo };

/**
 * The store keeps a found node and an error in the same place, and the "node" property tells them
 * apart. The null check is needed because typeof null is also "object" and the in operator would
 * throw on it.
 */
const isNode = (found: unknown): found is LNNodeInfo => typeof found === "object" && found !== null && "node" in found;

/** The results of requests about the network. An error of either request replaces the node. */
export const useNetwork = () => {
  const ask = useCommands(commands);
  const network = useSelector(selectors.lnNetwork);
  const found = useSelector(selectors.lnNodeInfo);
  const isAskingNode = useSelector(selectors.lnGetNodeInfoAttempt);
  const isAskingRoutes = useSelector(selectors.lnGetRoutesInfoAttempt);
  useMountEffect(() => {
    // General network information is requested once on mount, and only if the store has none yet.
    if (!network) runInBackground(ask.getNetworkInfo());
  });
  // Before any search the stored value is empty, so nodeInfo and error are both empty too and
  // nothing is shown. Otherwise at most one of them is set.
  return {
    nodeInfo: isNode(found) ? found : undefined,
    error: isNode(found) ? undefined : found,
    routesInfo: useSelector(selectors.lnRoutesInfo),
    isLoading: isAskingNode || isAskingRoutes,
    getNodeInfo: (pubKey: string) => runInBackground(ask.getNodeInfo(pubKey)),
    getRoutesInfo: (pubKey: string, atoms: number) => runInBackground(ask.getRoutesInfo(pubKey, atoms)),
  };
};
