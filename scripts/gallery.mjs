/**
 * `npm run gallery` serves the gallery of components and opens it in the browser.
 * `npm run gallery -- --shot FOLDER [GROUP]` writes pictures of it instead: three widths, both themes.
 */
import { mkdir } from "node:fs/promises";
import { dirname, join, resolve } from "node:path";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { createServer } from "vite";
import { findChromium } from "./chromium.mjs";
import { drawPictures } from "./pictures.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Serves the gallery from its sources; answers its address and how to end. @param {{ open?: boolean, hmr?: boolean }} [options] */
export const serveGallery = async ({ open = false, hmr = false } = {}) => {
  await drawPictures();
  const server = await createServer({
    configFile: false,
    root: join(root, "app/gallery"),
    cacheDir: join(root, "node_modules/.vite/gallery"),
    publicDir: false,
    logLevel: "warn",
    plugins: [react()],
    server: { host: "127.0.0.1", port: 0, open, hmr, watch: hmr ? {} : null, fs: { allow: [root] } },
  });
  await server.listen();
  const url = server.resolvedUrls?.local[0];
  if (!url) throw new Error("The gallery has no address");
  return { url, close: () => server.close() };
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
  else console.log(`The gallery: ${(await serveGallery({ open: true, hmr: true })).url}`);
}
