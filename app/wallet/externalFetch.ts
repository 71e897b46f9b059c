import type { MainProcess } from "./mainProcess.ts";

/**
 * The bridge's `fetch`: the main process sends the request, because the filter and the proxy apply there. Node's own
 * `fetch` would bypass both.
 */
export const externalFetch =
  ({ invoke }: Pick<MainProcess, "invoke">): typeof fetch =>
  async (input, options = {}) => {
    const { status, body } = await invoke("fetch-external", {
      url: String(input),
      method: options.method ?? "GET",
      headers: Object.fromEntries(new Headers(options.headers)),
      ...(options.body != null && { body: String(options.body) }),
    });
    // `Response` throws if an answer with one of these statuses has a body
    const isBodiless = [204, 205, 304].includes(status);
    return new Response(isBodiless ? null : body, { status });
  };
