/** The full node's options: its arguments, and the configuration file that one of them names. */
import { readFileSync } from "node:fs";
import minimist from "minimist";
import { parseIni } from "#app/helpers/ini.ts";

export type NodeOptions = {
  /** The directory of the node's data. */
  appdata: string;
  testnet: boolean;
  /** Certificate and key files, which are created when one of them is missing. */
  certificate: string;
  key: string;
  listen: { host: string; port: number };
  user: string;
  password: string;
};

const SECTION = "Application Options";

/** Arguments override the configuration file. */
export const readOptions = (args: readonly string[]): NodeOptions => {
  const given = minimist([...args], {
    string: ["configfile", "appdata", "rpccert", "rpckey", "rpcuser", "rpcpass", "rpclisten"],
  });
  const sections = given.configfile ? parseIni(readFileSync(given.configfile, "utf8")) : [];
  const file = Object.fromEntries(
    sections.filter(({ name }) => name === "" || name === SECTION).flatMap(({ entries }) => entries),
  );
  const option = (name: string): string => String(given[name] ?? file[name] ?? "");
  const needed = (name: string): string => {
    if (!option(name)) throw new Error(`the option ${name} is missing`);
    return option(name);
  };

  const testnet = ["1", "true"].includes(option("testnet"));
  const [host, port] = (option("rpclisten") || `127.0.0.1:${testnet ? 19109 : 9109}`).split(":");
  return {
    appdata: needed("appdata"),
    testnet,
    certificate: needed("rpccert"),
    key: needed("rpckey"),
    listen: { host, port: Number(port) },
    user: needed("rpcuser"),
    password: needed("rpcpass"),
  };
};
