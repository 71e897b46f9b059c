/** Sends requests to outside services, with limits for their answers. The session's filter decides which of them leave. */
import type { ExternalAnswer, ExternalRequest } from "#app/constants/channels.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { DEX_LOCALPAGE } from "./dex.ts";
import { beginsWith } from "./externalRequests.ts";

const { CIVARA_URL_TESTNET, CIVARA_URL_MAINNET } = serviceEndpoints(process.env);

/**
 * The page hangs while it reads an answer, and an endless one would fill the memory. Only the proposal server has long
 * lists: all votes on a proposal take about 15 MB.
 */
const maxMegabytes = (url: string): number =>
  [CIVARA_URL_TESTNET, CIVARA_URL_MAINNET].some((api) => beginsWith(new URL(url), api)) ? 32 : 4;

/** A `fetch` with the options that are used here. */
export type Fetch = (
  url: string,
  options: Omit<ExternalRequest, "url"> & { credentials: "omit"; redirect: "error"; signal: AbortSignal },
) => Promise<Pick<Response, "status" | "body">>;

/** Time for the longest answer over a slow proxy. Without a limit, a silent server would keep its screens busy for ever. */
const TIMEOUT_MS = 120_000;

const limitLength = (maxBytes: number) => {
  let received = 0;
  return new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform: (part, controller) => {
      received += part.length;
      if (received > maxBytes) throw new Error("The answer is too long");
      controller.enqueue(part);
    },
  });
};

/**
 * Sends a request to an outside service. The URL may come from the page: files are refused, and so is the exchange, where
 * the page could trade. No redirect is followed: a service could use it to read a file, or to speak to another service in
 * the application's name.
 */
export const fetchService = async (
  session: { fetch: Fetch },
  { url, ...options }: ExternalRequest,
): Promise<Pick<Response, "status" | "body">> => {
  const { protocol, host } = new URL(url);
  if (!/^https?:$/.test(protocol) || host === DEX_LOCALPAGE) throw new Error(`Unsupported external URL ${url}`);
  const signal = AbortSignal.timeout(TIMEOUT_MS);
  const { status, body } = await session.fetch(url, { ...options, credentials: "omit", redirect: "error", signal });
  return { status, body: body?.pipeThrough(limitLength(maxMegabytes(url) * 2 ** 20)) ?? null };
};

/** Sends a request of the bridge. */
export const fetchExternal = async (session: { fetch: Fetch }, request: ExternalRequest): Promise<ExternalAnswer> => {
  const { status, body } = await fetchService(session, request);
  return { status, body: await new Response(body).text() };
};
