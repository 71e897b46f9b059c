/*
 * Runs the exchange client in this process, with calls made directly and page requests sent over
 * real HTTP, against a test network that has one wallet daemon. The network, the wallet and its
 * settings are created once and shared by the tests. The clients differ by directory name, which
 * also names the database file. Starting a second client under a name already used therefore acts
 * as a restart with the stored data, and the first one has to be shut down before that.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { freePort } from "#test/harness/ports.ts";
import { openTestNetwork, passphrase, type TestNetwork, type TestWallet } from "#test/simnet/testNetwork.ts";
import { createClient } from "./client.ts";

let network: TestNetwork;
let wallet: TestWallet;
let config: Record<string, string>;

beforeAll(async () => {
  network = await openTestNetwork();
  vi.stubEnv("QUELMONT_SIMNET", network.directory);
  // The port is chosen before the wallet exists, because the same address goes to the daemon as
  // its listener and to the exchange as `rpclisten`.
  const listen = `127.0.0.1:${await freePort()}`;
  const rpc = { listen, username: "user", password: "listener password" };
  wallet = await network.create("trading", 7, rpc);
  // mines a block, which confirms the coins that every new wallet receives
  await network.control.mine();
  const rpccert = join(wallet.appdata, "rpc.cert");
  // The values match the running daemon, so a test can spread this object and replace one value to
  // provoke one particular refusal.
  config = { account: "default", rpclisten: listen, rpccert, username: rpc.username, password: rpc.password };
});
afterAll(() => network.close());

/** Starts a client as the library does, with access to its page as in a browser. */
const start = async (name: string) => {
  const call = createClient();
  const directory = join(network.directory, "exchanges", name);
  await call("startCore", { dbPath: join(directory, "dex.db"), logFilename: join(directory, "tradec.log"), net: 1 });
  const webaddr = `127.0.0.1:${await freePort()}`;
  await call("startServer", { sitedir: directory, webaddr });
  let cookie = "";
  const post = async (path: string, params: object = {}) => {
    const body = JSON.stringify(params);
    const response = await fetch(`http://${webaddr}/${path}`, { method: "POST", headers: { cookie }, body });
    // Node's `fetch` keeps no cookies, so the pair before the first semicolon is stored by hand:
    // `session=ab; HttpOnly` becomes `session=ab`. A response without a cookie leaves the earlier
    // one in use.
    cookie = response.headers.get("set-cookie")?.split(";")[0] ?? cookie;
    const text = await response.text();
    // An empty body adds no fields, so a refused request gives exactly `{ status: 401 }`, which
    // `toEqual` depends on.
    return { status: response.status, ...(text && JSON.parse(text)) };
  };
  return { call, post, directory };
};

const wallet42 = { appPass: "exchange password", pass: passphrase.toString(), assetID: 42, type: "vaviduridRPC" };

it("creates a separate seed for each user, and restores a user from it", async () => {
  const seedOf = async (name: string, seed?: string) => {
    const { call } = await start(name);
    await call("Init", { pass: "p", seed });
    await expect(call("ExportSeed", { pass: "q" })).rejects.toThrow("incorrect password");
    // `ExportSeed` answers in base64 while `Init` takes hexadecimal digits, so the seed is
    // converted to be usable for restoring.
    const exported = Buffer.from((await call("ExportSeed", { pass: "p" })) as string, "base64").toString("hex");
    await call("shutdown", {});
    return exported;
  };
  const [first, second] = [await seedOf("first"), await seedOf("second")];
  expect(first).not.toBe(second);
  // The space and the line break also show that `Init` trims a pasted seed before it checks for 64
  // digits.
  expect(await seedOf("restored", ` ${first}\n`)).toBe(first);
  await expect(seedOf("broken", "not a seed")).rejects.toThrow("invalid seed");
});

it("asks the wallet's daemon to verify the wallet's registration", async () => {
  const { call } = await start("asking");
  await call("Init", { pass: "exchange password" });
  // Each row spoils one setting of an otherwise valid call. The wrong `appPass` fails when the
  // seed is decrypted, before the daemon is asked; the other three are refused by the daemon.
  const refusals = [
    [{ appPass: "wrong" }, "incorrect password"],
    [{ pass: "wrong" }, "invalid passphrase"],
    [{ config: { ...config, password: "wrong" } }, "the wallet daemon refuses the user name or the password"],
    [{ config: { ...config, account: "nobody" } }, 'account named "nobody" not found'],
  ] as const;
  for (const [change, message] of refusals) {
    await expect(call("CreateWallet", { ...wallet42, config, ...change })).rejects.toThrow(message);
  }
  // The wallet is stored only after the daemon has accepted it, so four refusals leave nothing
  // behind.
  expect(await call("User", {})).toMatchObject({ assets: { 42: { wallet: null } } });

  await call("CreateWallet", { ...wallet42, config });
  expect(await call("User", {})).toMatchObject({ assets: { 42: { wallet: { running: true } } } });
  await expect(call("CreateWallet", { ...wallet42, config })).rejects.toThrow("wallet already exists");
  await call("UpdateWallet", { ...wallet42, config });
  await expect(call("SetWalletPassword", { ...wallet42, pass: "wrong" })).rejects.toThrow("invalid passphrase");
  await call("shutdown", {});
});

it("keeps orders after a restart, refuses to log out until they are cancelled, and stores no secret in plain text", async () => {
  const first = await start("orders");
  await first.call("Init", { pass: "exchange password" });
  await first.call("CreateWallet", { ...wallet42, config });
  // `Init` has logged the user in, but the page knows no session until its own login creates one.
  expect(await first.post("state")).toEqual({ status: 401 });
  expect(await first.post("login", { pass: "wrong" })).toMatchObject({ status: 400, error: "incorrect password" });
  await first.post("login", { pass: "exchange password" });
  expect(await first.post("order", { atoms: 200e8, rate: 0.001 })).toMatchObject({ status: 200 });
  // The balance is 500e8 atoms and the first order holds 200e8, so 300e8 remain and 301e8 is too
  // much.
  expect(await first.post("order", { atoms: 301e8, rate: 0.001 })).toMatchObject({ error: "insufficient funds" });
  await first.call("shutdown", {});

  const { call, post, directory } = await start("orders");
  // Orders are read from the database and checked before the login, so this refusal comes even
  // though nobody has logged in since the restart.
  await expect(call("Logout", {})).rejects.toThrow("cannot log out with active orders");
  await post("login", { pass: "exchange password" });
  const state = await post("state");
  expect(state).toMatchObject({ orders: [{ atoms: 200e8 }], funds: { balance: 500e8, available: 300e8 } });
  await post("cancel", { id: state.orders[0].id });
  await call("Logout", {});
  // The logout came through the library, not the page; the cookie is still sent but no longer
  // suffices.
  expect(await post("state")).toEqual({ status: 401 });

  const written = readdirSync(directory).map((name) => readFileSync(join(directory, name), "utf8"));
  // Proves that the log was really read; otherwise the checks for missing secrets would pass on
  // empty text.
  expect(written.join()).toContain("logged out");
  for (const secret of ["exchange password", "listener password", passphrase.toString()]) {
    expect(written.join()).not.toContain(secret);
  }
  await call("shutdown", {});
});
