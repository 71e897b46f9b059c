/*
 * Checks which files a page can read, write or hand to the full node through the bridge, and when
 * the user is asked first. A test starts a bridge with prepared answers of the main process, lets
 * the user pick a path in a dialog or agree to it through `confirmPath`, and then tries to use it.
 * The files, folders and links are real ones in a temporary directory, so that links can be
 * swapped between the steps. `sentOn` and the list from `answerConfirmations` show which questions
 * were asked. Answers can be changed while a test runs, and the next question gets the new one.
 */
import * as fs from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setAppdataPath, setRemoteCredentials } from "#app/config/index.ts";
import { answerConfirmations, startBridge, useTemporaryHome } from "#test/bridge/testBridge.ts";

/**
 * Assigned before each test, so code that runs while the tests are being collected, such as the
 * tables of `it.each`, can't use their values yet.
 */
let directory: string;
let path: string;
let restoreHome: () => void;
beforeEach(() => {
  restoreHome = useTemporaryHome();
  directory = fs.mkdtempSync(join(tmpdir(), "quelmont-files-"));
  // Just a name: there is no file until a test writes one, so at first an export counts as new.
  path = join(directory, "export.csv");
});
afterEach(() => {
  // Removes links themselves and not what they point to.
  fs.rmSync(directory, { recursive: true });
  restoreHome();
});

/** Starts a bridge whose user has chosen one file in both dialogs. */
const choose = async (file: string, answers: Record<string, unknown> = {}) => {
  // The save dialog permits writing and the open dialog reading, so the file can be used for both.
  // The given answers come last and can therefore replace those of the dialogs.
  const bridge = startBridge({
    "show-save-dialog": { canceled: false, filePath: file },
    "show-open-dialog": { canceled: false, filePaths: [file] },
    ...answers,
  });
  await Promise.all([bridge.wallet.showSaveDialog(), bridge.wallet.showOpenDialog()]);
  return bridge;
};

const read = () => fs.readFileSync(path, "utf8");
/**
 * The mask removes the bits for the file type: 0o100600 becomes 0o600.
 */
const modeOf = () => fs.statSync(path).mode & 0o777;

it("writes a new file without a confirmation, readable for its owner only", async () => {
  const { fs: files, sentOn } = await choose(path);
  const handle = files.openWritable(path);
  files.writeSync(handle, "é,");
  const bytes = Uint8Array.of(0x31, 0x32);
  expect(files.writeSync(handle, bytes)).toBe(2);
  // The caller may reuse its buffer after `writeSync`. If the bridge had kept a reference, the
  // file would end in two zero bytes instead of "12".
  bytes.fill(0);
  files.closeSync(handle);
  expect({ text: read(), mode: modeOf() }).toEqual({ text: "é,12", mode: 0o600 });
  expect(sentOn("confirm-file-overwrite")).toEqual([]);
  // Closing forgets the handle, so it can't be closed twice.
  expect(() => files.closeSync(handle)).toThrow(`id ${handle} not a previously opened file`);
});

it("replaces an existing file when the new one is complete, and only if the user agrees", async () => {
  // A mode other than 0o600, so that the check at the end can tell the new file's mode from the
  // old one's.
  fs.writeFileSync(path, "old", { mode: 0o640 });
  const { fs: files, answers, sentOn, wallet } = await choose(path, { "confirm-file-overwrite": false });
  expect(() => files.openWritable(path)).toThrow("User canceled file overwrite");
  // The refusal has used up the choice as well. Even with this answer the next attempt fails,
  // until a dialog has returned the path again.
  answers["confirm-file-overwrite"] = true;
  // the page could wait until the user expects the question
  expect(() => files.openWritable(path)).toThrow("The user did not choose");
  await wallet.showSaveDialog();
  const handle = files.openWritable(path);
  files.writeSync(handle, "new");
  // Two exports of one path can be open together, each with its own content. The second is closed
  // with `true`, which discards it, so the file still holds "old" until the first is closed.
  const other = files.openWritable(path);
  files.writeSync(other, "half");
  files.closeSync(other, true);
  expect(read()).toBe("old");
  files.closeSync(handle);
  // somebody else could have put the file there
  expect({ text: read(), mode: modeOf() }).toEqual({ text: "new", mode: 0o600 });
  // The three are the refused attempt and the two handles. The attempt without a choice failed
  // before any question, and closing asked nothing since the file had not changed.
  expect(sentOn("confirm-file-overwrite")).toEqual([[path], [path], [path]]);
});

it("asks again when the file was written since it was opened", async () => {
  const { fs: files, answers, sentOn, wallet } = await choose(path, { "confirm-file-overwrite": false });
  // Neither is asked about, because there is no file yet. The file that appears next makes the
  // first `closeSync` ask; the refusal ends the choice, so the second fails without a question.
  const [missing, other] = [files.openWritable(path), files.openWritable(path)];
  fs.writeFileSync(path, "the user's own");
  expect(() => files.closeSync(missing)).toThrow("User canceled file overwrite");
  expect(() => files.closeSync(other)).toThrow("The user did not choose");
  await wallet.showSaveDialog();
  answers["confirm-file-overwrite"] = true;
  const existing = files.openWritable(path);
  // The consent was for the contents at the time of opening. Other contents need a new question,
  // the third after those for `missing` and for opening `existing`.
  fs.writeFileSync(path, "changed meanwhile");
  answers["confirm-file-overwrite"] = false;
  expect(() => files.closeSync(existing)).toThrow("User canceled file overwrite");
  expect(read()).toBe("changed meanwhile");
  expect(sentOn("confirm-file-overwrite")).toHaveLength(3);
});

it("names the file that it would replace, not a link that another user has put there", async () => {
  const target = join(directory, "wallet.db");
  fs.writeFileSync(target, "coins");
  fs.symlinkSync(target, path);
  const bridge = await choose(path);
  // The dialog did return this path, but its choice does not cover the file behind the link. The
  // questions below name `wallet.db`, not `export.csv`.
  expect(() => bridge.fs.openWritable(path)).toThrow("The user did not choose");
  const shown = answerConfirmations(bridge, true);
  await bridge.fs.confirmPath(path, "write");
  await bridge.fs.confirmPath(path, "read");
  expect(shown.map(({ texts }) => texts)).toEqual([
    ["Overwrite the contents of the following file?", target],
    ["Read the following file?", target],
  ]);
});

it.each([
  { what: "file", use: "read", properties: ["openFile"], question: "Read the following file?" },
  { what: "folder", use: "nodeData", properties: ["openDirectory"], question: "Let the full node store its data" },
] as const)("asks about a $what from an open dialog if it is a link, or lies behind one", async (linked) => {
  const { use, properties, question } = linked;
  const own = join(directory, "private/own");
  fs.mkdirSync(own, { recursive: true });
  // A relative target is resolved from the folder that holds the link, so both links lead into
  // `directory`.
  fs.symlinkSync("private/own", join(directory, "link"));
  fs.symlinkSync("private", join(directory, "folder"));
  const [link, below] = [join(directory, "link"), join(directory, "folder/own")];
  const bridge = startBridge({ "show-open-dialog": { canceled: false, filePaths: [own, link, below] } });
  await bridge.wallet.showOpenDialog({ properties: [...properties] });
  const shown = answerConfirmations(bridge, true);
  // Three paths, all leading to the same folder, and two questions: `own` was accepted with the
  // dialog, while the other two are asked about under its real name.
  for (const path of [own, link, below]) await bridge.fs.confirmPath(path, use);
  const asked = { title: "Confirm Path", texts: [expect.stringContaining(question), own] };
  expect(shown).toEqual([asked, asked]);
});

it("asks about a path that was chosen too soon, perhaps by keys that were meant for the page", async () => {
  fs.writeFileSync(path, "");
  // One object serves both dialogs: the save dialog's answer is in `filePath`, the open dialog's
  // in `filePaths`.
  const answer = { canceled: false, filePath: path, filePaths: [path], isHasty: true };
  const bridge = await choose(path, { "show-save-dialog": answer, "show-open-dialog": answer });
  const shown = answerConfirmations(bridge, true);
  for (const use of ["read", "write"] as const) await bridge.fs.confirmPath(path, use);
  // One question for reading and one for writing, since consent to one use does not cover the
  // other.
  expect(shown.map(({ texts }) => texts[1])).toEqual([path, path]);
});

it("asks about a file from a save dialog if its folder is a link", async () => {
  const own = join(directory, "private");
  fs.mkdirSync(own);
  fs.symlinkSync("private", join(directory, "exports"));
  const linked = join(directory, "exports/all.csv");
  const bridge = await choose(linked);
  expect(() => bridge.fs.openWritable(linked)).toThrow("The user did not choose");
  const shown = answerConfirmations(bridge, true);
  await bridge.fs.confirmPath(linked, "write");
  // The folder is shown by its real name and the file's name is kept. As there is no such file
  // yet, the question is about saving and not about overwriting.
  expect(shown.map(({ texts }) => texts)).toEqual([["Save to the following file?", join(own, "all.csv")]]);
});

it("writes to no other folder that has taken the place of the chosen one", async () => {
  const folder = join(directory, "shared");
  const other = join(directory, "private");
  for (const one of [folder, other]) fs.mkdirSync(one);
  const { fs: files } = await choose(join(folder, "export.csv"));
  const handle = files.openWritable(join(folder, "export.csv"));
  fs.rmSync(folder, { recursive: true });
  fs.symlinkSync(other, folder);
  // The path is checked again on closing. At the time of opening it was still the chosen folder,
  // so a check there alone would let the export land in `private`.
  expect(() => files.closeSync(handle)).toThrow("The user did not choose");
  expect(fs.readdirSync(other)).toEqual([]);
});

it("leaves no file behind when the page is closed before the end", async () => {
  const { fs: files } = await choose(path);
  files.writeSync(files.openWritable(path), "half");
  // The handle is still open: what has been written so far must not lie in the chosen folder under
  // any name.
  expect(fs.readdirSync(directory)).toEqual([]);
});

it("reports no finished export when the file cannot be replaced", async () => {
  const { fs: files } = await choose(path, { "confirm-file-overwrite": true });
  const handle = files.openWritable(path);
  files.writeSync(handle, "all");
  // A directory can't be replaced by a file, so this makes the last step fail after everything was
  // written. The listing then shows that no partial file stays beside it.
  fs.mkdirSync(path);
  expect(() => files.closeSync(handle)).toThrow("EISDIR");
  expect(fs.readdirSync(directory)).toEqual(["export.csv"]);
});

it.each([
  { place: "a directory that is missing", at: () => join(directory, "no", "export.csv"), code: "ENOENT" },
  { place: "a directory itself", at: () => fs.mkdirSync(path, { recursive: true }) ?? path, code: "EISDIR" },
])("throws the system's error for $place", async ({ at, code }) => {
  vi.spyOn(console, "error").mockReturnValue();
  const { fs: files } = await choose(at(), { "confirm-file-overwrite": true });
  // The second call of `at` finds the directory in place; `mkdirSync` then returns undefined, and
  // `?? path` still gives the path.
  expect(() => files.openWritable(at())).toThrow(code);
});

it("accepts only the encoding when reading: a flag could empty the file", async () => {
  fs.writeFileSync(path, "TRZ old");
  const { fs: files } = await choose(path);
  // The flag "w+" empties a file on opening, so passing it on would return "" and destroy the
  // contents. The cast is needed because the type admits no flag.
  expect(files.readFileSync(path, { encoding: "utf8", flag: "w+" } as { encoding: "utf8" })).toBe("TRZ old");
  expect(files.readFileSync(path)).toEqual(Buffer.from("TRZ old"));
  expect(read()).toBe("TRZ old");
});

it("uses no path that the user did not choose for it, and keeps the settings that contain chosen ones", async () => {
  // The path is chosen for reading alone, so the first attempt below must fail although the path
  // is known. The others use a path that was not chosen, or this one as the node's directory.
  const { fs: files, wallet, sentOn } = startBridge({ "show-open-dialog": { canceled: false, filePaths: [path] } });
  await wallet.showOpenDialog();
  const other = `${path}.bak`;
  const rpcCreds = { rpc_user: "u", rpc_pass: "p", rpc_cert: other, rpc_host: "h", rpc_port: "1" };
  const attempts: (() => unknown)[] = [
    () => files.openWritable(path),
    () => files.readFileSync(other),
    () => wallet.getVavaCert(other),
    () => wallet.setAppdataPath(path),
    () => wallet.setRemoteCredentials("u", "p", other, "h", "1"),
    () => wallet.startDaemon({ appdata: directory }, true),
    () => wallet.startDaemon({ rpcCreds }, true),
    () => wallet.connectDaemon({ rpcCreds }),
    () => wallet.deleteDaemonData(directory, true),
  ];
  for (const attempt of attempts) {
    // The async wrapper turns a direct throw into a rejection, so that one check fits both kinds
    // of method. The text of the attempt names it if the check fails.
    await expect((async () => attempt())(), String(attempt)).rejects.toThrow("The user did not choose");
  }
  for (const key of ["appdata_path", "remote_credentials"]) {
    expect(() => wallet.getGlobalCfg().set(key, directory)).toThrow("Cannot set global config key");
  }
  // The refusal has to come before the main process hears of the path.
  for (const channel of ["start-daemon", "connect-daemon", "delete-daemon"]) expect(sentOn(channel)).toEqual([]);
});

it("doesn't let the page have the full node's certificate replaced once more", () => {
  const set = () => startBridge().wallet.getGlobalCfg().set("is_rpc_tls_upgraded", false);
  expect(set).toThrow("Cannot set global config key 'is_rpc_tls_upgraded' from UI code");
});

it("reads the file that was chosen, not another one to which the same path leads through a link", async () => {
  fs.writeFileSync(path, "TRZ chosen");
  const { fs: files } = await choose(path);
  fs.mkdirSync(join(directory, "other/folder"), { recursive: true });
  fs.writeFileSync(join(directory, "other/export.csv"), "secret");
  fs.symlinkSync(join(directory, "other/folder"), join(directory, "link"));
  // Read as text, the path is that of the chosen file. The system would follow `link` to
  // `other/folder` first, go up to `other` and open the file with "secret". The string is put
  // together by hand because `join` would remove `link/..`.
  expect(files.readFileSync(`${directory}/link/../export.csv`, "utf8")).toBe("TRZ chosen");
});

it("asks once about a path that was typed, and not again before it overwrites the file", async () => {
  const bridge = startBridge({ "confirm-file-overwrite": false });
  const { fs: files, sentOn } = bridge;
  answerConfirmations(bridge, false);
  await expect(files.confirmPath(path, "write")).rejects.toThrow("User rejected confirmation");
  // A rejected question leaves no permission behind.
  expect(() => files.openWritable(path)).toThrow("The user did not choose");

  fs.writeFileSync(path, "old");
  const shown = answerConfirmations(bridge, true);
  for (const typed of [path, join(directory, "x/../export.csv")]) await files.confirmPath(typed, "write");
  expect(shown).toEqual([{ title: "Confirm Path", texts: ["Overwrite the contents of the following file?", path] }]);
  // The channel would answer false, yet this succeeds: the consent to overwriting was already
  // given in `confirmPath`. It covers one export, so the next attempt asks on the channel and is
  // canceled.
  files.closeSync(files.openWritable(path));
  expect(read()).toBe("");
  expect(sentOn("confirm-file-overwrite")).toEqual([]);
  // the next content is another one
  expect(() => files.openWritable(path)).toThrow("User canceled file overwrite");

  // The character U+202E reverses the direction of what follows, so "vsc.pth" would appear as
  // "htp.csv" in the question.
  await expect(files.confirmPath("/home/me/\u202evsc.pth", "write")).rejects.toThrow("can't be shown");
});

it.each(["read", "write", "nodeData"] as const)("uses a confirmed path only where it led then: %s", async (use) => {
  const [seen, other, link] = ["seen", "other", "link"].map((name) => join(directory, name));
  for (const folder of [seen, other]) fs.mkdirSync(folder);
  fs.symlinkSync(seen, link);
  const typed = join(link, "config.csv");
  const bridge = startBridge();
  const shown = answerConfirmations(bridge, true);
  await bridge.fs.confirmPath(typed, use);
  // The typed path stays the same while its link now leads to `other`. The permission belongs to
  // the place that was shown, so it no longer fits.
  fs.rmSync(link);
  fs.symlinkSync(other, link);
  fs.writeFileSync(join(other, "config.csv"), "secret");
  const uses = {
    read: () => bridge.fs.readFileSync(typed),
    write: () => bridge.fs.openWritable(typed),
    nodeData: () => bridge.wallet.setAppdataPath(typed),
  };
  // Just the function for the confirmed use is run; the others in the table are not called.
  expect(uses[use]).toThrow("The user did not choose");
  await bridge.fs.confirmPath(typed, use);
  expect(shown.map(({ texts }) => texts[1])).toEqual([join(seen, "config.csv"), join(other, "config.csv")]);
});

it("remembers the place that a question showed, even if the path changes before the answer", async () => {
  const [seen, other, link] = ["seen", "other", "link"].map((name) => join(directory, name));
  for (const folder of [seen, other]) fs.mkdirSync(folder);
  fs.symlinkSync(seen, link);
  const bridge = startBridge();
  answerConfirmations(bridge, true);
  // Not awaited yet, so that the link changes between the question and its answer. The permission
  // must go to the folder in `seen`, which the path has left by then.
  const confirmed = bridge.fs.confirmPath(join(link, "config.csv"), "write");
  fs.rmSync(link);
  fs.symlinkSync(other, link);
  await confirmed;
  expect(() => bridge.fs.openWritable(join(link, "config.csv"))).toThrow("The user did not choose");
});

it("tells the page nothing about a path before the question", async () => {
  fs.writeFileSync(path, "");
  const bridge = startBridge();
  const shown = answerConfirmations(bridge, false);
  // A file that exists, a path below a file and one in a missing folder: the same rejection for
  // each, after a question, so the page can't learn from it what exists.
  for (const typed of [path, join(path, "below"), join(directory, "missing/file")]) {
    await expect(bridge.fs.confirmPath(typed, "write")).rejects.toThrow("User rejected confirmation");
  }
  expect(shown).toHaveLength(3);
});

it("asks no more about the paths of an earlier run, and about none that the node itself uses", async () => {
  const { fs: files, wallet } = startBridge({ "get-tavd-rpc-credentials": { rpc_cert: "/node/rpc.cert" } });
  await files.confirmPath("/node/rpc.cert", "read");
  // Stores the setting directly, as an earlier run would have left it, and not through the bridge.
  // The bridge is already running, so it has to consult the setting when it checks a path.
  setAppdataPath("/node");
  await files.confirmPath("/node", "nodeData");
  wallet.setAppdataPath("/node");
  setRemoteCredentials("u", "p", "/remote/rpc.cert", "h", "1");
  await files.confirmPath("/remote/rpc.cert", "read");
});

it("has the page write only lists, and read no wallet, whatever the user has agreed to", async () => {
  const certificate = "-----BEGIN CERTIFICATE-----\nMIIB\n-----END CERTIFICATE-----";
  fs.writeFileSync(path, `packed: keys ${certificate} keys`);
  const packed = await choose(path);
  expect(() => packed.fs.readFileSync(path)).toThrow("no firmware");
  // Just the certificate is returned, without the text around it, so other contents of a chosen
  // file don't reach the page this way.
  expect(packed.wallet.getVavaCert(path).toString()).toBe(certificate);
  const [program, database] = ["quelmont.desktop", "wallet.db"].map((name) => join(directory, name));
  fs.writeFileSync(database, "keys");
  // No path was chosen here, and still the error is about the ending: that rule is checked before
  // the choice.
  expect(() => startBridge({}).fs.openWritable(program)).toThrow("must end with .csv");
  const { fs: files, wallet } = await choose(database);
  for (const readAll of [files.readFileSync, wallet.getVavaCert])
    expect(() => readAll(database)).toThrow("wallet's keys");
  const own = join(wallet.getAppDataDirectory(), "list.csv");
  // Even a choice in the dialog does not open the wallet's own data directory for writing. Inside
  // `then`, the direct throw becomes a rejection.
  await expect(choose(own).then(({ fs }) => fs.openWritable(own))).rejects.toThrow("is hidden");
});
