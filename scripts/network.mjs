/**
 * The simulated local network: daemons, public services and an exchange, for anyone without the real ones. Its programs
 * are built with the application; its state is stored in `.quelmont-simnet` in the user's home.
 */
import { spawn } from "node:child_process";
import { createHash, X509Certificate } from "node:crypto";
import { once } from "node:events";
import { existsSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { dirname, join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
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
  // detached from the terminal: its Ctrl+C would end the services before the application has closed the wallet
  const services = spawn(join(programs, "services"), { stdio: ["ignore", "pipe", "inherit"], detached: true });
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
 * Whether the arguments name real daemons. Otherwise the application runs on the local network, whose coins are
 * worthless.
 * @param {string[]} args
 */
export const usesRealDaemons = (args) => has(args, "--custombinpath");

/** @param {string[]} args @param {string[]} names */
const has = (args, ...names) => args.some((arg) => names.some((name) => arg === name || arg.startsWith(`${name}=`)));

/**
 * Uses the local network unless the arguments name real daemons. Sets this process's environment, and returns the
 * arguments for Electron and those for the application.
 * @param {string[]} given
 * @returns {Promise<{ switches: string[], args: string[] }>}
 */
export const joinNetwork = async (given) => {
  if (usesRealDaemons(given) || has(given, "--help", "-h", "--version", "-v")) return { switches: [], args: given };
  const network = has(given, "--mainnet")
    ? "a local imitation of the main network, with worthless coins"
    : "the local test network";
  console.log(`Using ${network}, which comes with Quelmont; --custombinpath=FOLDER names real daemons.`);
  if (!existsSync(exchangeLibrary)) console.log("There is no C compiler: Quelmont runs without the exchange.");
  const { port, certificate } = await startServices();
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
  const key = new X509Certificate(certificate).publicKey.export({ type: "spki", format: "der" });
  return {
    switches: [
      // trusts the services' certificate
      `--ignore-certificate-errors-spki-list=${createHash("sha256").update(key).digest("base64")}`,
      "--require",
      join(root, "simnet/ledger/electron.cjs"),
    ],
    args: [...given, `--custombinpath=${programs}`, ...(has(given, "--testnet", "--mainnet") ? [] : ["--testnet"])],
  };
};
