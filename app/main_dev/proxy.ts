/** The proxies of the sessions: the configured one for outside services, and none that works for the windows. */
import type { ProxyConfig, Session } from "electron";
import { PROXYTYPE_HTTP, PROXYTYPE_PAC, PROXYTYPE_SOCKS4, PROXYTYPE_SOCKS5 } from "#app/constants/quelmont.ts";
import { log } from "./logging.ts";
import { getProxyTypeAndLocation } from "./proxySettings.ts";

export { getProxyTypeAndLocation };

const settingsOf: Readonly<Record<string, (location: string) => ProxyConfig>> = {
  [PROXYTYPE_PAC]: (location) => ({ pacScript: location }),
  [PROXYTYPE_HTTP]: (location) => ({ proxyRules: location }),
  [PROXYTYPE_SOCKS4]: (location) => ({ proxyRules: `socks4://${location}` }),
  [PROXYTYPE_SOCKS5]: (location) => ({ proxyRules: `socks5://${location}` }),
};

const NOWHERE = "http://127.0.0.1:0";

/** Sets a proxy that can't be reached, for every address. */
export const cutOff = (session: Pick<Session, "setProxy">): Promise<void> =>
  session.setProxy({ proxyRules: NOWHERE, proxyBypassRules: "<-loopback>" });

/**
 * All services use https. Chromium alone sends other requests, which ask no filter: an untrusted certificate names the
 * address of its issuer, which could be a program on this machine. So they lead nowhere, or to the user's proxy.
 */
const WITHOUT_HTTP = { proxyRules: `http=${NOWHERE}`, proxyBypassRules: "<-loopback>;https://127.0.0.1" };

/** Throws for a proxy of an unknown type; the windows then connect directly. */
export const setupProxy = async (session: Pick<Session, "setProxy">): Promise<void> => {
  const { proxyType, proxyLocation } = getProxyTypeAndLocation();
  const isUnknown = Boolean(proxyType && !Object.hasOwn(settingsOf, proxyType));
  if (isUnknown) log("error", `Unknown proxy type ${proxyType}`);

  const settings = proxyType && !isUnknown ? settingsOf[proxyType](proxyLocation ?? "") : {};
  const { pacScript = "", proxyRules = "" } = settings;
  log("info", `Setting up proxy ${pacScript || proxyRules || null}`);
  await session.setProxy({ ...WITHOUT_HTTP, pacScript, ...(proxyRules && { proxyRules }) });
  if (isUnknown) throw new Error(`Unknown proxy type: ${proxyType}`);
  log("info", "Proxy successfully setup");
};
