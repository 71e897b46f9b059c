/**
 * The VSP calls. Requests go only to hosts that the user trusts: listed ones are trusted, for others the user is asked.
 */
import { getGlobalCfg } from "#app/config/index.ts";
import { ALLOWED_VSP_HOSTS } from "#app/constants/config.ts";
import { getAllVspsInfo, getVSPInfo, getVSPTicketStatus } from "#app/middleware/vspapi.ts";
import type { CallLog } from "./callLog.ts";
import type { Confirmations } from "./confirmation.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { DaemonControlCalls } from "./surface/daemons.ts";
import type { VSPCalls } from "./surface/vsp.ts";

/** Adds trusted origins; returns false when all of them were known already. */
const trust = (origins: string[]): boolean => {
  const configuration = getGlobalCfg();
  const trusted = configuration.get(ALLOWED_VSP_HOSTS) ?? [];
  const added = origins.filter((origin) => !trusted.includes(origin));
  if (added.length) configuration.set(ALLOWED_VSP_HOSTS, [...trusted, ...added]);
  return added.length > 0;
};

const isTrusted = (origin: string) => getGlobalCfg().get(ALLOWED_VSP_HOSTS)?.includes(origin) ?? false;

export const vspCalls = (
  { request }: MainProcess,
  { withLog, withLogNoData }: CallLog,
  confirmations: Pick<Confirmations, "allowVSPHost">,
  { reloadAllowedExternalRequests }: Pick<DaemonControlCalls, "reloadAllowedExternalRequests">,
): VSPCalls => ({
  getVSPInfo: withLogNoData(getVSPInfo, "getVSPInfo"),
  getVSPTicketStatus: withLogNoData(getVSPTicketStatus, "getVSPTicketStatus"),
  getAllVSPs: withLogNoData(async () => {
    const listed = await getAllVspsInfo().catch((error) => {
      console.error("Error contacting remote stakepools api.", error);
      throw error;
    });
    if (trust(listed.map(({ host }) => `https://${host}`))) await reloadAllowedExternalRequests();
    return listed;
  }, "getAllVspsInfo"),
  allowVSPHost: withLog(async (given) => {
    // parsing removes white space and encodes non-ASCII letters: the user must see the host that is really used
    const { origin } = new URL(given);
    if (!isTrusted(origin)) {
      await confirmations.allowVSPHost(origin);
      trust([origin]);
    }
    request("allow-vsp-host", origin);
  }, "Allow VSP Host"),
});
