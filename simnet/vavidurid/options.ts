/** The wallet daemon's options: its arguments, and the configuration file that one of them names. */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import minimist from "minimist";
import { parseIni } from "#app/helpers/ini.ts";

export type DaemonOptions = {
  /** The wallet's directory. */
  appdata: string;
  testnet: boolean;
  gapLimit: number;
  /** The address of the gRPC server; with port 0 the system chooses one. */
  grpcListen: string;
  /** Descriptor of the pipe for messages to the parent process. */
  pipeTx?: number;
  /** Descriptor of the pipe that is closed to stop the daemon. */
  pipeRx?: number;
  issueClientCert: boolean;
  /** The port for the exchange client, if requested. */
  rpc?: { listen: string; username: string; password: string };
  /** Another path to which the certificate is copied. */
  rpcCert?: string;
};

const SECTION = "Application Options";

/** Arguments override the configuration file. Throws when there is no wallet directory. */
export const readOptions = (args: readonly string[]): DaemonOptions => {
  const given = minimist([...args], {
    string: ["configfile", "appdata", "username", "password", "rpclisten", "rpccert"],
  });
  const sections = given.configfile ? parseIni(readFileSync(given.configfile, "utf8")) : [];
  const file = Object.fromEntries(
    sections.filter(({ name }) => name === "" || name === SECTION).flatMap(({ entries }) => entries),
  );
  const option = (name: string): string => String(given[name] ?? file[name] ?? "");
  const isOn = (name: string): boolean => ["1", "true"].includes(option(name));
  const descriptor = (name: string): number | undefined => (option(name) ? Number(option(name)) : undefined);

  if (!option("appdata"))
    throw new Error("no wallet directory: neither --appdata nor a configuration file with appdata");
  const hasRpc = option("rpclisten") && option("username") && option("password") && !isOn("nolegacyrpc");
  return {
    appdata: option("appdata"),
    testnet: isOn("testnet"),
    gapLimit: Number(option("gaplimit")) || 20,
    grpcListen: option("grpclisten") || "127.0.0.1:0",
    pipeTx: descriptor("pipetx"),
    pipeRx: descriptor("piperx"),
    issueClientCert: isOn("issueclientcert"),
    rpc: hasRpc
      ? { listen: option("rpclisten"), username: option("username"), password: option("password") }
      : undefined,
    rpcCert: option("rpccert") || undefined,
  };
};

/** The path of the wallet's database, which exists once the wallet was created. */
export const walletFile = ({ appdata, testnet }: Pick<DaemonOptions, "appdata" | "testnet">): string =>
  join(appdata, testnet ? "testnet3" : "mainnet", "wallet.db");
