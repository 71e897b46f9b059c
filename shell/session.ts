/**
 * The session that all windows share. Every external request passes through here, whether a page, the preload script or
 * the main process sends it: first the application's filter, then the proxy.
 */
import { type Agent, request as httpRequest, type IncomingMessage } from "node:http";
import { request as httpsRequest } from "node:https";
import type { Readable } from "node:stream";
import { buffer } from "node:stream/consumers";
import { createBrotliDecompress, createGunzip, createInflate } from "node:zlib";
import type { HeadersReceivedResponse, Net, ProxyConfig, Session, USBDevice, WebRequest } from "electron";
import { findProxy } from "./proxyRules.ts";
import type { Headers as PlainHeaders, Policy } from "./server.ts";

type Listener<K extends "onBeforeSendHeaders" | "onHeadersReceived"> = Exclude<Parameters<WebRequest[K]>[0], null> &
  ((...args: never[]) => unknown);
type DeviceRule = NonNullable<Parameters<Session["setDevicePermissionHandler"]>[0]>;

export type Outgoing = { url: string; method: string; headers: PlainHeaders; body?: Uint8Array; kind?: string };
export type Incoming = { status: number; statusText: string; headers: [string, string][]; body: Uint8Array };

/**
 * These variables are shared by all requests of the process. The application sets them through
 * `defaultSession`, and null or an empty object means that it has set no rule.
 */
let beforeSendHeaders: Listener<"onBeforeSendHeaders"> | null = null;
let headersReceived: Listener<"onHeadersReceived"> | null = null;
let deviceRule: DeviceRule | null = null;
let proxy: ProxyConfig = {};
/**
 * Created at the first request that needs a proxy, and dropped when the proxy settings change.
 */
let agent: Promise<Agent> | undefined;
let lastRequest = 0;

const detailsOf = ({ url, method, kind }: Pick<Outgoing, "url" | "method" | "kind">) => ({
  id: ++lastRequest,
  url,
  method,
  resourceType: (kind ?? "other") as "other",
  referrer: "",
  timestamp: Date.now(),
});

const joined = (value: string | string[]): string => (Array.isArray(value) ? value.join(", ") : value);

/** Calls the application's filter; returns the headers to send, or undefined when the request is refused. */
export const admit = async (outgoing: Outgoing): Promise<PlainHeaders | undefined> => {
  const listener = beforeSendHeaders;
  if (!listener) return outgoing.headers;
  // The listener gets a copy of the headers, so changes it makes in place don't reach `outgoing`:
  // only the headers it passes to its callback count.
  const details = { ...detailsOf(outgoing), requestHeaders: { ...outgoing.headers } };
  // The request waits here until the listener calls its callback, which may happen much later.
  const answer = await new Promise<{ cancel?: boolean; requestHeaders?: Record<string, string | string[]> }>(
    (resolve) => listener(details, resolve),
  );
  if (answer.cancel) return undefined;
  // Without headers in the answer, the original ones are sent. A list of values becomes one text:
  // `["a", "b"]` is sent as `a, b`.
  return Object.fromEntries(Object.entries(answer.requestHeaders ?? outgoing.headers).map(([k, v]) => [k, joined(v)]));
};

/** Lets the application change the headers of a response. */
const dressAll = async (
  outgoing: Outgoing,
  status: number,
  statusText: string,
  headers: [string, string][],
): Promise<[string, string][] | undefined> => {
  const listener = headersReceived;
  if (!listener) return headers;
  const responseHeaders: Record<string, string[]> = {};
  // A repeated name collects its values in order: two `set-cookie` pairs with a and b become `{
  // "set-cookie": ["a", "b"] }`. The end of this method splits them into pairs again, so that
  // cookies are never joined.
  for (const [name, value] of headers) responseHeaders[name] = [...(responseHeaders[name] ?? []), value];
  const details = {
    ...detailsOf(outgoing),
    statusCode: status,
    statusLine: `HTTP/1.1 ${status} ${statusText}`,
    responseHeaders,
  };
  const answer = await new Promise<HeadersReceivedResponse>((resolve) => listener(details, resolve));
  if (answer.cancel) return undefined;
  // The application may answer with a single text or a list for each name; wrapping and flattening
  // treats both alike.
  return Object.entries(answer.responseHeaders ?? responseHeaders).flatMap(([name, value]) =>
    [value].flat().map((one): [string, string] => [name, one]),
  );
};

/**
 * The expression covers the whole name: `page1.localhost` is local, `localhost.example` is not.
 * The brackets are optional because `URL.hostname` keeps them around an IPv6 address.
 */
export const isLocal = (host: string): boolean => /^(localhost|.*\.localhost|127\.\d+\.\d+\.\d+|\[?::1\]?)$/.test(host);

/** The proxy for a URL in the format of the HTTP agent; an empty text means a direct connection. */
const proxyFor = (url: string): string => {
  const { pacScript, proxyRules } = proxy;
  // Local addresses come first, so that neither a script nor a rule can send them through a proxy.
  // After that, a script takes precedence over the rules.
  if (isLocal(new URL(url).hostname)) return "";
  if (pacScript) return `pac+${pacScript}`;
  return proxyRules ? findProxy(proxyRules, new URL(url).protocol.slice(0, -1)) : "";
};

const proxyAgent = (): Promise<Agent> => {
  // The promise itself is stored, so that requests starting together share one agent. The agent
  // calls `proxyFor` for the URLs it handles, so one agent serves both scripts and rules.
  agent ??= import("proxy-agent").then(({ ProxyAgent }) => new ProxyAgent({ getProxyForUrl: proxyFor }));
  return agent;
};

const decoders: Record<string, () => NodeJS.ReadWriteStream> = {
  gzip: createGunzip,
  deflate: createInflate,
  br: createBrotliDecompress,
};

/**
 * Sends the request once and collects the whole body in memory. Node's `request` doesn't follow
 * redirects, so a 302 is returned like any other response.
 */
const transfer = async ({ url, method, headers, body }: Outgoing, signal?: AbortSignal | null): Promise<Incoming> => {
  const send = url.startsWith("https:") ? httpsRequest : httpRequest;
  // A direct connection doesn't load the proxy library at all.
  const through = proxyFor(url) ? await proxyAgent() : undefined;
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    const outgoing = send(url, { method, headers, ...(through && { agent: through }), ...(signal && { signal }) });
    outgoing.on("response", resolve).on("error", reject);
    outgoing.end(body);
  });
  const decoder = decoders[response.headers["content-encoding"] ?? ""];
  const content = decoder ? (response.pipe(decoder()) as unknown as Readable) : response;
  const received: [string, string][] = [];
  // `rawHeaders` alternates names and values, hence the step of two. Unlike `headers`, it keeps
  // repeated names apart and their spelling unchanged.
  for (let at = 0; at < response.rawHeaders.length; at += 2) {
    const name = response.rawHeaders[at] as string;
    // the body is passed on complete and decoded
    if (/^(content-encoding|content-length|transfer-encoding|connection)$/i.test(name)) continue;
    received.push([name, response.rawHeaders[at + 1] as string]);
  }
  return {
    status: response.statusCode ?? 0,
    statusText: response.statusMessage ?? "",
    headers: received,
    body: await buffer(content),
  };
};

/** Sends one external request; returns undefined when the application refuses it. Redirects are left to the caller. */
export const exchange = async (outgoing: Outgoing, signal?: AbortSignal | null): Promise<Incoming | undefined> => {
  // The filter must answer before anything is sent. A refusal here prevents the request; a refusal
  // in `dressAll` only withholds a response that has already arrived.
  const headers = await admit(outgoing);
  if (!headers) return undefined;
  const incoming = await transfer({ ...outgoing, headers }, signal);
  const dressed = await dressAll(outgoing, incoming.status, incoming.statusText, incoming.headers);
  return dressed && { ...incoming, headers: dressed };
};

/** The application's rules for its own pages: which of their files are served, and which devices they may use. */
export const pagePolicy: Policy = {
  // Without a rule from the application, every device is refused.
  allowsDevice: (device) =>
    deviceRule?.({ deviceType: "usb", origin: "file://", device: device as USBDevice }) ?? false,
  // Serving a file passes the same filter as an external request, but nothing is sent. Even an
  // empty set of headers means yes; only undefined means no.
  allows: async (url: string) => (await admit({ url, method: "GET", headers: {} })) !== undefined,
  dress: async (url: string, headers: PlainHeaders) =>
    Object.fromEntries((await dressAll({ url, method: "GET", headers: {} }, 200, "OK", Object.entries(headers))) ?? []),
};

const MOST_REDIRECTIONS = 20;
/**
 * The `Response` constructor throws when it gets a body, even an empty one, with a status such as
 * 204, so these get null.
 */
const noBody = new Set([101, 204, 205, 304]);

const sessionFetch: Session["fetch"] = async (input, init) => {
  // `Request` brings all forms of the arguments into one: an absolute URL, lower-case header
  // names, a signal and a redirect mode.
  const request = new Request(input as string | Request, init);
  // Read completely once, because a stream could not be sent a second time after a 307 or 308.
  const body = request.body ? new Uint8Array(await request.arrayBuffer()) : undefined;
  let outgoing: Outgoing = {
    url: request.url,
    method: request.method,
    headers: Object.fromEntries(request.headers),
    kind: "xhr",
    ...(body && { body }),
  };
  // The first pass is the request itself, so at most 20 redirects are followed with 21 requests.
  // Each pass goes through `exchange`, so the application's filter sees every new URL.
  for (let hop = 0; hop <= MOST_REDIRECTIONS; hop++) {
    const incoming = await exchange(outgoing, request.signal);
    if (!incoming) throw new Error("net::ERR_BLOCKED_BY_CLIENT");
    const { status, statusText, headers } = incoming;
    const place = headers.find(([name]) => name.toLowerCase() === "location")?.[1];
    // A redirect status without a `location` header is returned to the caller as an ordinary
    // response, as is every redirect in manual mode.
    if (![301, 302, 303, 307, 308].includes(status) || !place || request.redirect === "manual") {
      return new Response(noBody.has(status) ? null : (incoming.body as Uint8Array<ArrayBuffer>), {
        status,
        statusText,
        headers,
      });
    }
    if (request.redirect === "error") throw new Error("net::ERR_FAILED");
    const url = new URL(place, outgoing.url).href;
    // Credentials must not reach another origin; a different port or scheme already counts as one.
    // As the reduced headers go into `outgoing`, later hops don't get them back, even on returning
    // to the first origin. The names match because `Request` made them lower-case.
    const { authorization: _, cookie: __, ...others } = outgoing.headers;
    const kept = new URL(url).origin === new URL(outgoing.url).origin ? outgoing.headers : others;
    // only 307 and 308 repeat the request with its method and body
    const repeats = status >= 307 || outgoing.method === "GET" || outgoing.method === "HEAD";
    // A POST answered with 302 continues as a GET: the new object leaves out `body`. A GET keeps
    // everything except the URL and possibly the credentials.
    outgoing = repeats ? { ...outgoing, url, headers: kept } : { url, method: "GET", headers: kept, kind: "xhr" };
  }
  throw new Error("net::ERR_TOO_MANY_REDIRECTS");
};

const webRequest: Pick<WebRequest, "onBeforeSendHeaders" | "onHeadersReceived"> = {
  onBeforeSendHeaders: (...args: unknown[]) => {
    // The listener is the last argument whether or not a filter object precedes it. A new listener
    // replaces the former one, and null removes it.
    beforeSendHeaders = args.at(-1) as typeof beforeSendHeaders;
  },
  onHeadersReceived: (...args: unknown[]) => {
    headersReceived = args.at(-1) as typeof headersReceived;
  },
};

type UsedSession = Pick<
  Session,
  | "fetch"
  | "setProxy"
  | "setDevicePermissionHandler"
  | "setPermissionRequestHandler"
  | "setPermissionCheckHandler"
  | "setSpellCheckerEnabled"
> & {
  webRequest: typeof webRequest;
};

export const defaultSession: UsedSession = {
  webRequest,
  fetch: sessionFetch,
  setProxy: async (config) => {
    proxy = config;
    // The next request that needs a proxy creates a new agent; requests already under way keep the
    // one they were given.
    agent = undefined;
  },
  setDevicePermissionHandler: (handler) => {
    deviceRule = handler;
  },
  // Chromium's profile and the frames of the pages already deny what the application denies
  setPermissionRequestHandler: () => {},
  setPermissionCheckHandler: () => {},
  setSpellCheckerEnabled: () => {},
};

/**
 * The same function as the session's `fetch`, so these requests also pass the application's filter
 * and the proxy.
 */
export const net: Pick<Net, "fetch"> = { fetch: sessionFetch };
