/**
 * The VSP calls. Requests go only to hosts that the user trusts: listed ones are trusted, for others the user is asked.
 */
import { getGlobalCfg } from "#app/config/index.ts";
import { ALLOWED_VSP_HOSTS, LISTED_VSP_HOSTS, MAX_VSP_ORIGIN_LENGTH } from "#app/constants/config.ts";
import { getAllVspsInfo, getVSPInfo, getVSPTicketStatus } from "#app/middleware/vspapi.ts";
import type { CallLog } from "./callLog.ts";
import type { Confirmations } from "./confirmation.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { DaemonControlCalls } from "./surface/daemons.ts";
import type { VSPCalls } from "./surface/vsp.ts";

/** As many as one list may name. Older ones are forgotten: a malicious server can name others each time. */
const MAX_LISTED = 1000;

const trustedOrigins = () => getGlobalCfg().get(ALLOWED_VSP_HOSTS, []);

/** Trusts the hosts of the public list; returns false when all of them were trusted already. */
const trustListed = (origins: string[]): boolean => {
  const trusted = trustedOrigins();
  const added = origins.filter((origin) => !trusted.includes(origin));
  if (added.length === 0) return false;
  getGlobalCfg().update((values) => {
    const before = new Set(values[LISTED_VSP_HOSTS]);
    const listed = [...trusted.filter((origin) => before.has(origin)), ...added].slice(-MAX_LISTED);
    values[ALLOWED_VSP_HOSTS] = [...trusted.filter((origin) => !before.has(origin)), ...listed];
    values[LISTED_VSP_HOSTS] = listed;
  });
  return true;
};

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
    if (trustListed(listed.map(({ host }) => `https://${host}`))) await reloadAllowedExternalRequests();
    return listed;
  }, "getAllVspsInfo"),
  allowVSPHost: withLog(async (given) => {
    // parsing removes white space and encodes non-ASCII letters: the user must see the host that is really used
    const { origin } = new URL(given);
    if (origin.length > MAX_VSP_ORIGIN_LENGTH) throw new Error("The host's name is too long");
    if (!trustedOrigins().includes(origin)) {
      await confirmations.allowVSPHost(origin);
      getGlobalCfg().set(ALLOWED_VSP_HOSTS, [...trustedOrigins(), origin]);
    }
    request("allow-vsp-host", origin);
  }, "Allow VSP Host"),
});
