/**
 * The application's own pages. They have a scheme of their own, since Electron lets pages from `file:` read every file, and
 * script the error pages in their frames.
 */
import { join } from "node:path";
import type { ProtocolResponse } from "electron";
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

/** A path within the application's folder: `URL` has resolved its dots. */
const PLAIN_PATH = /^[\w/.-]+$/;

const FILE_NOT_FOUND = -6;

/** Finds the file that a page requests, with the policy for all pages. */
export const findOwnFile = (url: string): ProtocolResponse => {
  const { pathname } = new URL(url);
  if (!PLAIN_PATH.test(pathname)) return { error: FILE_NOT_FOUND };
  const headers = { "Content-Security-Policy": contentPolicy, "Permissions-Policy": "picture-in-picture=()" };
  return { path: join(folder, pathname), headers };
};
