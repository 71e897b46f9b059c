/** Requests about the Lightning network. A failure is dispatched; only the command for the graph also rejects. */
import { ln } from "#app/bridge.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { requireClient } from "./nodeClients.ts";

export const getNetworkInfo = (): Command => async (dispatch, getState) => {
  const client = requireClient(getState());
  // The key in the returned object names the field under which the answer travels on, so each
  // request here wraps its result under a different one.
  const ask = async () => ({ network: await ln.getNetworkInfo(client) });
  await logFailure(runRequest(dispatch, "LNWALLET_GETNETWORKINFO", ask));
};

export const getNodeInfo =
  (pubkey: string): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    const ask = async () => ({ nodeInfo: await ln.getNodeInfo(client, pubkey) });
    await logFailure(runRequest(dispatch, "LNWALLET_GETNODEINFO", ask));
  };

/** The amount is in atoms. */
export const getRoutesInfo =
  (pubkey: string, amount: number): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    const ask = async () => ({ routes: await ln.getRoutes(client, pubkey, amount) });
    await logFailure(runRequest(dispatch, "LNWALLET_GETROUTESINFO", ask));
  };

/**
 * Does nothing while no client is connected. The action is dispatched only after the answer has
 * arrived, so a failed request leaves the previous graph in place and rejects. The start of the
 * node runs this in the background, so such a failure doesn't stop the rest from loading.
 */
export const getDescribeGraph = (): Command => async (dispatch, getState) => {
  const { client } = getState().ln;
  if (client) dispatch({ type: "LNWALLET_DESCRIBEGRAPH_UPDATED", describeGraph: await ln.describeGraph(client) });
};
