/**
 * The local server for the windows' documents. Every page has its own host name, so that no page can access another,
 * and a random word in its URL, without which no request is answered. Every user of the machine can read command lines,
 * so these URLs are sent to Chromium over its pipe only.
 */
import { randomBytes } from "node:crypto";
import { once } from "node:events";
import { readFile } from "node:fs/promises";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { type AddressInfo, createServer as createSocketServer, type Server } from "node:net";
import { extname, join, resolve, sep } from "node:path";
import { buffer, text } from "node:stream/consumers";
import { pathToFileURL } from "node:url";
import type { Bridge } from "./bridge.ts";
import { preparedFrame } from "./frame.ts";
import { forward, openTunnel } from "./gateway.ts";
import { takeUsbStep } from "./usb.ts";

export type Headers = Record<string, string>;

/** What the server needs to know about a page. */
export type PageSource = {
  /** The HTML file of the page; it alone gets the preload script. */
  file: string;
  /** Called at each load of that file; undefined for a page without a preload script. */
  startBridge: () => Bridge | undefined;
};

/** The session's decisions about which files are loaded and with which headers. */
export type Policy = {
  allows: (url: string) => Promise<boolean>;
  dress: (url: string, headers: Headers) => Promise<Headers>;
  allowsDevice: (device: { vendorId: number; productId: number }) => boolean;
};

export type PageServer = {
  port: number;
  /** The URL of a window's frame document. */
  frameUrl: (window: number) => string;
  /** Creates a URL for a page: its files are served below `url`. */
  open: (
    id: number,
    source: PageSource,
  ) => { url: string; fileAt: (url: string) => string | undefined; close: () => void };
  close: () => void;
};

const types: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".gif": "image/gif",
  ".jpg": "image/jpeg",
  ".webp": "image/webp",
  ".ico": "image/x-icon",
  ".woff2": "font/woff2",
  ".woff": "font/woff",
  ".wasm": "application/wasm",
};

/**
 * Allows requests to the page's own URL, through which the preload script is called: a content security policy for
 * pages from files does not include it.
 */
const admitBridge = (policy: string): string =>
  /connect-src/.test(policy) ? policy.replace(/connect-src(\s+'none')?/, "connect-src 'self'") : policy;

/**
 * Scripts run in document order. If the page's own scripts are deferred, this one can be deferred too, so that all load
 * in parallel.
 */
const orderOf = (html: string): string => (/<script(?![^>]*type="module")/.test(html) ? "" : "defer ");

const withBridge = (html: string, script: string): string =>
  html
    .replace(
      /(<meta[^>]+http-equiv="content-security-policy"[^>]+content=")([^"]*)/i,
      (_, start, policy) => start + admitBridge(policy),
    )
    .replace(/<head[^>]*>|^(?![\s\S]*<head)/i, (head) => `${head}<script ${orderOf(html)}src="${script}"></script>`);

/** The frame document with its script and style inlined: the window appears sooner without two more requests. */
const readFrameDocument = async (own: string): Promise<string> => {
  const [html, script, style] = await Promise.all(
    ["frame.html", "frame.js", "frame-frame.css"].map((name) => readFile(join(own, name), "utf8")),
  );
  return (html as string)
    .replace(/<script[^>]*src=[^>]*>/, () => `<script type="module">${script}`)
    .replace(/<link rel="stylesheet"[^>]*>/, () => `<style>${style}</style>`);
};

type Page = PageSource & { word: string; bridges: Map<number, Bridge>; loads: number };

const makeWord = (): string => randomBytes(16).toString("hex");

const listen = async (server: Server, port: number, host: string): Promise<void> => {
  server.listen(port, host);
  await once(server, "listening");
};

/**
 * Listens on the same port of both loopback addresses. Chromium tries `::1` first for every name below `localhost`:
 * another program that listened there would receive our pages' requests, with the secrets in their URLs.
 */
const takePort = async (server: Server): Promise<{ port: number; close: () => void }> => {
  const other = createSocketServer((socket) => server.emit("connection", socket));
  const close = () => {
    server.close();
    other.close();
  };
  for (;;) {
    await listen(server, 0, "127.0.0.1");
    const { port } = server.address() as AddressInfo;
    try {
      await listen(other, port, "::1");
      return { port, close };
    } catch (error) {
      // this machine has no address `::1`, so Chromium can't connect to it either
      if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") return { port, close };
      server.close();
      await once(server, "close");
    }
  }
};

/** @param root  the application's folder: nothing outside is served @param own  the folder of the shell's own files */
export const startServer = async (root: string, own: string, policy: Policy): Promise<PageServer> => {
  const pages = new Map<string, Page>();
  const shellWord = makeWord();
  const frameDocument = readFrameDocument(own);

  const sendFile = async (page: Page, path: string, request: IncomingMessage, response: ServerResponse) => {
    const file = resolve(sep, path);
    const url = pathToFileURL(file).href;
    if (!file.startsWith(root + sep)) return response.writeHead(404).end();
    if (!(await policy.allows(url))) return response.writeHead(403).end();
    const content = await readFile(file).catch(() => undefined);
    if (!content) return response.writeHead(404).end();
    const headers: Headers = { "Content-Type": types[extname(file)] ?? "application/octet-stream" };
    const dressed = await policy.dress(url, headers);
    const policyName = Object.keys(dressed).find((name) => name.toLowerCase() === "content-security-policy");
    if (policyName) dressed[policyName] = admitBridge(dressed[policyName] as string);
    // a second policy beside the page's own: only our window may frame it
    response.setHeader("Content-Security-Policy", [
      ...(policyName ? [dressed[policyName] as string] : []),
      `frame-ancestors http://shell.localhost:${port}`,
    ]);
    if (policyName) delete dressed[policyName];
    response.writeHead(200, { ...dressed, "Cache-Control": "no-store", "Referrer-Policy": "no-referrer" });
    // a script in the page could fetch its own document, and would get a second preload script beside its own
    const isFetched = (request.headers["sec-fetch-mode"] ?? "navigate") !== "navigate";
    if (file !== page.file || isFetched) return response.end(content);
    for (const old of page.bridges.values()) old.end();
    page.bridges.clear();
    const bridge = page.startBridge();
    if (!bridge) return response.end(content);
    page.loads += 1;
    page.bridges.set(page.loads, bridge);
    return response.end(withBridge(content.toString(), `/${page.word}/bridge/${page.loads}/published.js`));
  };

  const bridgeAnswers: Record<string, (bridge: Bridge, request: IncomingMessage, response: ServerResponse) => unknown> =
    {
      "published.js": async (bridge, _request, response) => {
        const [script, packed] = await Promise.all([readFile(join(own, "published.js"), "utf8"), bridge.published]);
        response.writeHead(200, { "Content-Type": types[".js"], "Cache-Control": "no-store" });
        response.end(script.replace("%PUBLISHED%", Buffer.from(packed).toString("base64")));
      },
      post: async (bridge, request, response) => {
        bridge.post(placeOf(request), await buffer(request));
        response.writeHead(204).end();
      },
      ask: async (bridge, request, response) => {
        const packed = await bridge.ask(placeOf(request), await buffer(request));
        response.writeHead(200, { "Cache-Control": "no-store" }).end(packed);
      },
      device: async (_bridge, request, response) => {
        response.writeHead(policy.allowsDevice(JSON.parse(await text(request))) ? 204 : 403).end();
      },
      usb: async (bridge, request, response) => {
        const answer = await takeUsbStep(bridge, JSON.parse(await text(request)));
        response.writeHead(answer ? 200 : 404).end(JSON.stringify(answer));
      },
      events: (bridge, _request, response) => {
        response.writeHead(200, { "Cache-Control": "no-store", "Content-Type": "application/octet-stream" });
        response.flushHeaders();
        bridge.listen((packed) => response.write(packed));
        // the page has been closed, replaced or has crashed
        response.on("close", bridge.end);
      },
    };
  const placeOf = (request: IncomingMessage) => Number(request.url?.split("?")[1]);

  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    const { host = "", origin } = request.headers;
    const [path = ""] = (request.url ?? "").split("?");
    const [, word, area, ...rest] = path.split("/");
    if (host === `shell.localhost:${port}`) {
      if (word !== shellWord || area !== "window") return response.writeHead(404).end();
      const frame = await preparedFrame(Number(rest[0]));
      const document = await frameDocument;
      // the browser has exited meanwhile: the commands stay in the queue for the next one
      if (response.destroyed) return;
      const commands = JSON.stringify(frame.takeCommands()).replaceAll("<", "\\u003c");
      response.writeHead(200, {
        "Content-Type": types[".html"],
        "Cache-Control": "no-store",
        "Content-Security-Policy": "frame-ancestors 'none'",
        "Referrer-Policy": "no-referrer",
      });
      return response.end(document.replace("<body>", () => `<body><script>shellCommands = ${commands}</script>`));
    }
    const page = pages.get(host);
    const isOwn = origin === undefined || origin === `http://${host}`;
    if (!page || word !== page.word || !isOwn) return response.writeHead(404).end();
    if (area === "file") return sendFile(page, decodeURIComponent(rest.join("/")), request, response);
    const bridge = page.bridges.get(Number(rest[0]));
    const work = bridgeAnswers[rest[1] ?? ""];
    if (area !== "bridge" || !bridge || !work) return response.writeHead(404).end();
    return work(bridge, request, response);
  };

  const server = createServer((request, response) => {
    const isForPage = request.url?.startsWith("/");
    // the preload script ended during a request: the page that sent it no longer exists either
    (isForPage ? answer : forward)(request, response).catch(() => response.destroy());
  });
  server.on("connect", openTunnel);
  server.keepAliveTimeout = 0;
  const { port, close } = await takePort(server);

  return {
    port,
    frameUrl: (window) => `http://shell.localhost:${port}/${shellWord}/window/${window}`,
    open: (id, source) => {
      const host = `page${id}.localhost:${port}`;
      const page = { ...source, word: makeWord(), bridges: new Map(), loads: 0 };
      pages.set(host, page);
      const files = `http://${host}/${page.word}/file`;
      return {
        url: files + pathToFileURL(source.file).pathname,
        fileAt: (url) => (url.startsWith(`${files}/`) ? `file://${url.slice(files.length)}` : undefined),
        close: () => {
          for (const bridge of page.bridges.values()) bridge.end();
          if (pages.get(host) === page) pages.delete(host);
        },
      };
    },
    close: () => {
      server.closeAllConnections();
      close();
    },
  };
};
