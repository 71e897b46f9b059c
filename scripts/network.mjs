/**
 * The simulated local network: daemons, public services and an exchange, for anyone without the real ones. Its programs
 * are built with the application; its state is stored in `.quelmont-simnet` in the user's home.
 */
import { spawn } from "node:child_process";
import { createHash, X509Certificate } from "node:crypto";
import { once } from "node:events";
import { existsSync, readFileSync } from "node:fs";
import { globalAgent } from "node:https";
import { homedir } from "node:os";
import { dirname, join } from "node:path";
import { createInterface } from "node:readline";
import { createSecureContext, rootCertificates } from "node:tls";
import { fileURLToPath, pathToFileURL } from "node:url";
import { environmentAt } from "../simnet/services/endpoints.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const programs = join(root, "build/simnet");

/**
 * The exchange is a C library, which is missing without a compiler. Only this path is set, so that the simulated
 * library never replaces a real one.
 */
const exchangeLibrary = join(programs, "libtradec.so");

const networkDirectory = () => process.env.QUELMONT_SIMNET || join(homedir(), ".quelmont-simnet");

/** The ports and certificate of the services, once they have run for the first time. */
const readPlace = () => {
  const file = join(networkDirectory(), "services.json");
  return existsSync(file) ? JSON.parse(readFileSync(file, "utf8")) : undefined;
};

/**
 * Starts the services, which end with this process. Waits for them only if their ports are not known yet, since the
 * application takes longer to start.
 * @returns {Promise<{ port: number, certificate: string }>}
 */
const startServices = async () => {
  const place = readPlace();
  const services = spawn(join(programs, "services"), { stdio: ["ignore", "pipe", "inherit"] });
  process.once("exit", () => services.kill());
  const lines = createInterface({ input: services.stdout });
  lines.on("line", (line) => line.includes("[ERR]") && console.error(line));
  if (!place) await Promise.race([once(lines, "line"), once(services, "exit")]);
  services.unref();
  /** @type {import("node:net").Socket} */ (services.stdout).unref();
  const found = place ?? readPlace();
  if (!found) throw new Error("The local network's services don't start.");
  return found;
};

/**
 * Makes this process trust the certificate. Loading the public certificate authorities takes a moment, so that happens
 * at the first request.
 * @param {string} certificate
 */
const trust = (certificate) => {
  /** @type {import("node:tls").SecureContext | undefined} */
  let context;
  Object.defineProperty(globalAgent.options, "secureContext", {
    enumerable: true,
    get: () => {
      context ??= createSecureContext({ ca: [...rootCertificates, certificate] });
      return context;
    },
  });
};

/** Make Electron's Chromium trust the services' certificate, and plug in the simulated Ledger. */
export const electronSwitches = () => {
  const key = new X509Certificate(readPlace().certificate).publicKey.export({ type: "spki", format: "der" });
  return [
    `--ignore-certificate-errors-spki-list=${createHash("sha256").update(key).digest("base64")}`,
    "--require",
    join(root, "simnet/ledger/electron.cjs"),
  ];
};

/**
 * Uses the local network unless the arguments name real daemons. Sets this process's environment, and returns the
 * application's arguments.
 * @param {string[]} given
 */
export const withNetwork = async (given) => {
  const has = (/** @type {string} */ name) => given.some((arg) => arg === name || arg.startsWith(`${name}=`));
  if (["--custombinpath", "--help", "-h", "--version", "-v"].some(has) || !existsSync(programs)) return given;
  const network = has("--mainnet")
    ? "a local imitation of the main network, with worthless coins"
    : "the local test network";
  console.log(`Using ${network}, which comes with Quelmont; --custombinpath=FOLDER names real daemons.`);
  if (!existsSync(exchangeLibrary)) console.log("There is no C compiler: Quelmont runs without the exchange.");
  const { port, certificate } = await startServices();
  trust(certificate);
  // variables that the user has set are kept
  Object.assign(process.env, {
    ...environmentAt(port),
    // separate data directories, so that the wallets and chain data of real daemons are not touched
    QUELMONT_HOME: join(networkDirectory(), "home"),
    QUELMONT_LIBTRADEC: exchangeLibrary,
    // the simulated Trezor needs no udev rules: any existing file satisfies the check for them
    QUELMONT_TREZOR_UDEV_RULES: programs,
    // any free port, so that two applications can run a Lightning node at the same time
    QUELMONT_ZERIRA_PORT: "0",
    ...process.env,
  });
  return [...given, `--custombinpath=${programs}`, ...(has("--testnet") || has("--mainnet") ? [] : ["--testnet"])];
};

/** The port of the simulated Ledger. @param {string[]} args  the application's */
export const openUsbPort = async (args) => {
  const { openPort } = await import(pathToFileURL(join(programs, "usb.js")).href);
  return openPort({ testnet: !args.some((arg) => arg.startsWith("--mainnet")) });
};
