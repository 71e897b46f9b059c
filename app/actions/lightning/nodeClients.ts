/** The connections to the running Lightning daemon, and the errors of commands that need them while there are none. */
import type { ClientKey } from "#app/constants/records.ts";
import type { State } from "#app/store/index.ts";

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
