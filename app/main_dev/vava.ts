/** The full node `vava`: its configuration file, its start, and the events that its output triggers in the page. */
import { existsSync, mkdirSync, rmSync } from "node:fs";
import path from "node:path";
import { getGlobalCfg } from "#app/config/index.ts";
import type { DaemonRpcCredentials, LaunchedDaemon, PageEvents, Recipient } from "#app/constants/channels.ts";
import { defaultNodePort, UPGD_RPC_TLS } from "#app/constants/config.ts";
import { findLinks, isForeign, makeFileBackup, readRegularFile, replaceFile } from "#app/helpers/files.ts";
import { changeIni, formatIni, type IniSection, parseIni } from "#app/helpers/ini.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import { findFreePort } from "./localPort.ts";
import { AddToVavaLog, CheckDaemonLogs, log } from "./logging.ts";
import { dropConnectionTo, setVavaRpcCredentials } from "./nodeConnection.ts";
import { getAppDataDirectory, getVavaPath, vavaCfg } from "./paths.ts";
import { findExecutable, getProgramOptions } from "./programOptions.ts";
import { createStopPipe } from "./programPipes.ts";
import { getProxyArgs } from "./proxySettings.ts";
import { sendToPage } from "./recipients.ts";
import { supervise, type Work } from "./supervise.ts";

type NodeConfig = LaunchedDaemon & {
  /** path of the certificate's private key */
  rpc_key: string;
  /** the directory whose `vava.conf` is used */
  configFile: string;
};

const SECTION = "Application Options";
const localHost = "127.0.0.1";

// Long, because a node that is writing its database must not be killed.
const timeoutMs = 5 * 60_000;

const readyMark = "New valid peer";

export const vava = supervise<LaunchedDaemon>("tavd");

const writeVavaConfig = (file: string, port: string) => {
  const entries: IniSection["entries"] = [
    ["rpcuser", makeRandomString(10)],
    ["rpcpass", makeRandomString(10)],
    ["rpclisten", `${localHost}:${port}`],
  ];
  mkdirSync(path.dirname(file), { recursive: true });
  replaceFile(file, formatIni([{ name: SECTION, entries }]), 0o600);
};

/**
 * Adds credentials to a configuration file without them, since the node would accept no connection. Other lines stay
 * unchanged.
 */
const completeVavaConfig = (file: string, port: string) => {
  const text = existsSync(file) ? readRegularFile(file).toString() : "";
  if (!text.trim()) return writeVavaConfig(file, port);
  const { rpc_user, rpc_pass } = readCredentials(text, port);
  if (rpc_user && rpc_pass) return;
  const sections = parseIni(text);
  const holdsOne = ({ entries }: IniSection) => entries.some(([key, value]) => /^rpc(user|pass)$/.test(key) && value);
  const { name } = sections.find(holdsOne) ?? { name: SECTION };
  const credentials = { rpcuser: rpc_user || makeRandomString(10), rpcpass: rpc_pass || makeRandomString(10) };
  replaceFile(file, changeIni(text, name, credentials), 0o600);
};

const readCredentials = (text: string, port: string) => {
  const found = { rpc_user: "", rpc_pass: "", rpc_host: localHost, rpc_port: port };
  const [topLevel, ...sections] = parseIni(text);
  const take = ({ entries }: IniSection) => {
    for (const [key, value] of entries) {
      if (key === "rpcuser") found.rpc_user = value;
      if (key === "rpcpass") found.rpc_pass = value;
      if (key === "rpclisten" && value.includes(":")) [found.rpc_host, found.rpc_port] = value.split(":");
    }
  };
  take(topLevel);
  for (const section of sections) {
    if (!found.rpc_user && !found.rpc_pass) take(section);
  }
  return found;
};

/** Another user could put files into his directory that lead to a node of his choice. */
const requireOwnFiles = (directory: string) => {
  const foreign = [".", "vava.conf", "rpc.cert", "rpc.key"].map((name) => path.join(directory, name)).find(isForeign);
  if (foreign) throw new Error(`${foreign} belongs to another user`);
};

/** A stranger's chain data may contain links, through which the node would write anywhere. */
const refuseLinks = (directory: string) => {
  if (!existsSync(directory)) return;
  // many users have moved this folder to another disk
  const moved = path.join(getVavaPath(), "data");
  const found = findLinks(directory);
  // a link's own folder is not searched with the others
  const link = found.find((one) => one !== moved) ?? (found.includes(moved) && findLinks(moved)[0]);
  if (link) throw new Error(`${link} is a link: only the whole directory may be one`);
};

/**
 * The options for starting the node. A custom directory contains the node's data and certificate, and possibly its
 * configuration file; otherwise the application's own file is used, and created if missing.
 */
export const readVavaConfig = (testnet: boolean, appdata?: string | null): NodeConfig => {
  try {
    const ownDirectory = getAppDataDirectory();
    const certificates = appdata || ownDirectory;
    if (appdata) requireOwnFiles(appdata);
    const vavaAppdata = appdata || getVavaPath();
    refuseLinks(vavaAppdata);
    const configFile = appdata && existsSync(vavaCfg(appdata)) ? appdata : ownDirectory;
    const port = defaultNodePort(testnet);
    const file = vavaCfg(configFile);
    if (configFile === ownDirectory) completeVavaConfig(file, port);
    const { rpc_user, rpc_pass, rpc_host, rpc_port } = readCredentials(readRegularFile(file).toString(), port);
    return {
      rpc_user,
      rpc_pass,
      rpc_cert: path.join(certificates, "rpc.cert"),
      rpc_key: path.join(certificates, "rpc.key"),
      rpc_host,
      rpc_port,
      configFile,
      vavaAppdata,
    };
  } catch (error) {
    console.error(error);
    throw error;
  }
};

/**
 * Runs once per installation: removes the application's own certificate, whose curve may be outdated, so that the node creates
 * a new one.
 */
export const upgradeRpcTls = (certPath: string, keyPath: string): void => {
  const config = getGlobalCfg();
  if (config.get(UPGD_RPC_TLS)) return;
  for (const [kind, file] of [
    ["key", keyPath],
    ["certificate", certPath],
  ]) {
    if (!existsSync(file)) continue;
    makeFileBackup(file, path.join(getAppDataDirectory(), "backup"));
    log("info", `Removing the TLS ${kind} file of tavd for its upgrade: ${file}`);
    rmSync(file);
  }
  config.set(UPGD_RPC_TLS, true);
};

const runVava =
  (page: Recipient<PageEvents>, testnet: boolean, appdata?: string | null): Work<LaunchedDaemon> =>
  async ({ spawn, succeed, fail }) => {
    const { isDebug } = getProgramOptions();
    const executable = findExecutable("vava", "tavd");
    const config = readVavaConfig(testnet, appdata);
    const { rpc_user, rpc_pass, rpc_cert, rpc_key, rpc_host, configFile, vavaAppdata } = config;
    const isLocal = rpc_host === localHost;
    // another user of this machine may run a node, too
    const rpc_port = isLocal ? String(await findFreePort(Number(config.rpc_port))) : config.rpc_port;
    // the user may also run the node of a custom directory himself
    if (!appdata) upgradeRpcTls(rpc_cert, rpc_key);
    const proxy = getProxyArgs();
    const stopPipe = createStopPipe("tavd");
    const args = [
      "--nolisten",
      "--tlscurve=P-256",
      `--rpccert=${rpc_cert}`,
      `--rpckey=${rpc_key}`,
      `--appdata=${vavaAppdata}`,
      `--configfile=${vavaCfg(configFile)}`,
      ...(testnet ? ["--testnet"] : []),
      ...(rpc_port === config.rpc_port ? [] : [`--rpclisten=${rpc_host}:${rpc_port}`]),
      ...proxy,
      ...stopPipe.args,
    ];
    const credentials: DaemonRpcCredentials = { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port };
    setVavaRpcCredentials(credentials);
    log("info", `Starting ${executable} with ${args.join()}`);

    let recentText = "";
    let isReady = false;
    const child = spawn(executable, args, {
      name: "tavd",
      timeoutMs,
      closePipes: stopPipe.close,
      stdio: ["ignore", "pipe", "pipe"],
      onOutput: (chunk, ownStream) => {
        AddToVavaLog(ownStream, chunk, isDebug);
        const text = chunk.toString();
        if (ownStream === process.stderr) {
          sendToPage(page, "error-received", true, text);
          fail(new Error(text));
          return;
        }
        if (CheckDaemonLogs(text)) sendToPage(page, "warning-received", true, text);
        // the expected line may be split between two chunks
        recentText = recentText.slice(-readyMark.length) + text;
        if (isReady || !recentText.includes(readyMark)) return;
        isReady = true;
        log("info", `vava started with pid:${child.pid}`);
        succeed({ ...credentials, vavaAppdata });
      },
    });

    const exit = await child.exited.catch((error: Error) => {
      sendToPage(page, "error-received", true, error);
      throw error;
    });
    dropConnectionTo(credentials);
    if (exit.isFailure) {
      log("error", `vava closed due to an error: ${exit.reason}`);
      sendToPage(page, "error-received", true, exit.reason);
      fail(new Error(exit.reason));
    }
    log("info", `vava exited with code ${exit.code}`);
  };

let lastDataDirectory: string | undefined;

/** The data directory of the last launch attempt, or the default one. */
export const getLastVavaAppdata = (): string => lastDataDirectory ?? getVavaPath();

/** Starts the node and resolves once it has found a peer. */
export const launchVAVA = (
  page: Recipient<PageEvents>,
  testnet: boolean,
  appdata?: string | null,
): Promise<LaunchedDaemon> => {
  lastDataDirectory = appdata || getVavaPath();
  return vava.start(JSON.stringify([testnet, lastDataDirectory]), runVava(page, testnet, appdata));
};

export const GetVavaPID = (): number | undefined => vava.getPid();
