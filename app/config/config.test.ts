/*
 * Tests the configuration module on real files, in a temporary home directory for each test. A
 * typical test writes a file by hand, opens it through the module, and compares both the values
 * and what is left on the disk. Together they fix how the two kinds of file differ when damaged:
 * the global one is refused and left as it is, while a wallet's counts as empty and is put aside
 * at the first change. The others cover links, certificates, the node settings and the wallet
 * daemon's own file.
 */
import { execFileSync, spawn } from "node:child_process";
import * as fs from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { INITIAL_VALUES, WALLET_INITIAL_VALUE } from "#app/constants/config.ts";
import {
  checkNoLegacyWalletConfig,
  getAppdataPath,
  getGlobalCfg,
  getRemoteCredentials,
  getVavaCert,
  getWalletCert,
  getWalletCfg,
  initGlobalCfg,
  initWalletCfg,
  newWalletConfigCreation,
  setAppdataPath,
  setRemoteCredentials,
  validateGlobalCfgFile,
} from "./index.ts";
import { getGlobalCfgPath, getVavaPath, getWalletPath, vaviduridConf } from "./paths.ts";
import { repairDaemonConf } from "./walletDaemonConf.ts";

let home: string;

// HOME has to point to the new directory before a test asks for a path; otherwise the tests would
// work on the configuration of whoever runs them.
beforeEach(() => {
  home = fs.mkdtempSync(join(tmpdir(), "quelmont-config-"));
  vi.stubEnv("HOME", home);
});

afterEach(() => {
  vi.unstubAllEnvs();
  fs.rmSync(home, { recursive: true });
});

/**
 * Joining ".." to a file's path gives its directory, which is created first if it is missing.
 */
const write = (file: string, text: string): void => {
  fs.mkdirSync(join(file, ".."), { recursive: true });
  fs.writeFileSync(file, text);
};

const walletFile = (testnet: boolean, name: string) => join(getWalletPath(testnet, name), "config.json");

describe("default values and clean-up", () => {
  // Entries are compared because toEqual ignores the order of an object's keys, but not that of an
  // array.
  it("lists every default of a new file in the table's order", () => {
    expect(Object.entries(initGlobalCfg().values)).toEqual(Object.entries(INITIAL_VALUES));
    expect(Object.entries(initWalletCfg(true, "savings").values)).toEqual(Object.entries(WALLET_INITIAL_VALUE));
  });

  // Every plain object inherits "constructor", so a check that also looked at inherited keys would
  // keep it. In the wallet's file, display_wallet_gradient stays although it has no default, and
  // theme goes because it is a global key.
  it("keeps stored values and removes unknown keys", () => {
    write(getGlobalCfgPath(), '{"theme": "dark", "constructor": 1}');
    expect(initGlobalCfg().values).toEqual({ ...INITIAL_VALUES, theme: "dark" });

    write(walletFile(false, "savings"), '{"display_wallet_gradient": "red", "theme": "dark"}');
    expect(initWalletCfg(false, "savings").values).toEqual({ ...WALLET_INITIAL_VALUE, display_wallet_gradient: "red" });
  });

  // The first origin is dropped for its length. Of the other 100,002, the first 2000 stay: the two
  // own ones and 1998 listed ones, at about 22 bytes each some 44 kB.
  it("recovers a global file that VSP lists have swollen", () => {
    const own = ["https://own.org", "https://b.org:8443"];
    const listed = Array.from({ length: 100_000 }, (_, at) => `https://vsp${at}.org`);
    write(
      getGlobalCfgPath(),
      JSON.stringify({ allowed_vsp_hosts: [`https://${"a".repeat(1e6)}.org`, ...own, ...listed] }),
    );
    const hosts = initGlobalCfg().get("allowed_vsp_hosts");
    expect(hosts?.slice(0, 2)).toEqual(own);
    expect(fs.statSync(getGlobalCfgPath()).size).toBeLessThan(100_000);
  });

  it("treats a value of the wrong kind as missing", () => {
    for (const [file, defaults] of [
      [getGlobalCfgPath(), INITIAL_VALUES],
      [walletFile(true, "savings"), WALLET_INITIAL_VALUE],
    ] as const) {
      const wrong = Object.keys(defaults).map((key) => [key, { a: "b" }]);
      write(file, JSON.stringify(Object.fromEntries(wrong)));
    }
    // This comes before initGlobalCfg, which writes the defaults into the file.
    expect(getGlobalCfg().values).toEqual({});
    expect(initGlobalCfg().values).toEqual(INITIAL_VALUES);
    expect(getWalletCfg(true, "savings").get("hiddenaccounts", [7])).toEqual([7]);
    expect(initWalletCfg(true, "savings").values).toEqual(WALLET_INITIAL_VALUE);
  });

  // The global file exists with mode 0644 and the wallet's does not exist yet, so both replacing
  // and creating are covered. The mask removes the file type from the mode.
  it("makes both kinds of file readable for their owner only, whatever their mode was", () => {
    write(getGlobalCfgPath(), "{}");
    fs.chmodSync(getGlobalCfgPath(), 0o644);
    initGlobalCfg().set("theme", "dark");
    getWalletCfg(true, "savings").set("gaplimit", 30);
    for (const file of [getGlobalCfgPath(), walletFile(true, "savings")]) {
      expect(fs.statSync(file).mode & 0o777).toBe(0o600);
    }
  });
});

// An undefined text means that no file is written: a missing file is not a broken one.
it.each([
  { text: undefined, refused: undefined },
  { text: "{}", refused: undefined },
  { text: "", refused: "Unexpected end of JSON input" },
  { text: '{"theme": "da', refused: "Unterminated string" },
  { text: "[]", refused: "The file holds no JSON object" },
])("a global file that contains $text is refused with: $refused", ({ text, refused }) => {
  vi.spyOn(console, "error").mockReturnValue();
  if (text !== undefined) write(getGlobalCfgPath(), text);
  const error = validateGlobalCfgFile();
  if (refused) expect(error?.message).toContain(refused);
  else expect(error).toBeUndefined();
});

it("a link in the place of a wallet's file is put aside, and nothing is copied from where it leads", () => {
  vi.spyOn(console, "error").mockReturnValue();
  const directory = getWalletPath(true, "gift");
  const secret = join(directory, "..", "secret.json");
  write(secret, '{"token": "mine"}');
  // Writing the secret has already created the parent directory, so this needs no recursive
  // option.
  fs.mkdirSync(directory);
  fs.symlinkSync(secret, join(directory, "config.json"));
  expect(getWalletCfg(true, "gift").values).toEqual({});
  // The change must replace the link itself; written through it, the value would end up in the
  // secret file.
  getWalletCfg(true, "gift").set("lastaccess", 5);
  expect(getWalletCfg(true, "gift").values).toEqual({ lastaccess: 5 });
  expect(fs.readFileSync(secret, "utf8")).toBe('{"token": "mine"}');
});

// The linked directory holds a config.json but no wallet database, so it counts as a stray link.
// Without the refusal, initWalletCfg would remove "auths" as an unknown key.
it("a link among the wallets that leads to no wallet of ours gives access to nothing", () => {
  const text = '{"auths": "secret"}';
  write(join(home, ".docker/config.json"), text);
  fs.mkdirSync(getWalletPath(true), { recursive: true });
  fs.symlinkSync(join(home, ".docker"), getWalletPath(true, "gift"));
  for (const open of [getWalletCfg, initWalletCfg]) expect(() => open(true, "gift")).toThrow("leads to no wallet");
  expect(fs.readFileSync(join(home, ".docker/config.json"), "utf8")).toBe(text);
});

it("a wallet's file that can't be parsed counts as empty, and the first change keeps a copy", () => {
  const logged = vi.spyOn(console, "error").mockReturnValue();
  write(walletFile(true, "savings"), '{"gaplimit": 3');
  const config = getWalletCfg(true, "savings");
  expect(config.get("gaplimit")).toBeUndefined();

  config.set("lastaccess", 5);

  expect(config.values).toEqual({ lastaccess: 5 });
  const aside = fs.readdirSync(getWalletPath(true, "savings")).filter((name) => name.includes("broken"));
  expect(aside).toHaveLength(1);
  expect(fs.readFileSync(join(getWalletPath(true, "savings"), aside[0]), "utf8")).toBe('{"gaplimit": 3');
  // Reading, changing and reading again report the damage once in total, not once per operation.
  expect(logged).toHaveBeenCalledOnce();
});

it.each([
  {
    what: "a named pipe",
    // The pipe's first name lies beside the wallet's directory, not in it, so the listing at the
    // end of the test does not contain it.
    put: (file: string) => {
      // a late writer finds the pipe by its other name, and not the file that has taken its place
      const pipe = `${dirname(file)}-pipe`;
      execFileSync("mkfifo", [pipe]);
      // The hard link gives the same pipe a second name, the one the configuration is read from.
      fs.linkSync(pipe, file);
      // without a writer, a process that reads the pipe would wait for ever
      const writer = spawn("sh", ["-c", `echo '{"gaplimit": 30}' > "$0"`, pipe]);
      // The writer blocks until somebody opens the pipe for reading, so it has to be ended here if
      // nobody did.
      onTestFinished(() => {
        writer.kill();
        fs.rmSync(pipe, { force: true });
      });
    },
  },
  { what: "a directory", put: (file: string) => fs.mkdirSync(file) },
  {
    what: "far too large",
    // The text is valid JSON followed by 17 MiB of spaces, so only its size can be the reason to
    // refuse it.
    put: (file: string) => fs.writeFileSync(file, `{"gaplimit": 30}${" ".repeat(17 * 2 ** 20)}`),
  },
])("a wallet's file that is $what counts as empty, and the first change moves it aside", ({ put }) => {
  vi.spyOn(console, "error").mockReturnValue();
  fs.mkdirSync(getWalletPath(true, "copied"), { recursive: true });
  put(walletFile(true, "copied"));
  const config = getWalletCfg(true, "copied");
  expect(config.values).toEqual({});
  config.set("lastaccess", 5);
  expect(config.values).toEqual({ lastaccess: 5 });
  expect(fs.readdirSync(getWalletPath(true, "copied"))).toEqual(["config.json", expect.stringContaining("broken")]);
});

// The file is parsed before anything is written, so the error leaves it unchanged. Unlike a
// wallet's file, it is not moved aside.
it("a broken global file is never overwritten", () => {
  write(getGlobalCfgPath(), '{"theme": "da');
  expect(() => getGlobalCfg().set("theme", "light")).toThrow(SyntaxError);
  expect(fs.readFileSync(getGlobalCfgPath(), "utf8")).toBe('{"theme": "da');
});

// Each setter empties the other's setting, so the second call leaves the directory and five empty
// credentials.
it("a remote node and a data directory exclude each other", () => {
  setRemoteCredentials("user", "password", "/rpc.cert", "localhost", "9109");
  expect(getAppdataPath()).toBe("");
  setAppdataPath("/node");
  expect(getAppdataPath()).toBe("/node");
  expect(getRemoteCredentials()).toEqual({ rpc_user: "", rpc_pass: "", rpc_cert: "", rpc_host: "", rpc_port: "" });
});

describe("certificates", () => {
  it("reads the wallet daemon's from the wallet's directory; a missing one is logged, not thrown", () => {
    const said = vi.spyOn(console, "log").mockReturnValue();
    expect(getWalletCert(home)).toBeUndefined();
    expect(said).toHaveBeenCalledWith(`${join(home, "rpc.cert")} does not exist`);
    write(join(home, "rpc.cert"), "certificate");
    expect(getWalletCert(home)?.toString()).toBe("certificate");
  });

  it("uses the node's default directory if the full node's certificate is missing", () => {
    // The error names the default directory, which shows that the fallback was tried.
    expect(() => getVavaCert("/nowhere/rpc.cert")).toThrow(/ENOENT.*\.vava/);
    write(join(getVavaPath(), "rpc.cert"), "default");
    write(join(home, "chosen.cert"), "chosen");
    expect(getVavaCert("/nowhere/rpc.cert").toString()).toBe("default");
    expect(getVavaCert(join(home, "chosen.cert")).toString()).toBe("chosen");
  });
});

// The wallet's name contains "#" and ";", which often start a comment in such files, so its path
// must come through whole.
describe("the wallet daemon's configuration file", () => {
  const conf = () => fs.readFileSync(vaviduridConf(getWalletPath(false, "a#1; b")), "utf8");

  it("opens the daemon's JSON-RPC port only while it is needed", () => {
    initWalletCfg(false, "a#1; b");
    newWalletConfigCreation(false, "a#1; b");
    const written = `[Application Options]
tlscurve=P-256
noinitialload=1
onetimetlskey=1
grpclisten=127.0.0.1:0
appdata=${getWalletPath(false, "a#1; b")}
testnet=0
nolegacyrpc=1
`;
    expect(conf()).toBe(written);

    // The repeated call must change nothing, and switching back must restore the file byte for
    // byte.
    checkNoLegacyWalletConfig(false, "a#1; b", true);
    expect(conf()).toBe(written.replace("nolegacyrpc=1\n", ""));
    checkNoLegacyWalletConfig(false, "a#1; b", true);
    expect(conf()).toBe(written.replace("nolegacyrpc=1\n", ""));
    checkNoLegacyWalletConfig(false, "a#1; b", false);
    expect(conf()).toBe(written);
  });

  it("is written anew at each start, and keeps the user's proxy only", () => {
    initWalletCfg(false, "a#1; b");
    newWalletConfigCreation(false, "a#1; b");
    const file = vaviduridConf(getWalletPath(false, "a#1; b"));
    const whole = conf();
    write(file, "");
    repairDaemonConf(false, "a#1; b");
    expect(conf()).toBe(whole);

    // these lines could come from a copied directory: they open the wallet to the network, and overwrite any file
    const foreign = "[Application Options]\nnolegacyrpc=0\nrpclisten=0.0.0.0:9110\nrpccert=/home/me/notes\n";
    // The path of another home directory must give way to the present one, and of the added lines
    // only the proxy may stay.
    write(file, `${whole.replace(home, "/old/home")}proxy=127.0.0.1:9050\n${foreign}`);
    repairDaemonConf(false, "a#1; b");
    expect(conf()).toBe(`${whole}proxy=127.0.0.1:9050\n`);
  });

  it("a missing file is reported and does not stop the wallet's start", () => {
    const said = vi.spyOn(console, "log").mockReturnValue();
    checkNoLegacyWalletConfig(true, "none", false);
    // String() makes the check work for an error object as well as for a text.
    expect(String(said.mock.calls[0][0])).toContain("ENOENT");
  });
});
