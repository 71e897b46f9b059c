/**
 * The filter for all external requests of the windows and the bridge: only what the user has allowed leaves the machine.
 */
import type { Session } from "electron";
import { getGlobalCfg } from "#app/config/index.ts";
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
import { DEX_LOCALPAGE, GetDexPID } from "./dex.ts";
import { log } from "./logging.ts";
import { SCHEME } from "./pages.ts";

export { DEX_LOCALPAGE };

/** A text allows all URLs that start with it. */
type Pattern = string | ((url: URL) => boolean);

const endpoints = serviceEndpoints(process.env);

/** Another program may take the exchange's port before or after it, and could ask for the passphrase. */
const whileExchangeRuns =
  (beginning: string): Pattern =>
  (url) =>
    Boolean(GetDexPID()) && beginsWith(url, beginning);

const patternsOfKind: Readonly<Record<string, Pattern[]>> = {
  [EXTERNALREQUEST_DEX]: [`http://${DEX_LOCALPAGE}`, `ws://${DEX_LOCALPAGE}`].map(whileExchangeRuns),
  [EXTERNALREQUEST_NETWORK_STATUS]: [endpoints.NETWORK_STATUS_URL_TESTNET, endpoints.NETWORK_STATUS_URL_MAINNET],
  [EXTERNALREQUEST_STAKEPOOL_LISTING]: [({ href }) => href === new URL(endpoints.VSP_LISTING_URL).href],
  [EXTERNALREQUEST_UPDATE_CHECK]: [endpoints.RELEASES_URL],
  [EXTERNALREQUEST_CIVARA]: [endpoints.CIVARA_URL_TESTNET, endpoints.CIVARA_URL_MAINNET],
  [EXTERNALREQUEST_DAZORUV]: [endpoints.DAZORUV_URL_TESTNET, endpoints.DAZORUV_URL_MAINNET],
  // no session may reach the bridge: `askTrezord` sends these requests
  [EXTERNALREQUEST_TREZOR_BRIDGE]: [],
};

const alwaysAllowed: readonly Pattern[] = [({ protocol }) => protocol === "devtools:" || protocol === `${SCHEME}:`];

let allowedURLs: Pattern[] = [];
let allowedExternalRequests = new Set<string>();
/** Allowed until the process exits, and never stored. */
const allowedForThisRun = new Set<string>();

/** Whether scheme, host and port are the same, and the path starts with the allowed path. */
export const beginsWith = (url: URL, beginning: string): boolean => {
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

export const isExternalRequestAllowed = (kind: string): boolean => allowedExternalRequests.has(kind);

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

/** Installs the filter in a session. @param addedHeaders for each allowed request */
export const filterRequests = (
  { webRequest }: Pick<Session, "webRequest">,
  addedHeaders?: () => Record<string, string>,
): void =>
  webRequest.onBeforeSendHeaders(({ method, url, requestHeaders }, answer) => {
    // a service worker could answer its page in place of the server, without the policies that the session adds
    if (requestHeaders["Service-Worker"]) return answer({ cancel: true });
    if (isAllowed(url)) {
      return answer(addedHeaders ? { requestHeaders: { ...requestHeaders, ...addedHeaders() } } : {});
    }
    log("error", `Blocking external request: ${method} ${url}`);
    log("error", "Make sure that the request is whitelisted in main_dev/externalRequests");
    answer({ cancel: true });
  });

/** Prepares the session of the application's own pages. */
export const installSessionHandlers = (session: Pick<Session, "webRequest">): void => {
  log("info", "Installing session intercept");
  reloadAllowedExternalRequests();
  filterRequests(session);
};
