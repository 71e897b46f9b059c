/**
 * The exchange's own page, which requires the passphrase: other users of the machine and other pages have no access.
 */
import { randomBytes } from "node:crypto";
import { readFile } from "node:fs/promises";
import { createServer, type IncomingMessage } from "node:http";
import { basename, extname, join } from "node:path";
import { text } from "node:stream/consumers";
import type { Order, Trader } from "./trader.ts";

/** The data on the page. `problem` is the reason why the wallet's balance can't be read. */
export type TradingState = {
  account: string;
  orders: Order[];
  /**
   * `readState` sets either this or `problem`, not both.
   */
  funds?: { balance: number; available: number };
  problem?: string;
};

/**
 * Also decides what is served: a file with another extension, such as a database or a log in the
 * same directory, gets a 404.
 */
const CONTENT_TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".css": "text/css",
  ".js": "text/javascript",
};

type Answer = { status: number; headers?: Record<string, string>; body?: string | Buffer };

/**
 * Only the last part of the path counts, so `/a/b/page.js` reads `page.js` directly in the
 * directory, and `/` has an empty name and gives `index.html`.
 */
const readSite = async (directory: string, path: string): Promise<Answer> => {
  const name = basename(path) || "index.html";
  const type = CONTENT_TYPES[extname(name)];
  try {
    if (type) return { status: 200, headers: { "Content-Type": type }, body: await readFile(join(directory, name)) };
  } catch (error) {
    // A missing file leads to the 404 below; other errors are passed on and end as a 400.
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
  }
  return { status: 404 };
};

/** Returns a function that closes the page. */
export const serveTradingPage = async (
  trader: Trader,
  directory: string,
  address: string,
  log: (text: string) => void,
): Promise<() => Promise<void>> => {
  /** The session cookie of the latest login; a logout from any page invalidates it. */
  let session: string | undefined;

  const readState = async (): Promise<TradingState> => {
    // Stays outside the `try` because `account` throws when nobody is logged in; the session check
    // in `answer` has ruled that out.
    const { account, orders } = trader;
    try {
      return { account, orders, funds: await trader.readFunds() };
    } catch (error) {
      return { account, orders, problem: (error as Error).message };
    }
  };

  const functions: Record<string, (params: never) => unknown> = {
    logout: async () => {
      await trader.logout();
      log("logged out");
    },
    state: readState,
    order: ({ atoms, rate }: { atoms: number; rate: number }) => trader.placeOrder(atoms, rate),
    cancel: ({ id }: { id: string }) => trader.cancelOrder(id),
  };

  // The new session replaces the previous one, so a login in a second browser ends the first one's
  // access. A wrong password throws before that and leaves the existing session valid.
  const login = async ({ pass }: { pass: string }): Promise<Answer> => {
    await trader.login(pass);
    log("logged in");
    session = randomBytes(16).toString("hex");
    return { status: 200, headers: { "Set-Cookie": `session=${session}; HttpOnly; SameSite=Strict; Path=/` } };
  };

  const answer = async (request: IncomingMessage): Promise<Answer> => {
    // another host name that leads to this address could belong to a malicious page
    if (request.headers.host !== address) return { status: 403 };
    const path = new URL(request.url ?? "/", `http://${address}`).pathname;
    // Files are served without a session, since the login form has to load first.
    if (request.method === "GET") return readSite(directory, path);
    const name = basename(path);
    // A request without a body, as for `logout`, gets empty parameters.
    const params = JSON.parse((await text(request)) || "{}");
    if (name === "login") return login(params);
    // All three conditions matter. After a logout through the library the session still exists,
    // but nobody is logged in. After `Init` a user is logged in, but there is no session yet, and
    // without the second test the text `session=undefined` would match.
    const isKnown = trader.isLoggedIn && session && request.headers.cookie === `session=${session}`;
    if (!isKnown) return { status: 401 };
    if (!Object.hasOwn(functions, name)) return { status: 404 };
    return { status: 200, body: JSON.stringify((await functions[name](params as never)) ?? {}) };
  };

  const server = createServer((request, response) => {
    // The `catch` comes before the `then`, so a failure is turned into an ordinary answer and the
    // request doesn't stay open.
    answer(request)
      .catch((error): Answer => ({ status: 400, body: JSON.stringify({ error: error.message }) }))
      .then(({ status, headers, body }) => response.writeHead(status, headers).end(body));
  });
  const { hostname, port } = new URL(`http://${address}`);
  await new Promise<void>((resolve, reject) => {
    // Makes the start fail if the address is in use.
    server.once("error", reject);
    server.listen(Number(port), hostname, resolve);
  });
  return () =>
    new Promise((resolve) => {
      server.close(() => resolve());
      // `close` waits for open connections, and a browser may keep one alive; ending them lets the
      // promise resolve promptly.
      server.closeAllConnections();
    });
};
