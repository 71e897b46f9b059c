/**
 * `npm start`: installs and builds what is missing, then opens the application. Arguments after `--` are passed to the
 * application. It runs on Electron if the binary is installed or can be downloaded, otherwise on `shell/` with an
 * installed Chromium.
 */
import { execFileSync, spawn } from "node:child_process";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { ensureChromium, MissingProgram } from "./chromium.mjs";
import { installPackages } from "./packages.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const folder = process.env.QUELMONT_FOLDER ?? join(root, "build/app");

const hasDisplay = process.platform !== "linux" || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
const headless = process.env.QUELMONT_HEADLESS === "1" || !hasDisplay;

/** Returns the path of Electron's binary, which is downloaded once for each version; undefined if that fails. */
const findElectron = () => {
  const own = join(root, "node_modules/electron");
  const { version } = JSON.parse(readFileSync(join(own, "package.json"), "utf8"));
  const tried = join(root, "node_modules/.electron-tried");
  if (!existsSync(join(own, "path.txt")) && (!existsSync(tried) || readFileSync(tried, "utf8") !== version)) {
    writeFileSync(tried, version);
    try {
      execFileSync(process.execPath, [join(own, "install.js")], { stdio: "ignore", timeout: 120_000 });
    } catch {
      console.log("Electron's binary can't be fetched here: Quelmont runs on Chromium.");
    }
  }
  if (!existsSync(join(own, "path.txt"))) return undefined;
  return join(own, "dist", readFileSync(join(own, "path.txt"), "utf8"));
};

/** @param {string} program @param {string[]} args */
const runElectron = (program, args) => {
  // like Chromium, Electron refuses to start as root with its sandbox enabled
  const env = process.getuid?.() === 0 ? { ...process.env, ELECTRON_DISABLE_SANDBOX: "1" } : process.env;
  const child = spawn(program, [folder, ...args], { stdio: "inherit", env });
  for (const signal of /** @type {const} */ (["SIGINT", "SIGTERM", "SIGHUP"]))
    process.on(signal, () => child.kill(signal));
  child.on("exit", (code) => process.exit(code ?? 1));
};

/** @param {string[]} given */
const runShell = async (given) => {
  if (!hasDisplay) console.log("There is no display: Quelmont runs without a window.");
  const inspectable = process.env.QUELMONT_INSPECT === "1";
  const options = { folder, args: given, chromium: ensureChromium(), headless, inspectable };
  const program = join(root, "build/shell/main.js");

  // Chromium takes longer to start than the check of the build, so both run in parallel
  let shell = existsSync(program) ? await import(pathToFileURL(program).href) : undefined;
  let head = shell?.openHead(options);
  const built = await build();
  if (!shell || built.some((name) => name.startsWith("desktop shell"))) {
    await (await head)?.close();
    shell = await import(`${pathToFileURL(program).href}?${Date.now()}`);
    head = shell.openHead(options);
  }
  const { openUsbPort, withNetwork } = await import("./network.mjs");
  const args = await withNetwork(given);
  const devices = args === given ? {} : { openUsbPort: () => openUsbPort(args) };
  await shell.runApplication({ ...options, ...devices, args }, await head);
};

/** Tests build once before they start any application. */
const build = async () => {
  if (process.env.QUELMONT_BUILT === "1") return [];
  const { buildAll } = await import("./build.mjs");
  const built = await buildAll();
  if (built.length > 0) console.log(`Built: ${built.join(", ")}`);
  return built;
};

try {
  installPackages();
  // Electron needs a display
  const electron = headless ? undefined : findElectron();
  if (electron) {
    await build();
    const { withNetwork } = await import("./network.mjs");
    runElectron(electron, await withNetwork(process.argv.slice(2), { onElectron: true }));
  } else await runShell(process.argv.slice(2));
} catch (error) {
  // an error that the user can fix is shown in one line; a bug with its stack trace
  console.error(error instanceof MissingProgram ? error.message : error);
  process.exit(1);
}
