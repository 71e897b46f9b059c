import type { MainProcess } from "./mainProcess.ts";

/**
 * The bridge's `fetch`: the main process sends the request through the wallet window's session, where the allow-list
 * and the proxy hold. Node's own would pass by both.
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
    // answers of these kinds have no body, and `Response` accepts none for them
    const isBodiless = [204, 205, 304].includes(status);
    return new Response(isBodiless ? null : body, { status });
  };
