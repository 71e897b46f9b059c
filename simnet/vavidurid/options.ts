/** What the daemon is told: its arguments, and the configuration file that one of them names. */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import minimist from "minimist";
import { parseIni } from "#app/helpers/ini.ts";

export type DaemonOptions = {
  /** The wallet's directory. */
  appdata: string;
  testnet: boolean;
  gapLimit: number;
  /** Where gRPC listens; port 0 lets the system choose. */
  grpcListen: string;
  /** Descriptor of the pipe that the parent reads frames from. */
  pipeTx?: number;
  /** Descriptor whose end tells the daemon to stop. */
  pipeRx?: number;
  issueClientCert: boolean;
  /** The listener for the exchange client, when it is wanted. */
  rpc?: { listen: string; username: string; password: string };
  /** Where the certificate goes besides the wallet's directory. */
  rpcCert?: string;
};

const SECTION = "Application Options";

/** The arguments hold over the file. Fails when there is no wallet directory. */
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

/** Where the wallet's database lies; its presence says that the wallet was created. */
export const walletFile = ({ appdata, testnet }: Pick<DaemonOptions, "appdata" | "testnet">): string =>
  join(appdata, testnet ? "testnet3" : "mainnet", "wallet.db");
