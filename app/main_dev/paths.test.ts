/*
 * Runs the path helpers, the proposal caches and the migration of an old wallet on real files in a
 * temporary home directory. The home is set through `HOME` before a test and deleted after it, so
 * tests share no files. The cache tests save and read votes and tickets, with links, damaged files
 * and odd tokens in the way. The migration tests write the old layout first, then call `start`,
 * then compare the copied wallet and both kinds of settings.
 */
import * as fs from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { initGlobalCfg, initWalletCfg } from "#app/config/index.ts";
import { INITIAL_VALUES, WALLET_INITIAL_VALUE } from "#app/constants/config.ts";
import * as paths from "./paths.ts";

let home: string;

beforeEach(() => {
  home = fs.mkdtempSync(join(tmpdir(), "quelmont-paths-"));
  vi.stubEnv("HOME", home);
});

afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  fs.rmSync(home, { recursive: true });
});

/**
 * Changes the platform in a copy of `process`, so the real object stays as it is;
 * `unstubAllGlobals` puts it back after the test.
 */
const onPlatform = (platform: string) => vi.stubGlobal("process", { ...process, platform, resourcesPath: "/app/res" });

it.each([
  { platform: "linux", data: ".config/quelmont", node: ".vava", program: "vava" },
  {
    platform: "darwin",
    data: "Library/Application Support/quelmont",
    node: "Library/Application Support/vava",
    program: "vava",
  },
  { platform: "win32", data: "AppData/Local/Quelmont", node: "AppData/Local/Vava", program: "vava.exe" },
])("on $platform the application data are in $data", ({ platform, data, node, program }) => {
  onPlatform(platform);
  expect(paths.getAppDataDirectory()).toBe(join(home, data));
  expect(paths.getVavaRpcCert("")).toBe(join(home, node, "rpc.cert"));
  expect(paths.getExecutablePath("vava")).toBe(join("/app/res/bin", program));
  expect(paths.getExecutablePath("vava", "/mine")).toBe(join("/mine", program));
  expect(paths.getSitePath("/mine")).toBe("/mine/site");
});

it("the folder of test wallets is named testnet, although the daemon says testnet3", () => {
  // No platform is set here, so the `.config` paths are those of the table's Linux row.
  expect(paths.getWalletPath(true)).toBe(join(home, ".config/quelmont/wallets/testnet"));
  expect(paths.getWalletDb(true, "a")).toBe(join(home, ".config/quelmont/wallets/testnet/a/testnet3/wallet.db"));
  expect(paths.getWalletDb(false, "a")).toBe(join(home, ".config/quelmont/wallets/mainnet/a/mainnet/wallet.db"));
});

describe("the proposal caches", () => {
  // The default ticket is 64 hexadecimal digits. A test below passes a sentence instead, which
  // makes the stored vote count as missing.
  const vote = (id: string, tickets = ["0d".repeat(32)]) => ({
    token: "abc",
    walletEligibleTickets: tickets.map((ticket) => ({ ticket, address: "Ts" })),
    voteChoice: { id, bit: "1" },
  });
  const voteFile = () => join(paths.getWalletCvPath(true, "a"), "abc/vote.json");

  it("keep a proposal's tickets until its vote is over", () => {
    expect(paths.getEligibleTickets("abc")).toBeNull();
    paths.saveEligibleTickets("abc", { eligibleTickets: ["1"] });
    paths.saveEligibleTickets("def", { eligibleTickets: ["2"] });
    // The list names the proposals to keep: "def" stays and "abc" is deleted.
    paths.removeCachedProposals(["def"]);
    expect(paths.getEligibleTickets("abc")).toBeNull();
    expect(paths.getEligibleTickets("def")).toEqual({ eligibleTickets: ["2"] });
  });

  it("are not cleared through a link, which somebody else's data folder may contain", () => {
    const documents = join(home, "Documents");
    fs.mkdirSync(join(documents, "Taxes"), { recursive: true });
    paths.setCivaraPath();
    // The link needs a free name in an existing parent folder, so the real folder is made first
    // and then removed.
    paths.deleteFolderRecursive(paths.getCivaraPath());
    fs.symlinkSync(documents, paths.getCivaraPath());
    // An empty list keeps no proposal, so if the link were followed, "Taxes" would be deleted.
    paths.removeCachedProposals([]);
    expect(fs.readdirSync(documents)).toEqual(["Taxes"]);
    fs.rmSync(paths.getCivaraPath());
  });

  // Each name puts the link one level deeper: the wallet's folder itself, its cache, one
  // proposal's folder, then the vote file. Only the first makes reading and saving throw; with the
  // others, reading finds nothing and saving does nothing to the link's target.
  it.each(["", "civara", "civara/abc", "civara/abc/vote.json"])(
    "lead nowhere if a wallet from somebody else contains a link: %j",
    (name) => {
      vi.spyOn(console, "error").mockReturnValue();
      const own = join(home, "own");
      fs.mkdirSync(join(own, "civara/abc"), { recursive: true });
      fs.writeFileSync(join(own, "civara/abc/vote.json"), '{"auths": "secret"}');
      const link = join(paths.getWalletPath(true, "gift"), name);
      fs.mkdirSync(dirname(link), { recursive: true });
      fs.symlinkSync(join(own, name), link);
      const read = () => paths.getProposalWalletVote("abc", true, "gift");
      if (name) expect(read()).toBeNull();
      else expect(read).toThrow("leads to no wallet");

      // With the file gone, a save that followed the link would create it again, and the folder
      // would not be empty. In the last case, the link itself then points to a missing file,
      // through which a plain write could still create one.
      fs.rmSync(join(own, "civara/abc/vote.json"));
      const save = () => paths.saveCvVote(vote("yes"), "abc", true, "gift");
      if (name) save();
      else expect(save).toThrow("leads to no wallet");
      expect(fs.readdirSync(join(own, "civara/abc"))).toEqual([]);
    },
  );

  it("keep the first vote, readable for its owner only", () => {
    expect(paths.getProposalWalletVote("abc", true, "a")).toBeNull();
    paths.saveCvVote(vote("yes"), "abc", true, "a");
    paths.saveCvVote(vote("no"), "abc", true, "a");
    expect(paths.getProposalWalletVote("abc", true, "a")).toEqual(vote("yes"));
    // The mask drops the bits for the file's type and leaves the permissions: 0o600 lets the owner
    // read and write, and others nothing.
    expect(fs.statSync(voteFile()).mode & 0o777).toBe(0o600);
  });

  it("don't make an accepted vote fail when they cannot be written", () => {
    const logged = vi.spyOn(console, "error").mockReturnValue();
    // A file takes the name that the proposal's folder needs, so the vote can't be stored below
    // it. Writing it relies on `getWalletCvPath` having made the wallet's cache folder, since
    // `writeFileSync` makes none.
    fs.writeFileSync(join(paths.getWalletCvPath(true, "a"), "abc"), "no directory");
    paths.saveCvVote(vote("yes"), "abc", true, "a");
    expect(logged.mock.lastCall?.[0]).toContain("vote.json cannot be written");
  });

  it.each([
    { what: "no JSON", text: '{"token": "a' },
    { what: "a text to sign", text: JSON.stringify(vote("yes", ["I give my house to Mallory"])) },
  ])("count as missing when they hold $what, and are then replaced", ({ text }) => {
    const logged = vi.spyOn(console, "error").mockReturnValue();
    fs.mkdirSync(dirname(voteFile()));
    fs.writeFileSync(voteFile(), text);
    expect(paths.getProposalWalletVote("abc", true, "a")).toBeNull();
    expect(logged).toHaveBeenCalledOnce();
    // Although the first vote is normally kept, an unreadable one must not block its replacement.
    paths.saveCvVote(vote("yes"), "abc", true, "a");
    expect(paths.getProposalWalletVote("abc", true, "a")).toEqual(vote("yes"));
  });

  // The empty token and "." would name the cache folder itself, ".." and "../x" lead out of it,
  // separators add a level, and 300 characters exceed the usual limit for a file name.
  it.each(["", ".", "..", "../x", "a/b", "a\\b", "a".repeat(300)])("have no entry for the token %j", (token) => {
    paths.setCivaraPath();
    paths.saveEligibleTickets(token, { eligibleTickets: ["1"] });
    paths.saveCvVote(vote("yes"), token, true, "a");
    expect(paths.getEligibleTickets(token)).toBeNull();
    expect(paths.getProposalWalletVote(token, true, "a")).toBeNull();
    // The whole home is searched, because a token that was let through could have put its file
    // outside of the cache.
    const files = fs.readdirSync(home, { recursive: true }).filter((name) => String(name).endsWith(".json"));
    expect(files).toEqual([]);
  });
});

describe("an old single-wallet directory", () => {
  const data = () => paths.getAppDataDirectory();
  const target = (testnet: boolean) => paths.getWalletPath(testnet, "default-wallet");
  // The old file mixes both kinds of settings: `locale` belongs to the application, the other two
  // to the wallet.
  const oldSettings = { locale: "de", gaplimit: 77, hiddenaccounts: [3] };

  const writeOldLayout = (...directories: string[]) => {
    for (const directory of directories) {
      fs.mkdirSync(join(data(), directory), { recursive: true });
      // The text names its network's directory, so a test can tell which database was copied.
      fs.writeFileSync(join(data(), directory, "wallet.db"), `${directory} coins`);
    }
    fs.writeFileSync(join(data(), "config.json"), JSON.stringify(oldSettings));
  };

  const start = () => {
    const config = initGlobalCfg();
    paths.checkAndInitWalletCfg(true);
    paths.checkAndInitWalletCfg(false);
    // Read after both migrations, since the wallet's settings are removed only when neither
    // network's wallet is waiting any more.
    return config.values;
  };

  it("becomes a wallet with its old settings, on both networks; the old files stay", () => {
    writeOldLayout("testnet3", "mainnet");
    const global = start();
    for (const [testnet, directory] of [
      [true, "testnet3"],
      [false, "mainnet"],
    ] as const) {
      expect(fs.readFileSync(paths.getWalletDb(testnet, "default-wallet"), "utf8")).toBe(`${directory} coins`);
      expect(fs.existsSync(join(data(), directory, "wallet.db"))).toBe(true);
      const config = JSON.parse(fs.readFileSync(join(target(testnet), "config.json"), "utf8"));
      expect(config).toEqual({ ...WALLET_INITIAL_VALUE, gaplimit: 77, hiddenaccounts: [3] });
      // The daemon's settings are written while the wallet still has its temporary name, but must
      // already contain the final path.
      expect(fs.readFileSync(join(target(testnet), "vavidurid.conf"), "utf8")).toContain(
        `appdata=${target(testnet)}\n`,
      );
    }
    expect(global).toEqual({ ...INITIAL_VALUES, locale: "de" });
  });

  it("is migrated once, and never over a wallet of that name", () => {
    writeOldLayout("testnet3");
    initWalletCfg(true, "default-wallet");
    start();
    // The existing wallet has only its settings; a migration would have added a database and
    // `vavidurid.conf`.
    expect(fs.readdirSync(target(true))).toEqual(["config.json"]);
  });

  it("without a database is ignored", () => {
    fs.mkdirSync(join(data(), "mainnet"), { recursive: true });
    start();
    expect(fs.existsSync(target(false))).toBe(false);
  });

  it("that cannot be copied is reported, leaves no incomplete wallet and keeps its settings for the next start", () => {
    writeOldLayout("mainnet");
    const database = join(data(), "mainnet", "wallet.db");
    fs.rmSync(database);
    // A directory in place of the database makes `copyFileSync` throw, when the temporary folder
    // already exists.
    fs.mkdirSync(database);
    // The default logger is looked up at each call, so the spy has to be set before `start`.
    const logged = vi.spyOn(console, "error").mockReturnValue();
    start();
    expect(logged.mock.calls[0][0]).toContain("error moving the mainnet wallet");
    expect(fs.readdirSync(paths.getWalletPath(false))).toEqual([]);

    fs.rmdirSync(database);
    fs.writeFileSync(database, "coins");
    start();
    // The value 77 shows that the failed start had not yet removed the old settings.
    expect(JSON.parse(fs.readFileSync(join(target(false), "config.json"), "utf8")).gaplimit).toBe(77);
  });
});
