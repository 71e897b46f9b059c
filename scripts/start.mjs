/**
 * `npm start`: installs and builds what is missing, then opens the application. Arguments after `--` are passed to the
 * application. It runs on Electron if the binary is installed or can be downloaded, otherwise on `shell/` with an
 * installed Chromium.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { ensureChromium, MissingProgram } from "./chromium.mjs";
import { installPackages } from "./packages.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const folder = process.env.QUELMONT_FOLDER ?? join(root, "build/app");

const hasDisplay = process.platform !== "linux" || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
const headless = process.env.QUELMONT_HEADLESS === "1" || !hasDisplay;

const RETRY_MS = 24 * 60 * 60 * 1000;

/** Whether the download of this version failed not long ago. @param {string} record @param {string} version */
const hasFailed = (record, version) =>
  existsSync(record) && readFileSync(record, "utf8") === version && Date.now() - statSync(record).mtimeMs < RETRY_MS;

/**
 * Returns the path of Electron's binary, which is downloaded if it is missing; undefined if that fails. After a failure,
 * the next attempt is a day later. Like Electron's own package, it takes another folder from the environment.
 */
const findElectron = () => {
  const other = process.env.ELECTRON_OVERRIDE_DIST_PATH;
  if (other) return join(other, "electron");
  const own = join(root, "node_modules/electron");
  const { version } = JSON.parse(readFileSync(join(own, "package.json"), "utf8"));
  const failure = join(root, "node_modules/.electron-failed");
  if (!existsSync(join(own, "path.txt")) && !hasFailed(failure, version)) {
    try {
      execFileSync(process.execPath, [join(own, "install.js")], { stdio: "ignore", timeout: 120_000 });
    } catch {
      writeFileSync(failure, version);
      console.log("Electron's binary can't be fetched here: Quelmont runs on Chromium.");
    }
  }
  if (!existsSync(join(own, "path.txt"))) return undefined;
  return join(own, "dist", readFileSync(join(own, "path.txt"), "utf8"));
};

/** If a signal ends Electron within this time, it has not opened a window, for example because its sandbox is refused. */
const START_MS = 10_000;

/**
 * Runs Electron, and exits with it. Returns only if Electron can't start on this system.
 * @param {string} program @param {string[]} switches  Electron's own @param {string[]} args  the application's
 */
const runElectron = async (program, switches, args) => {
  // like Chromium, Electron refuses to start as root with its sandbox enabled
  const env = process.getuid?.() === 0 ? { ...process.env, ELECTRON_DISABLE_SANDBOX: "1" } : process.env;
  // without `--`, Electron would read some of the application's arguments, and pass others to Node
  const child = spawn(program, [...switches, folder, "--", ...args], { stdio: "inherit", env });
  let isStopping = false;
  /** @param {NodeJS.Signals} signal */
  const stop = (signal) => {
    isStopping = true;
    child.kill(signal);
  };
  const signals = /** @type {const} */ (["SIGINT", "SIGTERM", "SIGHUP"]);
  for (const signal of signals) process.on(signal, stop);
  if (process.env.npm_lifecycle_event === "start") {
    onParentGone(() => {
      if (!isStopping) stop("SIGTERM");
    });
  }
  const start = Date.now();
  const [code, cause] = await once(child, "exit").catch((error) => [null, error.code]);
  if (code !== null || isStopping || Date.now() - start > START_MS) process.exit(code ?? 1);
  for (const signal of signals) process.off(signal, stop);
  console.log(`Electron can't start here (${cause}): Quelmont runs on Chromium.`);
};

/** @param {string[]} given @param {string[]} [prepared]  the arguments, if the local network already runs */
const runShell = async (given, prepared) => {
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
  const args = prepared ?? (await withNetwork(given));
  const devices = args === given ? {} : { openUsbPort: () => openUsbPort(args) };
  await shell.runApplication({ ...options, ...devices, args }, await head);
  if (process.env.npm_lifecycle_event === "start") endWithNpm();
};

/** Tests build once before they start any application. */
const build = async () => {
  if (process.env.QUELMONT_BUILT === "1") return [];
  const { buildAll } = await import("./build.mjs");
  const built = await buildAll();
  if (built.length > 0) console.log(`Built: ${built.join(", ")}`);
  return built;
};

/**
 * npm passes a signal only to the shell that runs this script, and most shells exit without passing it on: the
 * application would go on without its terminal. If the whole process group got the signal, the application has used up
 * one of its listeners, and a second signal would end it before it has closed the wallet.
 */
const endWithNpm = () =>
  onParentGone(() => {
    const isAsked = ["SIGINT", "SIGTERM", "SIGHUP"].some((signal) => process.listenerCount(signal) === 0);
    if (!isAsked) process.kill(process.pid, "SIGTERM");
  });

/** @param {() => void} react */
const onParentGone = (react) => {
  const parent = process.ppid;
  const watch = setInterval(() => {
    if (process.ppid === parent) return;
    clearInterval(watch);
    react();
  }, 500);
  watch.unref();
};

try {
  installPackages();
  // Electron needs a display
  const electron = headless && !process.env.ELECTRON_OVERRIDE_DIST_PATH ? undefined : findElectron();
  const given = process.argv.slice(2);
  /** @type {string[] | undefined} */
  let args;
  if (electron) {
    await build();
    const { electronSwitches, withNetwork } = await import("./network.mjs");
    args = await withNetwork(given);
    await runElectron(electron, args === given ? [] : electronSwitches(), args);
  }
  await runShell(given, args);
} catch (error) {
  // an error that the user can fix is shown in one line; a bug with its stack trace
  console.error(error instanceof MissingProgram ? error.message : error);
  process.exit(1);
}
