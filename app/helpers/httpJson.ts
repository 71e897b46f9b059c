/** Requests for JSON. Callers add timeouts, retries and caching themselves. */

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

export const getJSON = async <T = unknown>(url: string, options?: JsonRequest): Promise<JsonResponse<T>> => {
  const response = await fetchOrThrow(url, options);
  return Object.assign(response, { data: (await response.json()) as T });
};

/** Modifies the given options: the method, headers and body are written into them. */
export const postJSON = <T = unknown>(
  url: string,
  body: unknown,
  options: JsonRequest = {},
): Promise<JsonResponse<T>> => {
  options.method = "POST";
  options.headers = { ...options.headers, "Content-Type": "application/json" };
  options.body = JSON.stringify(body);
  return getJSON<T>(url, options);
};
