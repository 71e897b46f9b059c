/** Requests for JSON. Callers add timeouts, retries and caching themselves. */
import type { GenericSchema, InferOutput } from "valibot";
import { checked } from "./schemas.ts";

export type JsonResponse<T = unknown> = Response & { data: T };

type JsonRequest = Omit<RequestInit, "headers"> & { headers?: Record<string, string> };

/** The error for an answer whose status is not 200. Its body has not been read. */
export class FetchError extends Error {
  override name = "FetchError";
  readonly origURL: string;
  readonly origConfig: RequestInit | undefined;
  readonly response: Response;

  constructor(url: string, options: RequestInit | undefined, response: Response) {
    super(`error status ${response.status} when fetching '${url}'`);
    this.origURL = url;
    this.origConfig = options;
    this.response = response;
  }
}

const fetchOrThrow = async (url: string, options?: RequestInit): Promise<Response> => {
  const response = await fetch(url, options);
  if (response.status !== 200) throw new FetchError(url, options, response);
  return response;
};

/** `schema` describes the answer's body; `data` has its form. */
export const getJSON = async <Schema extends GenericSchema>(
  url: string,
  schema: Schema,
  options?: JsonRequest,
): Promise<JsonResponse<InferOutput<Schema>>> => {
  const response = await fetchOrThrow(url, options);
  return Object.assign(response, { data: checked(schema, await response.json(), `'${url}'`) });
};

/** Modifies the given options: the method, headers and body are written into them. */
export const postJSON = <Schema extends GenericSchema>(
  url: string,
  body: unknown,
  schema: Schema,
  options: JsonRequest = {},
): Promise<JsonResponse<InferOutput<Schema>>> => {
  options.method = "POST";
  options.headers = { ...options.headers, "Content-Type": "application/json" };
  options.body = JSON.stringify(body);
  return getJSON(url, schema, options);
};
