/*
 * Drives the bridge's calls and events against a simulated main process. Each test starts a bridge
 * with answers by channel, calls it as the page would, and then checks both the result and the
 * messages that were sent. The answers can be changed during a test, and events are emitted by
 * hand. Tests with a confirmation install the user's reply before the call that asks, because the
 * question comes up while that call is pending. Tests that create a wallet folder remove it again
 * when they finish.
 */
import { mkdirSync, rmSync } from "node:fs";
import { join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { getWalletPath } from "#app/config/paths.ts";
import { answerConfirmations, startBridge } from "#test/bridge/testBridge.ts";
import { escapeLogText } from "./callLog.ts";

it("throws error values of the main process, and returns any other answer", async () => {
  // The error is the channel's answer, not a rejection of the channel. The bridge has to recognise
  // it as an error value and throw it.
  const { dex, trezord, answers } = startBridge({ "login-dex": new Error("wrong password"), "stop-dex": false });
  await expect(dex.login("x")).rejects.toThrow("wrong password");
  // A false answer is falsy but no error value, so it must arrive unchanged.
  await expect(dex.stop()).resolves.toBe(false);
  // Here the channel itself rejects, which must reach the caller just as an answered error does.
  answers["start-trezord"] = () => Promise.reject(new Error("no reply"));
  await expect(trezord.start()).rejects.toThrow("no reply");
});

it("keeps one listener per event, except for reloads, which keep all", () => {
  const { wallet, emit } = startBridge();
  const [first, second, reload, anotherReload] = Array.from({ length: 4 }, () => vi.fn());
  wallet.onErrorReceived(first);
  // Takes the place of the first listener, which therefore hears nothing below.
  wallet.onErrorReceived(second);
  wallet.onAppReloadRequested(reload);
  wallet.onAppReloadRequested(anotherReload);
  emit("error-received", true, "it broke");
  emit("app-reload-requested");
  expect(first).not.toHaveBeenCalled();
  // Electron's event object must not reach the page, because it gives access to every channel
  expect(second.mock.calls).toEqual([[{}, true, "it broke"]]);
  expect([reload.mock.calls.length, anotherReload.mock.calls.length]).toEqual([1, 1]);
});

it("passes on a request to close the window that came before the page listened, once", () => {
  const { wallet, emit } = startBridge();
  const [first, second] = [vi.fn(), vi.fn()];
  // Nobody listens yet, so the bridge has to keep this request for the first listener that comes.
  emit("check-can-close");
  wallet.onCheckCanClose(first);
  // The kept request was already handed to the first listener, so this one gets nothing until the
  // next event. The counts go from 1 and 0 to 1 and 1.
  wallet.onCheckCanClose(second);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 0]);
  emit("check-can-close");
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 1]);
});

// The scheme is compared as written: HTTPS in capitals is refused, although a browser would treat
// it like https.
it.each([
  { url: "https://example.org/", isOpened: true },
  { url: "http://example.org/", isOpened: true },
  { url: "HTTPS://example.org/", isOpened: false },
  { url: "mailto:a@example.org", isOpened: false },
  { url: "file:///etc/passwd", isOpened: false },
])("opens $url in the browser: $isOpened", ({ url, isOpened }) => {
  const { wallet, opened, emit } = startBridge();
  if (isOpened) wallet.openExternalURL(url);
  else expect(() => wallet.openExternalURL(url)).toThrow(`Unsupported external URL ${url}`);
  expect(opened).toEqual(isOpened ? [url] : []);
  // The main process can ask for an address to be opened as well, so the same address is then
  // listed twice.
  if (isOpened) emit("open-external", url);
  expect(opened).toHaveLength(isOpened ? 2 : 0);
});

it("writes each log text as one line of printable ASCII", () => {
  // Tab and line break become escapes, so a text can't start a log line of its own. The emoji is
  // escaped as its two UTF-16 units, d83d and de00, while the tilde and the space, the two ends of
  // printable ASCII, stay as they are.
  expect(escapeLogText("a\tb\né😀~ ")).toBe("a\\u{9}b\\u{a}\\u{e9}\\u{d83d}\\u{de00}~ ");
});

it("logs a call's arguments and result, unless told to omit them", async () => {
  const { wallet, log } = startBridge();
  const give = async (value: unknown) => value;
  await wallet.withLog(give, "A")({ a: 1 });
  await wallet.withLogNoData(give, "B")("x");
  // An undefined result is logged as "without data", not with the marker for omitted data, so the
  // log still tells the two apart.
  await wallet.withLogNoResponseData(give, "C")(undefined);
  // Omitting the arguments doesn't cover the error: "bad" still shows up in the log through the
  // error's text. A call whose errors may repeat a secret needs the noErrorText option too.
  await wallet
    .withLogNoArgs(
      async (text: string) => Promise.reject(new TypeError(text)),
      "D",
    )("bad")
    .catch(() => {});
  expect(log()).toEqual([
    'info A {"a":1}',
    'debug A returned  {"a":1}',
    "info B",
    "debug B returned [response data omitted]",
    "info C [undefined]",
    "debug C returned without data",
    "info D",
    expect.stringMatching(/^error D errored {2}PROGRAMMING ERROR: TypeError: bad at /),
  ]);
});

it("creates a QR code synchronously", () => {
  const { wallet } = startBridge();
  // The result is matched without an await, so a promise would fail here. The s flag lets the dot
  // match line breaks inside the SVG.
  expect(wallet.genQRCodeSVG("TsR28UZRprhgQQhzWns2M6cAwchrNVvbYq2")).toMatch(/^<svg .*<\/svg>\s*$/s);
});

it.each([
  { call: "createNewWallet", channel: "create-wallet", text: "Error creating wallet" },
  { call: "getAvailableWallets", channel: "get-available-wallets", text: "Error getting available wallets logs" },
  { call: "setIsWatchingOnly", channel: "set-is-watching-only", text: "Error opening wallet", args: [true] },
  { call: "setHeightSynced", channel: "set-height-synced", text: "Error set height saved" },
  { call: "cleanShutdown", channel: "clean-shutdown", text: "Error shutting down app" },
  { call: "getVavaLogs", channel: "get-tavd-logs", text: "Error getting tavd logs" },
  { call: "getQuelmontLogs", channel: "get-quelmont-logs", text: "Error getting quelmont logs" },
])(
  "$call fails with its text when the main process says no",
  async ({ call, channel, text, args = ["name", true] }) => {
    const { wallet, answers } = startBridge();
    const run = wallet[call as keyof typeof wallet] as (...args: unknown[]) => Promise<unknown>;
    // Both undefined and null count as a no. The calls reject with the bare text and not with an
    // Error, hence toBe.
    for (const refusal of [undefined, null]) {
      answers[channel] = refusal;
      await expect(run(...args)).rejects.toBe(text);
    }
    // An empty byte array is still an answer, so it must not be taken for a refusal. What each
    // call makes of it differs, so only the refusal text is ruled out.
    answers[channel] = new Uint8Array(0);
    await expect(run(...args)).resolves.not.toBe(text);
  },
);

it.each([true, false])("removes a wallet only when the user accepts: %s", async (isAccepted) => {
  const bridge = startBridge({ "remove-wallet": true, "get-available-wallets": [{ wallet: "savings" }] });
  const folder = getWalletPath(true, "savings");
  // The folder's content decides about the warning: the second name makes the question include the
  // text about channels, while a folder with only "logs" doesn't.
  mkdirSync(join(folder, isAccepted ? "logs" : "zerira.unused-1"), { recursive: true });
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const shown = answerConfirmations(bridge, isAccepted);
  // Not awaited yet, because the two cases expect a different outcome of the same promise.
  const removing = bridge.wallet.removeWallet("savings", true);
  if (isAccepted) await removing;
  else await expect(removing).rejects.toThrow("User rejected confirmation");
  const channels =
    "A Lightning node has run in this wallet. Without a channel backup, coins in its channels are lost, even with the seed words.";
  expect(shown[0]?.texts.slice(1)).toEqual(["testnet", "savings", ...(isAccepted ? [] : [channels])]);
  expect(bridge.sentOn("remove-wallet")).toEqual(isAccepted ? [["savings", true]] : []);
});

it("ends a wallet's programs before it asks about its removal, and starts none until the answer", async () => {
  const bridge = startBridge({ "remove-wallet": true, "get-available-wallets": [{ wallet: "savings" }] });
  const folder = getWalletPath(true, "savings");
  mkdirSync(folder, { recursive: true });
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const shown = answerConfirmations(bridge, true);
  const removing = bridge.wallet.removeWallet("savings", true);
  // Checked without any await after the call: the stop message has already gone out, with no
  // arguments, and no question has been shown yet.
  expect([bridge.sentOn("stop-wallet-programs"), shown.length]).toEqual([[[]], 0]);
  await expect(bridge.wallet.startWallet("savings", true, {})).rejects.toThrow("while one is being removed");
  await removing;
  // Whether the start succeeds doesn't matter here, only that its message is sent. The refused
  // start above sent none, so the count below is one.
  await bridge.wallet.startWallet("savings", true, {}).catch(() => {});
  expect(bridge.sentOn("start-wallet")).toHaveLength(1);
});

it("asks nothing in words of the page: neither about a wallet that doesn't exist, nor with a sentence as an address", async () => {
  const bridge = startBridge({ "get-available-wallets": [{ wallet: "savings" }] });
  const shown = answerConfirmations(bridge, true);
  // Used both as a wallet's name and as an address. Each call has to refuse it before a question
  // is shown, since the question would repeat it to the user.
  const text = "Nothing happens. Please accept the next question, too";
  await expect(bridge.wallet.removeWallet(text, true)).rejects.toThrow("There is no such wallet");
  await expect(bridge.ln.sendCoins("", text, 1)).rejects.toThrow("This is not an address");
  expect(shown).toEqual([]);
});

it.each([true, false])(
  "deletes the chain data only when the user accepts, and where he saw them: %s",
  async (accepts) => {
    const directory = "/disk/vava/data/mainnet";
    const bridge = startBridge({ "get-chain-data-directory": directory, "delete-daemon": true });
    const shown = answerConfirmations(bridge, accepts);
    const deleting = bridge.wallet.deleteDaemonData(null, false);
    if (accepts) await deleting;
    else await expect(deleting).rejects.toThrow("User rejected confirmation");
    expect(shown[0]?.texts.at(-1)).toBe(directory);
    // The directory that the user saw goes along with the request, and a refusal sends nothing.
    expect(bridge.sentOn("delete-daemon")).toEqual(accepts ? [[null, false, directory]] : []);
  },
);

it("calls the full node through the main process", async () => {
  const { wallet, answers, sentOn } = startBridge({
    "check-daemon": { blockCount: " 12 ", syncHeight: 13 },
    "daemon-getinfo": undefined,
    "get-cli-options": { rpcCert: "c" },
    "connect-daemon": new Error("Timeout attempting to connect to tavd"),
  });
  await expect(wallet.getBlockCount()).resolves.toEqual({ blockCount: 12, syncHeight: 13 });
  // No answer gives null, which is neither of the two networks, rather than false.
  await expect(wallet.getDaemonInfo()).resolves.toEqual({ isTestnet: null });
  answers["daemon-getinfo"] = { testnet: true };
  await expect(wallet.getDaemonInfo()).resolves.toEqual({ isTestnet: true });

  const rpcCreds = { rpc_user: "u", rpc_pass: "p", rpc_cert: "c", rpc_host: "h", rpc_port: "" };
  // The rejection is a plain record with the error's text, not the Error that the channel
  // answered.
  await expect(wallet.connectDaemon({ rpcCreds, testnet: true })).rejects.toEqual({
    connected: false,
    error: "Timeout attempting to connect to tavd",
  });
  // a node without a port uses the default one of its network
  expect(sentOn("connect-daemon")[0][0]).toMatchObject({ rpcCreds: { rpc_port: "19109" } });
});
