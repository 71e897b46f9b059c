/** The connections to the running Lightning daemon, and the errors of commands that need them while there are none. */
import { ln } from "#app/bridge.ts";
import type { ClientKey } from "#app/constants/records.ts";
import type { State, Step } from "#app/store/index.ts";

type ClientField = "client" | "wtClient" | "inClient" | "apClient";

export const requireClient = (
  { ln }: Pick<State, "ln">,
  field: ClientField = "client",
  message = "unconnected to ln wallet",
): ClientKey => {
  const key = ln[field];
  if (!key) throw new Error(message);
  return key;
};

export const closeClients = (): Step => (_dispatch, getState) => {
  const { client, wtClient, inClient, apClient } = getState().ln;
  ln.closeClients([client, wtClient, inClient, apClient].filter((key) => key !== undefined));
};
