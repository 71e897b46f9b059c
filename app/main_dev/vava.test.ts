/*
 * Runs the real launch code against small scripts that stand in for the `vava` program, inside a
 * temporary home directory. Each script prints what a test needs, and the test then looks at the
 * promise of `launchVAVA`, the recorded program arguments, the log file and the messages sent to a
 * mocked page. The supervised process, the stored RPC credentials and the configuration file
 * belong to the whole module, so they outlive a single test. That is why a hook stops the node
 * after each test. The later tests call `readVavaConfig` directly, or create a home of their own
 * where leftovers would matter.
 */
import { once } from "node:events";
import { existsSync, lchownSync, mkdirSync, readFileSync, symlinkSync, writeFileSync } from "node:fs";
import { type AddressInfo, createServer } from "node:net";
import path from "node:path";
import { afterAll, afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { getGlobalCfg } from "#app/config/index.ts";
import type { PageEvents, Recipient } from "#app/constants/channels.ts";
import { eventually } from "#test/eventually.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { isProcessAlive } from "./isProcessAlive.ts";
import { createLogger } from "./logging.ts";
import { getVavaRpcCredentials } from "./nodeConnection.ts";
import { getAppDataDirectory, getVavaPath } from "./paths.ts";
import { closeVAVA } from "./stopPrograms.ts";
import { GetVavaPID, launchVAVA, readVavaConfig, vava } from "./vava.ts";

const { home, writeProgram, readStarts, readLog, remove } = createTestHome();
createLogger();

/**
 * `runVava` reports to the page with a channel name, then `true`, then the text, which is the
 * order that the assertions on this mock expect.
 */
const send = vi.fn();
const page = { send } as Recipient<PageEvents>;

beforeEach(() => send.mockClear());
// Closing only asks the node to stop. Without waiting for its exit, a following test with the same
// network and directory could be given this process instead of its own script.
afterEach(async () => {
  closeVAVA();
  await vava.stopped();
});
afterAll(remove);

/**
 * The ready mark may stand anywhere in a line, since `runVava` only looks for `New valid peer` in
 * the text. The doubled backslash leaves `\n` for the script's own string.
 */
const ready = 'print("1 [INF] SYNC: New valid peer 127.0.0.1\\n");';

it("is started with the generated configuration and resolves at its first peer", async () => {
  // the expected line arrives in two chunks, and then again
  writeProgram("vava", 'print("New va"); setTimeout(() => print("lid peer\\nNew valid peer\\n"), 50);');
  // Without a directory the application's own `vava.conf` is used, and this first launch has to
  // create it. The mark has 14 characters and `runVava` keeps that many from the previous text, so
  // `New va` is still there when `lid peer` arrives.
  const answer = await launchVAVA(page, true);

  const directory = getAppDataDirectory();
  const written = readFileSync(path.join(directory, "vava.conf"), "utf8");
  expect(written).toMatch(/^\[Application Options\]\nrpcuser=\w{10}\nrpcpass=\w{10}\nrpclisten=127.0.0.1:19109\n$/);
  // Reading again changes nothing, because the file has both credentials by now. The key's path
  // and the configuration directory are not part of the answer. The port is taken from the answer,
  // as the launch may have moved to a free one.
  const { configFile, rpc_key, ...rest } = readVavaConfig(true);
  const { rpc_port } = answer;
  expect(answer).toEqual({ ...rest, rpc_port });
  expect(getVavaRpcCredentials()).toMatchObject({ rpc_user: /rpcuser=(.*)/.exec(written)![1], rpc_port });
  expect(readStarts("vava")).toEqual([
    [
      "--nolisten",
      "--tlscurve=P-256",
      `--rpccert=${directory}/rpc.cert`,
      `--rpckey=${directory}/rpc.key`,
      `--appdata=${home}/.vava`,
      `--configfile=${directory}/vava.conf`,
      "--testnet",
      // another test may use this port
      ...(rpc_port === "19109" ? [] : [`--rpclisten=127.0.0.1:${rpc_port}`]),
    ],
  ]);
  await eventually(() => expect(readLog().match(/vava started with pid:/g)).toHaveLength(1));
  // The start line in the log lists the arguments, so this holds because the password is passed in
  // the file and not on the command line.
  expect(readLog()).not.toContain(answer.rpc_pass);
});

// The rows take different paths through `completeVavaConfig`. A blank file is written anew with an
// address. In the second, `rpcuser=abc` marks its section as the place for the missing password,
// so `[Other]` stays as it is. In the third no section holds a credential, so `[Application
// Options]` is added at the end, without an address.
it.each([
  { text: "", written: "[Application Options]\nrpcuser=USER\nrpcpass=PASS\nrpclisten=127.0.0.1:19109\n" },
  {
    text: "# mine\n[Application Options]\nproxy=127.0.0.1:9050\nrpcuser=abc\n\n[Other]\nx=1\n",
    written: "# mine\n[Application Options]\nproxy=127.0.0.1:9050\nrpcuser=abc\nrpcpass=PASS\n\n[Other]\nx=1\n",
  },
  {
    text: "proxy=127.0.0.1:9050",
    written: "proxy=127.0.0.1:9050\n[Application Options]\nrpcuser=USER\nrpcpass=PASS\n",
  },
])("adds missing credentials to a configuration, and keeps its other lines: $text", ({ text, written }) => {
  const file = path.join(getAppDataDirectory(), "vava.conf");
  writeFileSync(file, text);
  const { rpc_user, rpc_pass } = readVavaConfig(true);
  // USER and PASS stand for random values, so they are filled in with what was read back. The
  // second row has no USER, and its `abc` must survive literally.
  expect(readFileSync(file, "utf8")).toBe(written.replace("USER", rpc_user).replace("PASS", rpc_pass));
  expect(rpc_pass).toMatch(/^\w{10}$/);
});

it("is shared by all callers, until another network or directory is requested", async () => {
  writeProgram("vava", ready);
  // The second call comes before the first has settled. Both have the same key, made of the
  // network and the data directory, and therefore share one start.
  const starts = [launchVAVA(page, true), launchVAVA(page, true)];
  const [first, second] = await Promise.all(starts);
  expect(second).toEqual(first);
  const pid = GetVavaPID()!;
  await launchVAVA(page, true);
  expect(GetVavaPID()).toBe(pid);

  await launchVAVA(page, false);
  // The new node may start only after the old one's exit, so the old process must be gone as soon
  // as this launch resolves.
  expect(isProcessAlive(pid)).toBe(false);
  expect(GetVavaPID()).not.toBe(pid);
});

it("reports the reason of its exit, and is restarted by the next call", async () => {
  // The reason of an exit is taken from the error line in the output, without the `1 ` in front of
  // it.
  writeProgram("vava", 'print("1 [ERR] TAVD: no space left\\n"); setTimeout(() => process.exit(1), 20);');
  await expect(launchVAVA(page, true)).rejects.toThrow("[ERR] TAVD: no space left");
  await eventually(() => expect(send).toHaveBeenCalledWith("error-received", true, "[ERR] TAVD: no space left"));
  expect(GetVavaPID()).toBeUndefined();

  // This run becomes ready first and exits 200 ms later, so the launch resolves and the failure
  // reaches the page alone. It prints no error line, which leaves the exit code as the reason.
  writeProgram("vava", `${ready} setTimeout(() => process.exit(2), 200);`);
  await launchVAVA(page, true);
  // the older error must not be reported for this exit
  await eventually(() => expect(send).toHaveBeenLastCalledWith("error-received", true, "tavd exited with code 2"));
});

it("rejects at a line on its error output, but resolves later calls once it is ready", async () => {
  // The recorded starts add up over the tests, so only the difference counts.
  const startsBefore = readStarts("vava").length;
  // The signal handler is installed before the warning is written. Once the rejection has arrived,
  // the signal can no longer end the process by its default action.
  writeProgram("vava", `process.on("SIGUSR2", () => { ${ready} }); process.stderr.write("a warning\\n");`);
  await expect(launchVAVA(page, true)).rejects.toThrow("a warning");
  expect(send).toHaveBeenCalledWith("error-received", true, "a warning\n");
  // This call joins the process that is still running. It must not be awaited yet, because it
  // settles only after the signal below.
  const again = launchVAVA(page, true);
  process.kill(GetVavaPID()!, "SIGUSR2");
  await expect(again).resolves.toHaveProperty("rpc_host", "127.0.0.1");
  expect(readStarts("vava")).toHaveLength(startsBefore + 1);
});

it("informs the page about long database operations", async () => {
  writeProgram("vava", `print("Upgrading database to version 6\\n"); setTimeout(() => { ${ready} }, 50);`);
  await launchVAVA(page, true);
  expect(send).toHaveBeenCalledWith(
    "warning-received",
    true,
    expect.stringContaining("Upgrading database to version 6\n"),
  );
});

it("can be stopped while it starts, which the page does not show as an error", async () => {
  writeProgram("vava", "");
  const start = launchVAVA(page, true);
  // The launch first searches for a free port, so there is no process yet when `launchVAVA`
  // returns.
  await eventually(() => expect(GetVavaPID()).toBeDefined());
  const pid = GetVavaPID()!;
  // The expectation is attached before the stop, so that the rejection already has a handler when
  // it comes.
  const failed = expect(start).rejects.toThrow("tavd exited before it was ready");
  expect(closeVAVA()).toBe(true);
  // The PID is withdrawn at once, while the process itself may still be exiting. Its end is
  // checked after the rejection.
  expect(GetVavaPID()).toBeUndefined();
  await failed;
  expect(isProcessAlive(pid)).toBe(false);
  expect(send).not.toHaveBeenCalled();
});

it("listens on another port if a program uses the configured one", async () => {
  const other = createServer().listen(0, "localhost");
  onTestFinished(() => void other.close());
  await once(other, "listening");
  const appdata = path.join(home, "taken");
  mkdirSync(appdata);
  const { port: taken } = other.address() as AddressInfo;
  // The keys stand above any section, where `readCredentials` looks first. The user's file keeps
  // the taken port, and the replacement is passed as an argument.
  writeFileSync(path.join(appdata, "vava.conf"), `rpcuser=a\nrpcpass=b\nrpclisten=127.0.0.1:${taken}\n`);
  writeProgram("vava", ready);
  const { rpc_port } = await launchVAVA(page, true, appdata);
  expect(rpc_port).not.toBe(String(taken));
  expect(readStarts("vava").at(-1)).toContain(`--rpclisten=127.0.0.1:${rpc_port}`);
  expect(getVavaRpcCredentials()).toMatchObject({ rpc_port });
});

it("names the path at which a missing program is expected", async () => {
  // The new home has no programs. `findExecutable` is the first step that can fail here, before a
  // configuration is read or written.
  const { bin, remove } = createTestHome();
  onTestFinished(remove);
  const text = `The tavd executable does not exist. Expected to find it at ${bin}/vava`;
  await expect(launchVAVA(page, true)).rejects.toThrow(text);
});

// Credentials above the sections end the search, so in the first row the address in the section is
// ignored and mainnet's default port 9109 remains. In the second, `testnet=1` is no credential, so
// the section is still read. The values `ab#cd` and `p=q` must come through whole.
it.each([
  {
    name: "top-level credentials hide a section's address",
    text: "rpcuser=ab#cd\nrpcpass=p=q\n[Application Options]\nrpclisten=10.0.0.1:1\n",
    found: { rpc_user: "ab#cd", rpc_pass: "p=q", rpc_host: "127.0.0.1", rpc_port: "9109" },
  },
  {
    name: "a section is read when nothing stands above it",
    text: "testnet=1\n[Application Options]\nrpcuser=a\nrpcpass=b\nrpclisten=10.0.0.1:1\n",
    found: { rpc_user: "a", rpc_pass: "b", rpc_host: "10.0.0.1", rpc_port: "1" },
  },
])("uses the user's own configuration file: $name", ({ text, found }) => {
  const appdata = path.join(home, "own");
  mkdirSync(appdata, { recursive: true });
  writeFileSync(path.join(appdata, "vava.conf"), text);
  expect(readVavaConfig(false, appdata)).toEqual({
    ...found,
    rpc_cert: `${appdata}/rpc.cert`,
    rpc_key: `${appdata}/rpc.key`,
    configFile: appdata,
    vavaAppdata: appdata,
  });
});

// only root can give a file to somebody else
it.runIf(process.getuid?.() === 0)("uses no files that another user has put into its directory", () => {
  const appdata = path.join(home, "shared");
  mkdirSync(appdata);
  const certificate = path.join(appdata, "rpc.cert");
  symlinkSync(path.join(home, "a file"), certificate);
  // This changes the owner of the link itself, not of its target. Ownership is checked before
  // links, hence the message about another user.
  lchownSync(certificate, 1, 1);
  expect(() => readVavaConfig(true, appdata)).toThrow(`${certificate} belongs to another user`);
});

it.each(["rpc.key", "logs/vava.log"])("has the node write nothing through a link: %s", (name) => {
  // Each row gets its own directory, as a link left by the other one could be reported instead.
  const appdata = path.join(home, `unpacked with ${path.basename(name)}`);
  const link = path.join(appdata, name);
  mkdirSync(path.dirname(link), { recursive: true });
  symlinkSync(path.join(home, "a letter"), link);
  expect(() => readVavaConfig(true, appdata)).toThrow(`${link} is a link`);
});

it("lets the user move the usual data to another disk, but follows no other link there", () => {
  const { home, remove } = createTestHome();
  onTestFinished(remove);
  const usual = getVavaPath();
  const disk = path.join(home, "disk");
  for (const folder of [usual, disk]) mkdirSync(folder, { recursive: true });
  symlinkSync(disk, path.join(usual, "data"));
  expect(readVavaConfig(true).vavaAppdata).toBe(usual);
  // The first link is created through `data` and thus lies on the other disk, where a separate
  // search finds it. It still exists in the second round, but `logs` is reported, because links
  // outside `data` are looked at first.
  for (const link of [path.join(usual, "data", "height"), path.join(usual, "logs")]) {
    symlinkSync(path.join(home, "a letter"), link);
    expect(() => readVavaConfig(true)).toThrow(`${link} is a link`);
  }
});

it("replaces no certificate in a custom directory, whose node the user may also run himself", async () => {
  const { home, writeProgram, remove } = createTestHome();
  onTestFinished(remove);
  writeProgram("vava", ready);
  const files = ["rpc.cert", "rpc.key"].map((name) => path.join(home, name));
  for (const file of files) writeFileSync(file, "the user's own");
  // The new home has had no certificate upgrade, so the files survive because a directory is
  // given, not because the upgrade was done before.
  await launchVAVA(page, false, home);
  for (const file of files) expect(readFileSync(file, "utf8")).toBe("the user's own");
});

it("replaces an outdated certificate once, and keeps a copy", async () => {
  const { writeProgram, remove } = createTestHome();
  onTestFinished(remove);
  writeProgram("vava", ready);
  const directory = getAppDataDirectory();
  const certificate = path.join(directory, "rpc.cert");
  mkdirSync(directory, { recursive: true });
  writeFileSync(certificate, "old");
  await launchVAVA(page, false);
  // The script creates no certificate, so the removal stays visible. The missing key file is
  // skipped.
  expect(existsSync(certificate)).toBe(false);
  expect(readFileSync(path.join(directory, "backup", "rpc.cert"), "utf8")).toBe("old");
  expect(getGlobalCfg().get("is_rpc_tls_upgraded")).toBe(true);

  // A running node would be shared with the next call, and the upgrade step would not be reached a
  // second time.
  closeVAVA();
  await vava.stopped();
  writeFileSync(certificate, "new");
  await launchVAVA(page, false);
  expect(readFileSync(certificate, "utf8")).toBe("new");
});
