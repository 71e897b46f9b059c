/**
 * The filter for all external requests: every window and the bridge send theirs through it. Only what the user has
 * allowed leaves the machine.
 */
import { sep } from "node:path";
import { fileURLToPath } from "node:url";
import type { Session } from "electron";
import { getGlobalCfg } from "#app/config/index.ts";
import type { ExternalAnswer, ExternalRequest } from "#app/constants/channels.ts";
import { ALLOWED_EXTERNAL_REQUESTS, ALLOWED_VSP_HOSTS } from "#app/constants/config.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import {
  EXTERNALREQUEST_CIVARA,
  EXTERNALREQUEST_DAZORUV,
  EXTERNALREQUEST_DEX,
  EXTERNALREQUEST_NETWORK_STATUS,
  EXTERNALREQUEST_STAKEPOOL_LISTING,
  EXTERNALREQUEST_TREZOR_BRIDGE,
  EXTERNALREQUEST_UPDATE_CHECK,
} from "#app/constants/quelmont.ts";
import { DEX_LOCALPAGE } from "./dex.ts";
import { log } from "./logging.ts";

export { DEX_LOCALPAGE };

/** A text allows all URLs that start with it. */
type Pattern = string | ((url: URL) => boolean);

const endpoints = serviceEndpoints(process.env);

const trezorBridge = `${endpoints.TREZOR_BRIDGE_URL}/`;

const patternsOfKind: Readonly<Record<string, Pattern[]>> = {
  [EXTERNALREQUEST_DEX]: [`http://${DEX_LOCALPAGE}`, `ws://${DEX_LOCALPAGE}`],
  [EXTERNALREQUEST_NETWORK_STATUS]: [endpoints.NETWORK_STATUS_URL_TESTNET, endpoints.NETWORK_STATUS_URL_MAINNET],
  [EXTERNALREQUEST_STAKEPOOL_LISTING]: [({ href }) => href === new URL(endpoints.VSP_LISTING_URL).href],
  [EXTERNALREQUEST_UPDATE_CHECK]: [endpoints.RELEASES_URL],
  [EXTERNALREQUEST_CIVARA]: [endpoints.CIVARA_URL_TESTNET, endpoints.CIVARA_URL_MAINNET],
  [EXTERNALREQUEST_DAZORUV]: [endpoints.DAZORUV_URL_TESTNET, endpoints.DAZORUV_URL_MAINNET],
  [EXTERNALREQUEST_TREZOR_BRIDGE]: [trezorBridge],
};

const isOwnFile = ({ protocol, href }: URL): boolean => {
  try {
    return protocol === "file:" && fileURLToPath(href).startsWith(import.meta.dirname + sep);
  } catch {
    // a file of another machine, or no path at all
    return false;
  }
};

const alwaysAllowed: readonly Pattern[] = [({ protocol }) => protocol === "devtools:", isOwnFile];

let allowedURLs: Pattern[] = [];
let allowedExternalRequests = new Set<string>();
/** Allowed until the process exits, and never stored. */
const allowedForThisRun = new Set<string>();

/** Whether scheme, host and port are the same, and the path starts with the allowed path. */
const beginsWith = (url: URL, beginning: string): boolean => {
  if (!URL.canParse(beginning)) return false;
  const { origin, pathname, search } = new URL(beginning);
  return url.origin === origin && `${url.pathname}${url.search}`.startsWith(`${pathname}${search}`);
};

const isAllowed = (address: string): boolean => {
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  return allowedURLs.some((pattern) => (typeof pattern === "string" ? beginsWith(url, pattern) : pattern(url)));
};

export const addAllowedURL = (pattern: Pattern): void => {
  allowedURLs.push(pattern);
};

const admit = (name: string, patterns: readonly Pattern[]) => {
  if (allowedExternalRequests.has(name)) return;
  allowedExternalRequests.add(name);
  patterns.forEach(addAllowedURL);
};

const admitKind = (kind: string) => {
  const patterns = Object.hasOwn(patternsOfKind, kind) ? patternsOfKind[kind] : undefined;
  if (!patterns) log("error", `Unknown external request type: ${kind}`);
  admit(kind, patterns ?? []);
};

/** The user may have edited the file: an invalid value must not keep the application from starting. */
const asList = (stored: unknown): string[] => (Array.isArray(stored) ? stored.map(String) : []);

const readAllowed = () => {
  const { [ALLOWED_EXTERNAL_REQUESTS]: kinds, [ALLOWED_VSP_HOSTS]: hosts } = getGlobalCfg().values;
  return { kinds: asList(kinds), hosts: asList(hosts) };
};

/** Allows a kind of external request. One that is not among the stored kinds is allowed for this run only. */
export const allowExternalRequest = (kind: string): void => {
  if (!readAllowed().kinds.includes(kind)) allowedForThisRun.add(kind);
  admitKind(kind);
};

/** Allows the requests to a VSP. The host includes its scheme. */
export const allowVSPRequests = (host: string): void =>
  admit(`stakepool_${host}`, [`${host}/api/v3/vspinfo`, `${host}/api/v3/ticketstatus`]);

/** Rebuilds the filter from the configuration, and from what was allowed for this run. */
export const reloadAllowedExternalRequests = (): void => {
  const { kinds, hosts } = readAllowed();
  allowedURLs = [...alwaysAllowed];
  allowedExternalRequests = new Set();
  for (const kind of [...kinds, ...allowedForThisRun]) admitKind(kind);
  hosts.forEach(allowVSPRequests);
};

const walletPage = "app.html";

const contentPolicy =
  "default-src 'self'; style-src 'self' 'unsafe-inline'; img-src data: 'self'; connect-src https:; ";

const withHeader = <Value>(headers: Record<string, Value>, name: string, value: Value): Record<string, Value> => {
  const others = Object.entries(headers).filter(([other]) => other.toLowerCase() !== name.toLowerCase());
  return { ...Object.fromEntries(others), [name]: value };
};

/** Installs the filter in the windows' session. */
export const installSessionHandlers = ({ webRequest }: Pick<Session, "webRequest">): void => {
  log("info", "Installing session intercept");
  reloadAllowedExternalRequests();

  webRequest.onBeforeSendHeaders(({ method, url, requestHeaders }, answer) => {
    if (!isAllowed(url)) {
      log("error", `Blocking external request: ${method} ${url}`);
      log("error", "Make sure that the request is whitelisted in main_dev/externalRequests");
      return answer({ cancel: true });
    }
    // the hardware-wallet bridge accepts only requests from its vendor's page
    const isForTrezor = allowedExternalRequests.has(EXTERNALREQUEST_TREZOR_BRIDGE) && url.startsWith(trezorBridge);
    answer({
      requestHeaders: isForTrezor
        ? withHeader(requestHeaders, "Origin", endpoints.TREZOR_BRIDGE_ORIGIN)
        : requestHeaders,
    });
  });

  webRequest.onHeadersReceived(({ url, responseHeaders = {} }, answer) => {
    const isWalletPage = url.endsWith(walletPage);
    answer({
      responseHeaders: isWalletPage
        ? withHeader(responseHeaders, "Content-Security-Policy", [contentPolicy])
        : responseHeaders,
    });
  });
};

/**
 * Sends a request for the bridge. The URL may come from the page: file URLs are refused, and no cookies are sent, with
 * which the page could trade on the exchange.
 */
export const fetchExternal = async (
  session: Pick<Session, "fetch">,
  { url, ...options }: ExternalRequest,
): Promise<ExternalAnswer> => {
  if (!/^https?:/i.test(url)) throw new Error(`Unsupported external URL ${url}`);
  const answer = await session.fetch(url, { ...options, credentials: "omit" });
  return { status: answer.status, body: await answer.text() };
};
