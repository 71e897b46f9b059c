// Runs the benchmarks: every test/bench/*.ts, or only those named after `npm run bench --`. Each is a separate program
// that measures two things in one run and prints lines like "what: ratio", with `printRatio` of test/speed.ts. Absolute
// times depend more on the machine than on the code, so none are printed. To add a benchmark, add a file.
import "./environment.mjs";
import { spawnSync } from "node:child_process";
import { readdirSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build } from "vite";
import { prepareElectron } from "./electron.mjs";
import { generate } from "./generate.mjs";

const root = fileURLToPath(new URL("..", import.meta.url));
const folder = join(root, "test/bench");
const built = join(root, "build/bench");

const found = readdirSync(folder).flatMap((file) => (file.endsWith(".ts") ? [file.slice(0, -3)] : []));
const named = process.argv.slice(2);
const unknown = named.filter((name) => !found.includes(name));
if (unknown.length > 0) {
  console.error(`No benchmark named ${unknown.join(", ")}. There are: ${found.join(", ")}`);
  process.exit(2);
}

await prepareElectron();
await generate();
for (const name of named.length > 0 ? named : found) {
  await build({
    configFile: false,
    root,
    logLevel: "warn",
    build: {
      ssr: join(folder, `${name}.ts`),
      outDir: join(built, name),
      minify: false,
      target: "node20",
      // these find files by their own place
      rolldownOptions: { external: (id) => id.startsWith(join(root, "scripts")), makeAbsoluteExternalsRelative: false },
    },
  });
  console.log(`\n${name}`);
  const { status } = spawnSync(process.execPath, [join(built, name, `${name}.js`)], { cwd: root, stdio: "inherit" });
  if (status !== 0) process.exitCode = 1;
}
