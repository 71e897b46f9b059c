/** The voting service providers: their public list, and the two requests that each of them answers. */
import { MAX_VSP_ORIGIN_LENGTH } from "#app/constants/config.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import type { HttpAnswer } from "#app/constants/records.ts";
import { getJSON, postJSON } from "#app/helpers/httpJson.ts";
import {
  type ListedVSP,
  type VSPInfo,
  type VSPTicketStatus,
  vspInfo,
  vspListing,
  vspTicketStatus,
} from "#app/helpers/serviceAnswers.ts";

/** Requests go to the host's own paths, and users choose a VSP by the host: the text must be nothing more than that. */
const isHost = (text: string): boolean => {
  const url = `https://${text}`;
  return url.length <= MAX_VSP_ORIGIN_LENGTH && URL.canParse(url) && new URL(url).host === text;
};

/** The providers that accept new tickets, in the list's order. */
export const getAllVspsInfo = async (): Promise<ListedVSP[]> => {
  const { data } = await getJSON(serviceEndpoints(process.env).VSP_LISTING_URL, vspListing);
  return Object.entries(data)
    .filter(([host, { closed }]) => !closed && isHost(host))
    .map(([host, vspData]) => ({ host, vspData }));
};

export const getVSPInfo = async (origin: string): Promise<HttpAnswer<VSPInfo>> => {
  const { status, data } = await getJSON(`${origin}/api/v3/vspinfo`, vspInfo);
  return { status, data };
};

type TicketStatusRequest = { host: string; sig?: string; json: { tickethash: string } };

/** The body is exactly the text that `sig` signs. */
export const getVSPTicketStatus = async ({
  host,
  sig,
  json,
}: TicketStatusRequest): Promise<HttpAnswer<VSPTicketStatus>> => {
  const { status, data } = await postJSON(`${host}/api/v3/ticketstatus`, json, vspTicketStatus, {
    headers: sig ? { "VSP-Client-Signature": sig } : {},
  });
  return { status, data };
};
