/*
 * Runs the file helpers on real files, links and modes in a temporary directory, which is created
 * anew for each test and removed afterwards. Reading and backups come first, then where links
 * lead, and finally replacing files. Several tests check what a refused operation leaves behind,
 * as well as the refusal itself.
 */
import * as fs from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterEach, beforeEach, expect, it } from "vitest";
import { followLinks, makeFileBackup, readFileBackward, replaceChosenFile, replaceFile } from "./files.ts";

let directory: string;
const inside = (name: string) => join(directory, name);

beforeEach(() => {
  directory = fs.mkdtempSync(join(tmpdir(), "quelmont-files-"));
});

afterEach(() => fs.rmSync(directory, { recursive: true }));

// Of 9 bytes, reading starts at 9 - 5 = 4, which gives "56789"; a file of up to 5 bytes is read
// from 0.
it.each([
  { content: "", tail: "" },
  { content: "1234", tail: "1234" },
  { content: "12345", tail: "12345" },
  { content: "123456789", tail: "56789" },
])("the last 5 bytes of $content are $tail", async ({ content, tail }) => {
  fs.writeFileSync(inside("log"), content);
  expect((await promisify(readFileBackward)(inside("log"), 5))?.toString()).toBe(tail);
});

it("an unreadable file is an error for the callback", async () => {
  await expect(promisify(readFileBackward)(inside("none"), 5)).rejects.toThrow("ENOENT");
});

it("a backup replaces the previous one; a missing file is refused", () => {
  fs.writeFileSync(inside("rpc.key"), "old");
  makeFileBackup(inside("rpc.key"), inside("backup"));
  fs.writeFileSync(inside("rpc.key"), "new");
  expect(makeFileBackup(inside("rpc.key"), inside("backup"))).toBe(true);
  expect(fs.readFileSync(inside("backup/rpc.key"), "utf8")).toBe("new");
  expect(() => makeFileBackup(inside("none"), inside("backup"))).toThrow("File does not exists");
});

it("links lead to the file that the system would open, or to none", () => {
  fs.writeFileSync(inside("secret"), "");
  fs.symlinkSync("secret", inside("link"));
  // The temporary directory may itself lie behind a link, so the expected path is resolved too.
  expect(followLinks(inside("link"))).toBe(fs.realpathSync(inside("secret")));
  // Neither "new" nor "file" exists: the nearest existing folder is resolved, and the missing
  // names are appended.
  expect(followLinks(inside("new/file"))).toBe(join(fs.realpathSync(directory), "new/file"));

  // The open descriptor still leads to the deleted file, so the path exists although no name
  // belongs to it any more.
  const deleted = fs.openSync(inside("deleted"), "w");
  fs.rmSync(inside("deleted"));
  expect(() => followLinks(`/proc/self/fd/${deleted}`)).toThrow("without a proper name");
  fs.closeSync(deleted);

  // Node takes both names for the same one
  const nameless = Buffer.concat([Buffer.from(inside("/")), Buffer.of(0xff)]);
  fs.writeFileSync(nameless, "");
  fs.symlinkSync("secret", inside("\ufffd"));
  fs.symlinkSync(Buffer.of(0xff), inside("to nameless"));
  // Read as text, the byte 0xff becomes U+FFFD, which is the name of the other link. Returning
  // that name would lead on to "secret", so the bytes are compared and the path is refused.
  expect(() => followLinks(inside("to nameless"))).toThrow("without a proper name");
});

it("a replaced file keeps its mode; a failed replacement leaves no temporary file", () => {
  fs.writeFileSync(inside("conf"), "old");
  // A usual umask such as 022 would reduce this mode to 0o644 on creation, so the test notices if
  // the mode isn't set again.
  fs.chmodSync(inside("conf"), 0o666);
  replaceFile(inside("conf"), "new");
  expect(fs.statSync(inside("conf")).mode & 0o777).toBe(0o666);

  // A file can't be renamed over a directory, so this fails only after the temporary file has been
  // written.
  fs.mkdirSync(inside("taken"));
  expect(() => replaceFile(inside("taken"), "new")).toThrow();
  expect(fs.readdirSync(directory)).toEqual(["conf", "taken"]);
});

it("writes a chosen file for its owner only, and nothing where its folder leads elsewhere by now", () => {
  for (const folder of ["shared", "own"]) fs.mkdirSync(inside(folder));
  const chosen = inside("shared/backup");
  replaceChosenFile(chosen, "new");
  expect([fs.readFileSync(chosen, "utf8"), fs.statSync(chosen).mode & 0o777]).toEqual(["new", 0o600]);

  // The same name as the chosen file: a write through the swapped folder would overwrite this
  // content.
  fs.writeFileSync(inside("own/backup"), "dear");
  fs.renameSync(inside("shared"), inside("moved"));
  fs.symlinkSync(inside("own"), inside("shared"));
  // Only Linux offers the descriptor paths for this check; elsewhere the path is used as it is, so
  // the call is left out.
  if (process.platform === "linux") expect(() => replaceChosenFile(chosen, "newer")).toThrow("leads to another place");
  expect(fs.readdirSync(inside("own"))).toEqual(["backup"]);
  expect(fs.readFileSync(inside("own/backup"), "utf8")).toBe("dear");
});
