/** Bundles programs and pages into `build/`. Imported only when there is something to build, because Vite loads slowly. */
import { dirname, join, parse } from "node:path";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { build } from "vite";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const at = (/** @type {string} */ path) => join(root, path);

/** On a busy machine the bundler would warn that its own plugins are slow. */
const checks = { bundlerTimings: false };

/**
 * For tree shaking: only the entries and styles have side effects when they are loaded, so other unused modules can be
 * left out.
 */
const idleModules = { test: /\/app\/(?!index\/index|confirmation\/)[^?]*\.tsx?$/, sideEffects: false };

/**
 * Splits the page's first script into several chunks, which are parsed in parallel. `react-select` throws an error while
 * it loads, after which its whole chunk is parsed again, so it gets its own.
 */
const startGroups = [
  { name: "select", test: /node_modules\/(react-select|@emotion|stylis)\// },
  { name: "react", test: /node_modules\/(react|react-dom|scheduler)\// },
  { name: "libraries", test: /node_modules\// },
  { name: "start" },
].map((group) => ({ ...group, tags: [/** @type {const} */ ("$initial")] }));

/**
 * Escapes all characters that are not ASCII: a single one would double the script's size in memory, and the time to
 * decode it.
 * @type {import("vite").Plugin}
 */
const writeAscii = {
  name: "write ASCII",
  generateBundle: {
    order: "post",
    handler: (_options, bundle) => {
      for (const file of Object.values(bundle)) {
        if (file.type !== "chunk") continue;
        file.code = file.code.replace(
          /[\u0080-\uffff]/g,
          (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`,
        );
      }
    },
  },
};

const lazySchemas = at("proto/lazySchemas.ts");

/**
 * Replaces the library of the generated schemas by the one that reads them at the first call.
 * @type {import("vite").Plugin}
 */
const readSchemasLate = {
  name: "read schemas late",
  enforce: "pre",
  resolveId: {
    filter: { id: /^@bufbuild\/protobuf\/codegenv2$/ },
    handler: (_id, importer) => (importer === lazySchemas ? undefined : lazySchemas),
  },
};

/** @param {string} name  of the page's file @returns {import("vite").Plugin} */
const writePage = (name) => ({
  name: "write the page",
  // the script blocks rendering, so that the first frame already has the right theme
  transformIndexHtml: {
    order: "post",
    handler: (html) => html.replaceAll('<script type="module"', '$& blocking="render"'),
  },
  generateBundle: {
    order: "post",
    handler: (_options, bundle) => {
      const page = bundle["index.html"];
      if (page) page.fileName = `${name}.html`;
    },
  },
});

/** @param {import("vite").Plugin} plugin  used for every bundle */
export const createBundler = (plugin) => {
  const options = {
    configFile: /** @type {const} */ (false),
    publicDir: /** @type {const} */ (false),
    logLevel: /** @type {const} */ ("warn"),
    plugins: [plugin, writeAscii],
  };
  const buildOptions = {
    emptyOutDir: false,
    reportCompressedSize: false,
    chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
  };

  /**
   * Bundles programs for Node and Electron.
   * @param {Record<string, string>} entries  source files by the names of the results
   * @param {string} into  a folder in `build/`
   * @param {import("vite").Rolldown.OutputOptions} output
   */
  const programs = (entries, into, output) =>
    build({
      ...options,
      plugins: [...options.plugins, readSchemasLate],
      root,
      // without its PNG encoder
      resolve: { alias: [{ find: /^qrcode$/, replacement: "qrcode/lib/browser.js" }] },
      ssr: { noExternal: true, external: ["electron", "koffi"] },
      define: output.format === "cjs" ? { "import.meta.dirname": "__dirname" } : {},
      build: {
        ...buildOptions,
        outDir: at(`build/${into}`),
        ssr: true,
        target: "node20",
        minify: false,
        rolldownOptions: {
          checks,
          input: entries,
          experimental: { importDefer: true },
          // Electron would parse the libraries' documentation at every start
          output: { entryFileNames: "[name].js", comments: { jsdoc: false }, ...output },
        },
      },
    });

  /** @param {string} entry @param {string} into  the place of the HTML file in `build/` */
  const page = (entry, into) => {
    const { dir, name } = parse(into);
    return build({
      ...options,
      root: dirname(at(entry)),
      base: "./",
      plugins: [plugin, react(), writePage(name), writeAscii],
      build: {
        ...buildOptions,
        outDir: at(`build/${dir}`),
        target: "chrome130",
        modulePreload: { polyfill: false },
        rolldownOptions: {
          checks,
          treeshake: { moduleSideEffects: [idleModules] },
          input: { [name]: at(entry) },
          output: {
            entryFileNames: "[name].js",
            chunkFileNames: `${name}-[name].js`,
            assetFileNames: `${name}-[name][extname]`,
            codeSplitting: { includeDependenciesRecursively: false, groups: startGroups },
          },
        },
      },
    });
  };
  return { programs, page };
};
