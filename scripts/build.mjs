/**
 * Builds the application into `build/`. A target whose inputs have not changed since its last build is skipped, so
 * calling this before every start takes a few milliseconds. The inputs are the modules that the bundler read, and the
 * other files that they reference.
 *
 * A target without an entry file is skipped. `buildAll` may run in several processes at once: the builds are queued.
 */
import { execFile } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { chmod, cp, mkdir, readdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { basename, dirname, join, posix, relative } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { compileLibrary, findCompiler } from "./compiler.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const at = (/** @type {string[]} */ ...names) => join(root, ...names);

/**
 * @typedef {object} Target
 * @property {string} name
 * @property {string[]} entries  files to start from; those that don't exist are left out
 * @property {string} into       the folder in `build/`
 * @property {"program" | "module" | "script" | "page" | "library" | "copy"} kind
 *   program: CommonJS for Node, for the main process and preload scripts; module: the same as an ES module;
 *   script: one that runs in a page at once; page: HTML with its scripts and styles; library: compiled from C;
 *   copy: as it is
 * @property {Record<string, string>} [names]  names of the results that differ from the entries' own
 */

/** @returns {Target[]} */
const targets = () => [
  {
    name: "main process",
    kind: "program",
    entries: ["app/main.development.ts"],
    names: { "main.development": "main" },
    into: "app",
  },
  {
    name: "bridge",
    kind: "program",
    entries: ["app/wallet/preload.ts"],
    into: "app",
  },
  {
    name: "confirmation bridge",
    kind: "program",
    entries: ["app/confirmation/preload.ts"],
    names: { preload: "confirmation-preload" },
    into: "app",
  },
  {
    name: "wallet page",
    kind: "page",
    entries: ["app/index.html"],
    names: { index: "app" },
    into: "app/dist",
  },
  {
    name: "confirmation view",
    kind: "page",
    entries: ["app/confirmation/index.html"],
    names: { index: "confirmation-dialog" },
    into: "app/dist",
  },
  { name: "static pages", kind: "copy", entries: ["app/staticPages"], into: "app" },
  { name: "translations", kind: "copy", entries: ["app/i18n/locales/tables"], into: "app" },
  {
    name: "icons",
    kind: "copy",
    entries: ["app/icon.png", "app/ruzazi.png"],
    into: "app",
  },
  {
    name: "desktop shell",
    kind: "module",
    entries: ["shell/main.ts", "shell/worker.ts"],
    into: "shell",
  },
  {
    name: "desktop shell's scripts in pages",
    kind: "script",
    entries: ["shell/page/guest.ts", "shell/page/published.ts"],
    into: "shell",
  },
  {
    name: "desktop shell's frame",
    kind: "page",
    entries: ["shell/frame/index.html"],
    names: { index: "frame" },
    into: "shell",
  },
  {
    name: "local network",
    kind: "module",
    entries: listed("simnet/bin", /\.ts$/),
    into: "simnet",
  },
  {
    name: "local network's USB device",
    kind: "module",
    entries: ["simnet/ledger/usb.ts"],
    into: "simnet",
  },
  {
    name: "local network's exchange page",
    kind: "page",
    entries: ["simnet/tradec/site/index.html"],
    into: "simnet/site",
  },
  {
    name: "local network's exchange library",
    kind: "library",
    // without a compiler the application runs without the exchange
    entries: findCompiler() ? ["simnet/tradec/libtradec.c"] : [],
    into: "simnet",
  },
];

/** @param {string} folder @param {RegExp} pattern */
const listed = (folder, pattern) =>
  existsSync(at(folder))
    ? readdirSync(at(folder))
        .filter((name) => pattern.test(name) && !name.includes(".test."))
        .map((name) => `${folder}/${name}`)
    : [];

/** @typedef {Map<string, string[]>} Traces  cache of the files in each folder */

/**
 * One line for every file below a path: its name, size and time of change. Synchronous, because that is several times
 * faster for many small requests.
 * @param {string} path
 * @param {Traces} known
 * @returns {string[]}
 */
const tracesOf = (path, known) => {
  const before = known.get(path);
  if (before) return before;
  const found = statSync(at(path), { throwIfNoEntry: false });
  let lines = /** @type {string[]} */ ([]);
  if (found?.isDirectory()) lines = readdirSync(at(path)).flatMap((name) => tracesOf(`${path}/${name}`, known));
  else if (found && !/\.test\.tsx?$/.test(path)) lines = [`${path} ${found.size} ${found.mtimeMs}`];
  known.set(path, lines);
  return lines;
};

/** @param {string[]} paths @param {Traces} known */
const stampOf = (paths, known) => {
  const lines = [...paths, "package.json", "package-lock.json", "tsconfig.json", "scripts/build.mjs"].flatMap((path) =>
    tracesOf(path, known),
  );
  return createHash("sha256").update(lines.join("\n")).digest("hex");
};

/**
 * Images, styles and folders that a module references without importing them, as in `new URL("./a.svg",
 * import.meta.url)`, `url(./a.woff2)`, `@import "./a.css"` and `import.meta.glob("./*.json")`.
 * @param {string} file
 */
const namedIn = (file) => {
  if (!/\.(tsx?|mjs|css|html)$/.test(file)) return [];
  const paths = readFileSync(at(file), "utf8").matchAll(/["'(](\.\.?\/[^"'()?\n]+)/g);
  // a pattern counts as its folder; a missing file is an input too, since it may be created later. A path such as
  // "../.." names a folder above the module, which would include the build's own results.
  const named = Array.from(paths, ([, path = ""]) => path)
    .filter((path) => !/^[./]+$/.test(path))
    .map((path) => posix.join(posix.dirname(file), path.replace(/\/[^/]*[*{].*/, "")));
  return named.filter((path) => !/\.(tsx?|mjs)$/.test(path));
};

/**
 * Records the files that a build reads, for its next stamp. For packages, the lock file is enough.
 * @param {Set<string>} inputs
 * @returns {import("vite").Plugin}
 */
export const recordInputs = (inputs) => ({
  name: "record inputs",
  buildEnd() {
    for (const id of this.getModuleIds()) {
      const file = relative(root, id.replace(/\?.*/, "")).replaceAll("\\", "/");
      if (!/^\.\.|node_modules|\0/.test(file) && existsSync(at(file))) inputs.add(file);
    }
    for (const file of inputs) for (const named of namedIn(file)) inputs.add(named);
  },
});

/** @typedef {{ stamp: string, inputs?: string[] }} Build  the last build of a target, or of generated sources */

const stamps = at("build/stamps.json");
/** @returns {Promise<Record<string, Build>>} */
const readStamps = async () =>
  JSON.parse(
    await readFile(stamps, "utf8").catch((/** @type {NodeJS.ErrnoException} */ error) => {
      if (error.code === "ENOENT") return "{}";
      throw error;
    }),
  );

/**
 * Replaces the stamps atomically, since other processes may read them at any moment.
 * @param {Record<string, Build>} news
 */
const writeStamps = async (news) => {
  await writeFile(`${stamps}.new`, JSON.stringify({ ...(await readStamps()), ...news }));
  await rename(`${stamps}.new`, stamps);
};

/** The targets that were never built, or whose inputs differ from those of the last build. */
const changed = async () => {
  const last = await readStamps();
  const known = /** @type {Traces} */ (new Map());
  return targets()
    .map((target) => ({ ...target, entries: target.entries.filter((entry) => existsSync(at(entry))) }))
    .filter(({ entries }) => entries.length > 0)
    .filter(({ name, entries }) => {
      const { inputs, stamp } = last[name] ?? {};
      return !inputs || stamp !== stampOf([...entries, ...inputs], known);
    });
};

/**
 * For tree shaking: only the entries and styles have side effects when they are loaded, so other unused modules can be
 * left out.
 */
const idleModules = { test: /\/app\/(?!index\/index|confirmation\/)[^?]*\.tsx?$/, sideEffects: false };

/**
 * Splits the page's first script into several chunks, which Chromium parses in parallel. `react-select` throws an error
 * while it loads, after which Chromium parses its whole chunk again, so it gets its own.
 */
const startGroups = [
  { name: "select", test: /node_modules\/(react-select|@emotion|stylis)\// },
  { name: "react", test: /node_modules\/(react|react-dom|scheduler)\// },
  { name: "libraries", test: /node_modules\// },
  { name: "start" },
].map((group) => ({ ...group, tags: [/** @type {const} */ ("$initial")] }));

/**
 * Makes a page's script block rendering, so that the first frame already has the right theme.
 * @type {import("vite").Plugin}
 */
const paintOnceDrawn = {
  name: "paint once drawn",
  transformIndexHtml: {
    order: "post",
    handler: (html) => html.replaceAll('<script type="module"', '$& blocking="render"'),
  },
};

/** On a busy machine the bundler would warn that its own plugins are slow. */
const checks = { bundlerTimings: false };

/**
 * Options of Vite for one entry.
 * @param {Target} target @param {string} entry @param {string} outDir @returns {Promise<import("vite").InlineConfig>}
 */
const optionsFor = async (target, entry, outDir) => {
  const name = basename(entry).replace(/\.[^.]+$/, "");
  const called = target.names?.[name] ?? name;
  const build = {
    outDir,
    emptyOutDir: false,
    reportCompressedSize: false,
    chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
  };
  if (target.kind === "page") {
    const { default: react } = await import("@vitejs/plugin-react");
    return {
      configFile: false,
      root: dirname(at(entry)),
      logLevel: "warn",
      publicDir: false,
      base: "./",
      plugins: [react(), paintOnceDrawn],
      build: {
        ...build,
        target: "chrome130",
        modulePreload: { polyfill: false },
        rolldownOptions: {
          checks,
          treeshake: { moduleSideEffects: [idleModules] },
          input: { [called]: at(entry) },
          output: {
            entryFileNames: "[name].js",
            chunkFileNames: `${called}-[name].js`,
            assetFileNames: `${called}-[name][extname]`,
            codeSplitting: { includeDependenciesRecursively: false, groups: startGroups },
          },
        },
      },
    };
  }
  if (target.kind === "script") {
    const output = { format: /** @type {const} */ ("iife"), entryFileNames: `${called}.js`, codeSplitting: false };
    const rolldownOptions = { checks, input: at(entry), output };
    return {
      configFile: false,
      root,
      logLevel: "warn",
      publicDir: false,
      build: { ...build, target: "chrome130", modulePreload: false, rolldownOptions },
    };
  }
  const isModule = target.kind === "module";
  return {
    configFile: false,
    root,
    logLevel: "warn",
    publicDir: false,
    // without its PNG encoder
    resolve: { alias: [{ find: /^qrcode$/, replacement: "qrcode/lib/browser.js" }] },
    ssr: { noExternal: true, external: ["electron", "koffi", "proxy-agent"] },
    define: isModule ? {} : { "import.meta.dirname": "__dirname", "import.meta.filename": "__filename" },
    build: {
      ...build,
      ssr: at(entry),
      target: "node20",
      minify: false,
      rolldownOptions: {
        checks,
        output: {
          format: isModule ? "es" : "cjs",
          entryFileNames: `${called}.js`,
          chunkFileNames: `${called}-[name].js`,
          // what the bridge loads later, Chromium need not read before the page
          codeSplitting: called === "preload",
        },
      },
    },
  };
};

/**
 * Moves the files of a finished build to their final folder, pages last, so that a running application never reads an
 * incomplete file.
 * @param {string} from
 * @param {string} to
 */
const putInPlace = async (from, to) => {
  const files = (await readdir(from, { recursive: true, withFileTypes: true })).filter((file) => file.isFile());
  files.sort((a, b) => Number(a.name.endsWith(".html")) - Number(b.name.endsWith(".html")));
  for (const file of files) {
    const place = join(to, relative(from, join(file.parentPath, file.name)));
    await mkdir(dirname(place), { recursive: true });
    await rename(join(file.parentPath, file.name), place);
  }
};

/**
 * Creates executables with the real programs' names, so that the application starts the simulated ones in the same way.
 * @param {string} entry
 * @param {string} staging
 */
const writeLauncher = async (entry, staging) => {
  const name = basename(entry, ".ts");
  const file = join(staging, name);
  await writeFile(file, `#!/bin/sh\nexec node "$(dirname "$0")/${name}.js" "$@"\n`);
  await chmod(file, 0o755);
};

/** @param {Target} target @returns {Promise<Build>} */
const buildTarget = async (target) => {
  const startedAt = Date.now();
  const inputs = /** @type {Set<string>} */ (new Set());
  const staging = at("build/staging", target.name.replaceAll(" ", "-"));
  await rm(staging, { recursive: true, force: true });
  await mkdir(staging, { recursive: true });
  if (target.kind === "copy") {
    await Promise.all(
      target.entries.map((entry) => cp(at(entry), join(staging, basename(entry)), { recursive: true })),
    );
  } else if (target.kind === "library") {
    for (const entry of target.entries) compileLibrary(at(entry), join(staging, `${basename(entry, ".c")}.so`));
  } else {
    const { build } = await import("vite");
    for (const entry of target.entries) {
      const options = await optionsFor(target, entry, staging);
      await build({ ...options, plugins: [options.plugins, recordInputs(inputs)] });
      const page = target.kind === "page" && target.names?.[basename(entry, ".html")];
      if (page) await rename(join(staging, basename(entry)), join(staging, `${page}.html`));
      if (entry.startsWith("simnet/bin/")) await writeLauncher(entry, staging);
    }
  }
  await putInPlace(staging, at("build", target.into));
  const traces = /** @type {Traces} */ (new Map());
  const stamp = stampOf([...target.entries, ...inputs], traces);
  const wasEdited = [...traces.values()].flat().some((trace) => {
    const changedAt = Number(trace.slice(trace.lastIndexOf(" ")));
    return changedAt >= startedAt && changedAt <= Date.now();
  });
  // without a stamp, the next build reads a file that was edited during this one
  return { inputs: [...inputs], stamp: wasEdited ? "" : stamp };
};

/** The built application has a `package.json` of its own, from which Electron reads its name and version. */
const writePackage = async () => {
  const { name, productName, version } = JSON.parse(await readFile(at("package.json"), "utf8"));
  await mkdir(at("build/app"), { recursive: true });
  await writeFile(
    at("build/app/package.json"),
    `${JSON.stringify({ name, productName, version, type: "commonjs", main: "main.js" }, null, 2)}\n`,
  );
};

const lock = at("build/lock");
const isAlive = (/** @type {number} */ pid) => {
  try {
    process.kill(pid, 0);
    return true;
  } catch {
    return false;
  }
};

/**
 * Queues the builds, since two at once would mix their files.
 * @template T
 * @param {() => Promise<T>} work
 * @returns {Promise<T>}
 */
const enqueue = async (work) => {
  await mkdir(at("build"), { recursive: true });
  for (;;) {
    try {
      await writeFile(lock, String(process.pid), { flag: "wx" });
      break;
    } catch (error) {
      if (/** @type {NodeJS.ErrnoException} */ (error).code !== "EEXIST") throw error;
      const owner = Number(await readFile(lock, "utf8").catch(() => ""));
      if (owner && !isAlive(owner)) await rm(lock, { force: true });
      else await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }
  try {
    return await work();
  } finally {
    await rm(lock, { force: true });
  }
};

/**
 * Generated sources, each with its script. They are not committed, and built first because everything else may import
 * them.
 */
const generated = [
  { name: "schemas", script: "scripts/generate.mjs", reads: ["proto"], makes: "proto/gen" },
  { name: "pictures", script: "scripts/pictures.mjs", reads: ["scripts/pictures"], makes: "app/style/pictures" },
];

/** The generated sources that are missing or outdated, with their new stamps. */
const outdated = async () => {
  const last = await readStamps();
  return generated
    .filter(({ script }) => existsSync(at(script)))
    .map((source) => {
      const known = /** @type {Traces} */ (new Map([[source.makes, []]]));
      return { ...source, stamp: stampOf([...source.reads, source.script], known) };
    })
    .filter(({ name, makes, stamp }) => last[name]?.stamp !== stamp || !existsSync(at(makes)));
};

const run = promisify(execFile);
const generate = async () => {
  const due = await outdated();
  await Promise.all(due.map(({ script }) => run(process.execPath, [at(script)], { cwd: root })));
  if (due.length > 0) await writeStamps(Object.fromEntries(due.map(({ name, stamp }) => [name, { stamp }])));
};

/** @template T @param {"production" | "development"} edition @param {() => Promise<T>} work */
const inEdition = async (edition, work) => {
  const { NODE_ENV } = process.env;
  process.env.NODE_ENV = edition;
  try {
    return await work();
  } finally {
    if (NODE_ENV === undefined) delete process.env.NODE_ENV;
    else process.env.NODE_ENV = NODE_ENV;
  }
};

/** Builds what has changed; returns the names of the targets built. */
export const buildAll = async () => {
  if ((await outdated()).length === 0 && (await changed()).length === 0) return [];
  return enqueue(async () => {
    await generate();
    const due = await changed();
    await writePackage();
    // tests call this too, and must not leave a build with React's slower development version
    const results = await inEdition("production", () => Promise.allSettled(due.map(buildTarget)));
    const built = due.flatMap(({ name }, index) => {
      const result = results[index];
      return result?.status === "fulfilled" ? [{ name, build: result.value }] : [];
    });
    await writeStamps(Object.fromEntries(built.map(({ name, build }) => [name, build])));
    await rm(at("build/staging"), { recursive: true, force: true });
    const failed = results.find((result) => result.status === "rejected");
    if (failed) throw failed.reason;
    return built.map(({ name }) => name);
  });
};

/**
 * Builds the application with React's development version, which logs warnings about mistakes to the console. Returns
 * its folder, beside the usual one.
 */
export const buildForDevelopers = async () => {
  await buildAll();
  const name = "wallet page for developers";
  // the application allows requests to its own files by this URL prefix
  const folder = at("build/app-development");
  await enqueue(async () => {
    const last = await readStamps();
    const { stamp = "" } = last["wallet page"] ?? {};
    if (stamp && last[name]?.stamp === stamp) return;
    await cp(at("build/app"), folder, { recursive: true });
    const page = targets().find((target) => target.name === "wallet page");
    await inEdition("development", async () => page && buildTarget({ ...page, name, into: "app-development/dist" }));
    await rm(at("build/staging"), { recursive: true, force: true });
    await writeStamps({ [name]: { stamp } });
  });
  return folder;
};

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const names = await buildAll();
  console.log(names.length > 0 ? `Built: ${names.join(", ")}` : "Nothing changed since the last build");
}
