/**
 * Builds the application and the local network into `build/`. Each target names the files and folders that it reads, and
 * is skipped if nothing in them has changed, so calling this before every start takes a few milliseconds.
 */
import "./environment.mjs";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { chmod, cp, link, mkdir, readFile, rm, writeFile } from "node:fs/promises";
import { basename, dirname, join, parse, relative } from "node:path";
import { fileURLToPath } from "node:url";
import { compileLibrary, findCompiler } from "./compiler.mjs";
import { generate } from "./generate.mjs";
import { drawPictures } from "./pictures.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const at = (/** @type {string} */ path) => join(root, path);

/**
 * @typedef {object} Target
 * @property {string[]} reads
 * @property {(bundler: ReturnType<typeof import("./bundle.mjs").createBundler>) => Promise<unknown>} build
 * @property {() => boolean} [isPossible]
 */

/** What every target depends on. */
const everyTarget = ["scripts/build.mjs", "scripts/bundle.mjs", "package-lock.json", "tsconfig.json"];
const shared = ["app/config", "app/constants", "app/helpers", "app/i18n", "proto"];

/** @type {Record<string, Target>} */
const targets = {
  "main process": {
    reads: [...shared, "app/main.development.ts", "app/main_dev"],
    build: ({ programs }) =>
      programs({ main: "app/main.development.ts" }, "app", { format: "cjs", codeSplitting: false }),
  },
  "proposal parser": {
    reads: [...shared, "app/main_dev/parserProcess.ts"],
    build: ({ programs }) =>
      programs({ parser: "app/main_dev/parserProcess.ts" }, "app", { format: "cjs", codeSplitting: false }),
  },
  bridge: {
    reads: [...shared, "app/middleware", "app/wallet"],
    // what the bridge loads later, it need not read before the page
    build: ({ programs }) =>
      programs({ preload: "app/wallet/preload.ts" }, "app", { format: "cjs", chunkFileNames: "preload-[name].js" }),
  },
  "confirmation bridge": {
    reads: [...shared, "app/confirmation"],
    build: ({ programs }) =>
      programs({ "confirmation-preload": "app/confirmation/preload.ts" }, "app", { format: "cjs" }),
  },
  "wallet page": {
    reads: ["app", "proto"],
    build: ({ page }) => page("app/index.html", "app/dist/app.html"),
  },
  "confirmation view": {
    reads: [...shared, "app/confirmation", "app/style"],
    build: ({ page }) => page("app/confirmation/index.html", "app/dist/confirmation-dialog.html"),
  },
  "other files": {
    reads: ["app/icon.png", "app/ruzazi.png", "app/staticPages", "app/i18n/locales/tables", "package.json"],
    build: async () => {
      for (const path of ["app/icon.png", "app/ruzazi.png", "app/staticPages", "app/i18n/locales/tables"])
        await cp(at(path), at(`build/app/${basename(path)}`), { recursive: true });
      // Electron reads the application's name and version from a file of its own
      const { name, productName, version } = JSON.parse(await readFile(at("package.json"), "utf8"));
      const description = { name, productName, version, type: "commonjs", main: "main.js" };
      await writeFile(at("build/app/package.json"), JSON.stringify(description));
    },
  },
  "local network": {
    reads: [...shared, "app/main_dev", "simnet"],
    build: async ({ programs }) => {
      const names = readdirSync(at("simnet/bin")).map((file) => parse(file).name);
      const entries = Object.fromEntries(names.map((name) => [name, `simnet/bin/${name}.ts`]));
      const output = { format: /** @type {const} */ ("es"), chunkFileNames: "shared-[name].js" };
      await programs({ ...entries, usb: "simnet/ledger/usb.ts" }, "simnet", output);
      // executables with the real programs' names, so that the application starts the simulated ones the same way
      for (const name of names) {
        await writeFile(at(`build/simnet/${name}`), `#!/bin/sh\nexec node "$(dirname "$0")/${name}.js" "$@"\n`);
        await chmod(at(`build/simnet/${name}`), 0o755);
      }
    },
  },
  "local network's exchange page": {
    reads: ["simnet/tradec"],
    build: ({ page }) => page("simnet/tradec/site/index.html", "simnet/site/index.html"),
  },
  "local network's exchange library": {
    reads: ["simnet/tradec/libtradec.c"],
    // otherwise the application runs without the exchange
    isPossible: () => Boolean(findCompiler()),
    build: async () => compileLibrary(at("simnet/tradec/libtradec.c"), at("build/simnet/libtradec.so")),
  },
};

/** @param {string} file @param {string[]} paths */
const isIn = (file, paths) => paths.some((path) => file === path || file.startsWith(`${path}/`));

/**
 * Fails if a target imports a file that it doesn't name, since changes to it would go unnoticed.
 * @param {string[]} reads
 * @returns {import("vite").Plugin}
 */
export const checkReads = (reads) => ({
  name: "check what the target reads",
  buildEnd() {
    const files = Array.from(this.getModuleIds(), (id) => relative(root, id.replace(/\?.*/, "")).replaceAll("\\", "/"));
    const forgotten = files.find((file) => /^(app|proto|simnet)\//.test(file) && !isIn(file, reads));
    if (forgotten) this.error(`scripts/build.mjs: this target also reads ${forgotten}`);
  },
});

/** One line for every source file: its name, size and time of change. */
const listSources = () => {
  /** @param {string} path @returns {string[]} */
  const list = (path) => {
    // another process may just have removed a temporary file
    const found = statSync(at(path), { throwIfNoEntry: false });
    if (!found) return [];
    if (found.isDirectory()) return readdirSync(at(path)).flatMap((name) => list(`${path}/${name}`));
    return path.includes(".test.") ? [] : [`${path} ${found.size} ${found.mtimeMs}`];
  };
  return ["app", "proto", "simnet", "package.json", ...everyTarget].flatMap(list);
};

const stampFile = (/** @type {string} */ name) => at(`build/stamps/${name.replaceAll(" ", "-")}`);

/**
 * The targets whose sources have changed since their last build, with their new stamps.
 * @param {Record<string, Target>} all
 */
const findChanged = (all) => {
  const sources = listSources();
  return Object.entries(all).flatMap(([name, target]) => {
    if (target.isPossible?.() === false) return [];
    const read = sources.filter((line) => isIn(line.slice(0, line.indexOf(" ")), [...everyTarget, ...target.reads]));
    const stamp = createHash("sha256").update(read.join("\n")).digest("hex");
    const file = stampFile(name);
    return existsSync(file) && readFileSync(file, "utf8") === stamp ? [] : [{ name, stamp, ...target }];
  });
};

const isAlive = (/** @type {number} */ pid) => {
  try {
    return pid > 0 && process.kill(pid, 0);
  } catch {
    return false;
  }
};

/** Only one process builds at a time, since two would mix their files. @param {() => Promise<void>} work */
const withBuildLock = async (work) => {
  const lock = at("build/lock");
  const own = `${lock}.${process.pid}`;
  await writeFile(own, String(process.pid));
  for (;;) {
    try {
      // never without its owner's number, also if that is killed at any moment
      await link(own, lock);
      break;
    } catch (error) {
      if (/** @type {NodeJS.ErrnoException} */ (error).code !== "EEXIST") throw error;
      const owner = await readFile(lock, "utf8").catch(() => undefined);
      if (owner !== undefined && !isAlive(Number(owner))) await rm(lock, { force: true });
      else await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
  try {
    await work();
  } finally {
    for (const file of [lock, own]) await rm(file, { force: true });
  }
};

/**
 * Builds the targets that have changed, and returns their names.
 * @param {Record<string, Target>} all
 * @param {"production" | "development"} edition  of React, which reads the environment
 */
const buildChanged = async (all, edition) => {
  if (findChanged(all).length === 0) return [];
  /** @type {string[]} */
  const built = [];
  for (const folder of ["stamps", "simnet"]) await mkdir(at(`build/${folder}`), { recursive: true });
  await withBuildLock(async () => {
    const { createBundler } = await import("./bundle.mjs");
    const { NODE_ENV } = process.env;
    process.env.NODE_ENV = edition;
    /** @param {ReturnType<typeof findChanged>[number]} target */
    const build = async ({ name, reads, stamp, build }) => {
      await build(createBundler(checkReads(reads)));
      await writeFile(stampFile(name), stamp);
      built.push(name);
    };
    const results = await Promise.allSettled(findChanged(all).map(build));
    if (NODE_ENV === undefined) delete process.env.NODE_ENV;
    else process.env.NODE_ENV = NODE_ENV;
    for (const result of results) if (result.status === "rejected") throw result.reason;
  });
  return built;
};

/** Builds what has changed; returns the names of the targets built. */
export const buildAll = async () => {
  await Promise.all([generate(), drawPictures()]);
  return buildChanged(targets, "production");
};

/**
 * Builds the application with React's development version, which logs warnings about mistakes to the console. Returns
 * its folder.
 */
export const buildForDevelopers = async () => {
  await buildAll();
  /** @type {Target} */
  const application = {
    reads: ["app", "proto"],
    build: async ({ page }) => {
      await cp(at("build/app"), at("build/app-development"), { recursive: true });
      await page("app/index.html", "app-development/dist/app.html");
    },
  };
  await buildChanged({ "application for developers": application }, "development");
  return at("build/app-development");
};

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const names = await buildAll();
  console.log(names.length > 0 ? `Built: ${names.join(", ")}` : "Nothing changed since the last build");
}
