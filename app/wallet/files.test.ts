import * as fs from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { startBridge } from "#test/bridge/testBridge.ts";

let directory: string;
let path: string;
beforeEach(() => {
  directory = fs.mkdtempSync(join(tmpdir(), "quelmont-files-"));
  path = join(directory, "export.csv");
});
afterEach(() => fs.rmSync(directory, { recursive: true }));

const read = () => fs.readFileSync(path, "utf8");
const modeOf = () => fs.statSync(path).mode & 0o777;

it("writes a new file without a confirmation, readable for its owner only", () => {
  const { fs: files, sentOn } = startBridge();
  const handle = files.openWritable(path);
  files.writeSync(handle, "é,");
  const bytes = Uint8Array.of(0x31, 0x32);
  expect(files.writeSync(handle, bytes)).toBe(2);
  bytes.fill(0);
  files.closeSync(handle);
  expect({ text: read(), mode: modeOf() }).toEqual({ text: "é,12", mode: 0o600 });
  expect(sentOn("confirm-file-overwrite")).toEqual([]);
  expect(() => files.closeSync(handle)).toThrow(`id ${handle} not a previously opened file`);
});

it("replaces an existing file when the new one is complete, and only if the user agrees", () => {
  fs.writeFileSync(path, "old", { mode: 0o640 });
  const { fs: files, answers, sentOn } = startBridge({ "confirm-file-overwrite": false });
  expect(() => files.openWritable(path)).toThrow("User canceled file overwrite");
  answers["confirm-file-overwrite"] = true;
  const handle = files.openWritable(path);
  files.writeSync(handle, "new");
  const other = files.openWritable(path);
  files.writeSync(other, "half");
  files.closeSync(other, true);
  expect(read()).toBe("old");
  files.closeSync(handle);
  expect({ text: read(), mode: modeOf() }).toEqual({ text: "new", mode: 0o640 });
  expect(sentOn("confirm-file-overwrite")).toEqual([[path], [path], [path]]);
});

it("asks again when the file was written since it was opened", () => {
  const { fs: files, answers, sentOn } = startBridge({ "confirm-file-overwrite": false });
  const missing = files.openWritable(path);
  fs.writeFileSync(path, "the user's own");
  expect(() => files.closeSync(missing)).toThrow("User canceled file overwrite");
  answers["confirm-file-overwrite"] = true;
  const existing = files.openWritable(path);
  fs.writeFileSync(path, "changed meanwhile");
  answers["confirm-file-overwrite"] = false;
  expect(() => files.closeSync(existing)).toThrow("User canceled file overwrite");
  expect(read()).toBe("changed meanwhile");
  expect(sentOn("confirm-file-overwrite")).toHaveLength(3);
});

it("leaves no file behind when the page is closed before the end", () => {
  const { fs: files } = startBridge();
  files.writeSync(files.openWritable(path), "half");
  expect(fs.readdirSync(directory)).toEqual([]);
});

it("reports no finished export when the file cannot be replaced", () => {
  const { fs: files } = startBridge({ "confirm-file-overwrite": true });
  const handle = files.openWritable(path);
  files.writeSync(handle, "all");
  fs.mkdirSync(path);
  expect(() => files.closeSync(handle)).toThrow("EISDIR");
  expect(fs.readdirSync(directory)).toEqual(["export.csv"]);
});

it.each([
  { place: "a directory that is missing", at: () => join(directory, "no", "export.csv"), code: "ENOENT" },
  { place: "a directory itself", at: () => directory, code: "EISDIR" },
])("throws the system's error for $place", ({ at, code }) => {
  vi.spyOn(console, "error").mockReturnValue();
  const { fs: files } = startBridge({ "confirm-file-overwrite": true });
  expect(() => files.openWritable(at())).toThrow(code);
});

it("accepts only the encoding when reading: a flag could empty the file", () => {
  fs.writeFileSync(path, "old");
  const { fs: files } = startBridge();
  expect(files.readFileSync(path, { encoding: "utf8", flag: "w+" } as { encoding: "utf8" })).toBe("old");
  expect(files.readFileSync(path)).toEqual(Buffer.from("old"));
  expect(read()).toBe("old");
});

it("uses no file in the application's own folders, and returns no other file in place of a certificate", () => {
  fs.writeFileSync(path, "secret");
  const { fs: files, wallet } = startBridge({ "is-protected-path": true });
  const refusal = "lies in a folder of the application";
  expect(() => files.openWritable(path)).toThrow(refusal);
  expect(() => files.readFileSync(path)).toThrow(refusal);
  expect(() => wallet.getVavaCert(path)).toThrow("is no certificate");
});
