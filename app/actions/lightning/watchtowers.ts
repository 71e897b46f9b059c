/** Watchtowers guard the channels while the node is offline. Failures are shown as notices. */
import { ln } from "#app/bridge.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { requireClient } from "./nodeClients.ts";

/** The tower's key is in hexadecimal. */
export const addWatchtower =
  (pubkey: string, address: string): Command =>
  async (dispatch, getState) => {
    // This throws before runRequest begins, so without a watchtower client the command itself
    // rejects, and logFailure does not see the error.
    const client = requireClient(getState(), "wtClient");
    const add = () => ln.addTower(client, pubkey, address);
    await logFailure(runRequest(dispatch, "LNWALLET_ADDWATCHTOWER", add));
  };

export const removeWatchtower =
  (pubkey: string): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState(), "wtClient");
    // The call is wrapped in a function, so that runRequest decides when it starts and can report
    // the attempt first.
    const remove = () => ln.removeTower(client, pubkey);
    await logFailure(runRequest(dispatch, "LNWALLET_REMOVEWATCHTOWER", remove));
  };

export const listWatchtowers = (): Command => async (dispatch, getState) => {
  const client = requireClient(getState(), "wtClient");
  // The list goes under a named key, because the result of a request is handed over as an object
  // of fields.
  const list = async () => ({ towersList: await ln.listWatchtowers(client) });
  await logFailure(runRequest(dispatch, "LNWALLET_LISTWATCHTOWERS", list));
};
