/**
 * `npm run gallery` serves the gallery of components and opens it in the browser.
 * `npm run gallery -- --shot FOLDER [GROUP]` writes pictures of it instead: three widths, both themes.
 * `npm run gallery -- --documents FOLDER [NAME…]` writes pictures of the in-app documents as the application shows
 * them, in both themes; `Trezor` selects all documents whose names start with it.
 */
import "./environment.mjs";
import { mkdir, mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join, parse, resolve } from "node:path";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { build, createServer, preview } from "vite";
import { openBrowser } from "./browser.mjs";
import { drawPictures } from "./pictures.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Otherwise every user of this machine could have the development server open files in the developer's editor. */
const withoutEditor = {
  name: "without-editor",
  /** @param {import("vite").ViteDevServer} server */
  configureServer: ({ middlewares }) => {
    middlewares.use("/__open-in-editor", (_request, response) => response.writeHead(403).end());
  },
};

const options = () => ({
  configFile: /** @type {const} */ (false),
  root: join(root, "test/gallery"),
  publicDir: /** @type {const} */ (false),
  logLevel: /** @type {const} */ ("warn"),
  plugins: [react(), withoutEditor],
});

const develop = async () => {
  await drawPictures();
  const cacheDir = join(root, "node_modules/.vite/gallery");
  // not the whole folder, since every user of the machine can ask this server
  const allow = ["app", "node_modules", "proto", "test"].map((name) => join(root, name));
  const server = await createServer({ ...options(), cacheDir, server: { open: true, fs: { allow } } });
  await server.listen();
  console.log(`The gallery: ${server.resolvedUrls?.local[0]}`);
};

/** Serves the current gallery; for screenshots and tests. */
export const serveGallery = async () => {
  await drawPictures();
  const outDir = await mkdtemp(join(tmpdir(), "quelmont-gallery-"));
  const built = {
    outDir,
    emptyOutDir: false,
    minify: false,
    reportCompressedSize: false,
    chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
    // the gallery imports everything at once, also what the application loads later
    rolldownOptions: { checks: { ineffectiveDynamicImport: false } },
  };
  await build({ ...options(), build: built });
  const server = await preview({ ...options(), build: built, preview: { host: "127.0.0.1", port: 0 } });
  const close = async () => {
    await server.close();
    await rm(outDir, { recursive: true, force: true });
  };
  const url = server.resolvedUrls?.local[0];
  if (url) return { url, close };
  await close();
  throw new Error("The gallery has no address");
};

/** @param {string} folder @param {string} [group] */
const shoot = async (folder, group) => {
  await mkdir(folder, { recursive: true });
  const gallery = await serveGallery();
  const browser = await openBrowser();
  try {
    for (const theme of ["light", "dark"]) {
      for (const width of [1400, 1180, 768]) {
        const page = await browser.newPage({ width, height: 900 });
        await page.goto(`${gallery.url}?theme=${theme}`, { waitUntil: "networkidle" });
        const file = join(folder, `${theme}-${width}.png`);
        if (group) await page.getByRole("region", { name: group }).screenshot({ path: file });
        else await page.screenshot({ path: file, fullPage: true });
        await page.close();
        console.log(file);
      }
    }
  } finally {
    await browser.close();
    await gallery.close();
  }
};

/** How far the page's longest scroll area can scroll. Runs in the page. */
const hiddenHeight = () => {
  const scrolling = [...document.querySelectorAll("*")].filter(
    (element) => getComputedStyle(element).overflowY === "auto",
  );
  return Math.max(0, ...scrolling.map(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight));
};

/** The size of the application's window at its start, or higher if the text needs it. */
const shootDocuments = async (/** @type {string} */ folder, /** @type {string[]} */ beginnings) => {
  await mkdir(folder, { recursive: true });
  const names = (await readdir(join(root, "app/i18n/docs/en"))).map((file) => parse(file).name);
  const wanted = names.filter((name) => beginnings.length === 0 || beginnings.some((start) => name.startsWith(start)));
  const gallery = await serveGallery();
  const browser = await openBrowser();
  try {
    for (const theme of ["light", "dark"]) {
      const page = await browser.newPage();
      for (const name of wanted) {
        let height = 790;
        await page.setViewportSize({ width: 1192, height });
        await page.goto(`${gallery.url}?theme=${theme}&document=${name}`, { waitUntil: "networkidle" });
        await page.locator("[class*=documentation]").first().waitFor();
        // an area inside the page only gets part of the added height
        for (let hidden = await page.evaluate(hiddenHeight); hidden > 0 && height < 8000; ) {
          height += hidden;
          await page.setViewportSize({ width: 1192, height });
          hidden = await page.evaluate(hiddenHeight);
        }
        const file = join(folder, `${name}-${theme}.png`);
        await page.screenshot({ path: file });
        console.log(file);
      }
    }
  } finally {
    await browser.close();
    await gallery.close();
  }
};

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [option, folder, ...names] = process.argv.slice(2);
  if (option === "--shot" && folder) await shoot(resolve(folder), names[0]);
  else if (option === "--documents" && folder) await shootDocuments(resolve(folder), names);
  else await develop();
}
