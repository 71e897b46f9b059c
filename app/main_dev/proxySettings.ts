/*
 * Reads the proxy from the global configuration at each call, for the sessions and for the
 * daemons' command lines.
 */
import { getGlobalCfg } from "#app/config/index.ts";
import { PROXY_LOCATION, PROXY_TYPE } from "#app/constants/config.ts";
import { PROXYTYPE_SOCKS5 } from "#app/constants/quelmont.ts";
import { log } from "./logging.ts";

/** The proxy in the current configuration. */
export const getProxyTypeAndLocation = () => {
  const { [PROXY_TYPE]: proxyType, [PROXY_LOCATION]: proxyLocation } = getGlobalCfg().values;
  return { proxyType, proxyLocation };
};

/** The daemons support SOCKS5 proxies only. */
export const getProxyArgs = (): string[] => {
  const { proxyType, proxyLocation } = getProxyTypeAndLocation();
  log("info", `ProxyType: ${proxyType}, ProxyLocation: ${proxyLocation}`);
  // SOCKS5 at `host:1080` gives `--proxy=host:1080`. Another type or an empty location gives no
  // argument, so the daemon is started without a proxy.
  return proxyType === PROXYTYPE_SOCKS5 && proxyLocation ? [`--proxy=${proxyLocation}`] : [];
};
