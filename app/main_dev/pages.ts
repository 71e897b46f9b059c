/**
 * The application's own pages. They have a scheme of their own, since Electron lets pages from `file:` read every file, and
 * script the error pages in their frames.
 */
import { readFile } from "node:fs/promises";
import { extname, join } from "node:path";
import { serviceEndpoints } from "#app/constants/endpoints.ts";

const folder = import.meta.dirname;

export const SCHEME = "quelmont";

const addressOf = (file: string) => `${SCHEME}://app/${file}`;

export const pages = {
  wallet: addressOf("dist/app.html"),
  confirmation: addressOf("dist/confirmation-dialog.html"),
  secondInstance: addressOf("staticPages/secondInstance.html"),
  startFailed: addressOf("staticPages/startFailed.html"),
};

/** Whether a URL is this page's. Its query and fragment don't count: a page can change them without being left. */
export const isPage = (page: string, url: string): boolean => url.replace(/[?#].*/s, "") === page;

const endpoints = serviceEndpoints(process.env);

/** The services that the wallet page may ask itself, if the user allows them; the bridge sends all other requests. */
const askedByPage = [
  endpoints.RELEASES_URL,
  endpoints.DAZORUV_URL_TESTNET,
  endpoints.DAZORUV_URL_MAINNET,
  endpoints.NETWORK_STATUS_URL_TESTNET,
  endpoints.NETWORK_STATUS_URL_MAINNET,
];

/**
 * The sandbox keeps the page from opening system dialogs, which could lie over the confirmation view, with the page's
 * text: `alert()`, `print()`, downloads. (All other windows that it opens are refused elsewhere.)
 */
const contentPolicy = [
  "default-src 'self'",
  "worker-src 'none'",
  "frame-src 'none'",
  "object-src 'none'",
  "style-src 'self' 'unsafe-inline'",
  "img-src data: 'self'",
  `connect-src ${[...new Set(askedByPage.map((url) => new URL(url).origin))].join(" ")}`,
  "sandbox allow-scripts allow-same-origin allow-forms allow-popups",
].join("; ");

const TYPES: Readonly<Record<string, string>> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".gif": "image/gif",
  ".webp": "image/webp",
  ".mp4": "video/mp4",
  ".ttf": "font/ttf",
};

/** A path within the application's folder: `URL` has resolved its dots. */
const PLAIN_PATH = /^[\w/.-]+$/;

/** Answers a page's request for one of the application's own files. */
export const sendOwnFile = async ({ url }: { url: string }): Promise<Response> => {
  const { pathname } = new URL(url);
  const type = TYPES[extname(pathname)];
  if (!type || !PLAIN_PATH.test(pathname)) return Response.error();
  const headers = {
    "Content-Type": type,
    "Content-Security-Policy": contentPolicy,
    "Permissions-Policy": "picture-in-picture=()",
  };
  return readFile(join(folder, pathname)).then((content) => new Response(content, { headers }), Response.error);
};
