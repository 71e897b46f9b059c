// Draws all images of the application: those of the themes into app/style/pictures/ (not committed, since drawing them
// takes two seconds), and the window icons. Does nothing when neither the drawings nor the icon sets have changed.
import { createHash } from "node:crypto";
import { mkdir, readdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";

const root = fileURLToPath(new URL("..", import.meta.url));
const drawings = join(root, "scripts/pictures");
const pictures = join(root, "app/style/pictures");
const stamp = join(pictures, ".made-from");

const fingerprint = async () => {
  const hash = createHash("sha256");
  const sources = (await readdir(drawings)).sort().map((name) => join(drawings, name));
  const packages = ["@tabler/icons", "flag-icons", "sharp", "gifenc"].map((name) =>
    join(root, "node_modules", name, "package.json"),
  );
  for (const file of [...sources, ...packages, fileURLToPath(import.meta.url)]) hash.update(await readFile(file));
  return hash.digest("hex");
};

/** @param {string | Buffer} picture */
const formatOf = (picture) => {
  if (typeof picture === "string") return "svg";
  const start = picture.subarray(0, 4).toString("latin1");
  return start === "GIF8" ? "gif" : start === "RIFF" ? "webp" : "png";
};

/** Small images that a screen shows before it can load anything; they are inlined. */
const inline = /\/(loader-animation-.*\.gif|qrcode\.png)$/;

/**
 * Replaces a file atomically, since a build may be reading the old one.
 * @param {string} name
 * @param {string | Buffer} content
 */
const put = async (name, content) => {
  const fresh = join(pictures, `${name}.${process.pid}`);
  await writeFile(fresh, content);
  await rename(fresh, join(pictures, name));
};

/** Returns whether anything was drawn. */
export const drawPictures = async () => {
  const wanted = await fingerprint();
  if ((await readFile(stamp, "utf8").catch(() => "")) === wanted) return false;
  const { drawAll, drawWindowIcons } = await import("./pictures/all.mjs");
  for (const [name, icon] of Object.entries(await drawWindowIcons())) {
    const file = join(root, "app", name);
    const old = await readFile(file).catch(() => undefined);
    if (!old?.equals(icon)) await writeFile(file, icon);
  }
  const addresses = [];
  /** @type {string[]} */
  const names = [];
  for (const [folder, drawn] of Object.entries(await drawAll())) {
    await mkdir(join(pictures, folder), { recursive: true });
    for (const [key, picture] of Object.entries(drawn)) {
      const name = `${folder}/${key}.${formatOf(picture)}`;
      names.push(name);
      await put(name, picture);
      const address = inline.test(name)
        ? `"data:image/${formatOf(picture)};base64,${Buffer.from(picture).toString("base64")}"`
        : `new URL("./${name}?no-inline", import.meta.url).href`;
      addresses.push(`  "${folder}/${key}": ${address},\n`);
    }
  }
  await put(
    "index.ts",
    `/** Where each picture lies. */\nexport const addresses: Record<string, string> = {\n${addresses.join("")}};\n`,
  );
  await put(".made-from", wanted);
  const present = await readdir(pictures, { recursive: true });
  const outdated = present.filter(
    (name) => /\.(svg|png|gif|webp)$/.test(name) && !names.includes(name.replaceAll("\\", "/")),
  );
  for (const name of outdated) await rm(join(pictures, name), { force: true });
  return true;
};

if (process.argv[1] === fileURLToPath(import.meta.url)) await drawPictures();
