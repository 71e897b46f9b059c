/**
 * `npm run gallery` serves the gallery of components and opens it in the browser.
 * `npm run gallery -- --shot FOLDER [GROUP]` writes pictures of it instead: three widths, both themes.
 */
import { mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join, resolve } from "node:path";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { build, createServer, preview } from "vite";
import { findChromium } from "./chromium.mjs";
import { drawPictures } from "./pictures.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

const options = () => ({
  configFile: /** @type {const} */ (false),
  root: join(root, "app/gallery"),
  publicDir: /** @type {const} */ (false),
  logLevel: /** @type {const} */ ("warn"),
  plugins: [react()],
});

/** Shows every change of a source file at once. */
const develop = async () => {
  await drawPictures();
  const cacheDir = join(root, "node_modules/.vite/gallery");
  const server = await createServer({ ...options(), cacheDir, server: { open: true, fs: { allow: [root] } } });
  await server.listen();
  console.log(`The gallery: ${server.resolvedUrls?.local[0]}`);
};

/** Serves the gallery as it is now; for pictures and tests. */
export const serveGallery = async () => {
  await drawPictures();
  const outDir = await mkdtemp(join(tmpdir(), "quelmont-gallery-"));
  const built = {
    outDir,
    emptyOutDir: false,
    minify: false,
    reportCompressedSize: false,
    chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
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
  const { chromium } = await import("playwright-core");
  await mkdir(folder, { recursive: true });
  const gallery = await serveGallery();
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    for (const theme of ["light", "dark"]) {
      for (const width of [1400, 1180, 768]) {
        const page = await browser.newPage({ viewport: { width, height: 900 } });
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

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [option, folder, group] = process.argv.slice(2);
  if (option === "--shot" && folder) await shoot(resolve(folder), group);
  else await develop();
}
