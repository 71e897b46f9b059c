/*
 * Checks which local files a page receives when it opens a file chooser. A fake page with a fake
 * debugger emits the event of the DevTools protocol, and the mocked sendCommand shows whether
 * files were handed over. The first test covers questions to the user and the copies, the second
 * covers files that are refused without a question.
 */
import { EventEmitter } from "node:events";
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { basename, dirname, join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { offerFiles } from "./uploads.ts";

// Each row chooses the file "other" and then the one in chosen; asked lists the files that the
// user is asked about. In the hasty row the user refuses "other", and "own" is not asked about.
it.each([
  { title: "gives chosen files to the page", chosen: "own", asked: [], isGiven: true },
  { title: "asks about a hasty choice", chosen: "own", isHasty: true, asked: ["other"], isGiven: false },
  { title: "names only the file to which a link leads", chosen: "link", asked: ["own"], isGiven: false },
  { title: "gives the file that the user saw", chosen: "link", isAccepted: true, asked: ["own"], isGiven: true },
])("$title", async ({ chosen, isHasty = false, isAccepted = false, asked, isGiven }) => {
  // The temporary folder can itself lie behind a link, and the paths are compared in their
  // resolved form.
  const directory = realpathSync(mkdtempSync(join(tmpdir(), "quelmont-uploads-")));
  onTestFinished(() => rmSync(directory, { recursive: true }));
  const inDirectory = (names: string[]) => names.map((name) => join(directory, name));
  for (const file of inDirectory(["other", "own"])) writeFileSync(file, `content of ${basename(file)}`);
  symlinkSync("own", join(directory, "link"));

  const sendCommand = vi.fn(async () => ({}));
  const page = Object.assign(new EventEmitter(), {
    debugger: Object.assign(new EventEmitter(), { attach: vi.fn(), sendCommand }),
  });
  const chooseSource = async () => ({ canceled: false, filePaths: inDirectory(["other", chosen]), isHasty });
  const confirmRead = vi.fn(async () => isAccepted);
  offerFiles(page as never, { chooseSource, confirmRead } as never);
  page.debugger.emit("message", {}, "Page.fileChooserOpened", { mode: "selectMultiple", backendNodeId: 7 });

  const given = () =>
    sendCommand.mock.calls.flatMap(([command, parameters]: unknown[]) =>
      command === "DOM.setFileInputFiles" ? (parameters as { files: string[] }).files : [],
    );
  // Waits for whichever comes first, a question or files, since the first row asks nothing.
  await vi.waitFor(() => expect(confirmRead.mock.calls.length + given().length).toBeGreaterThan(0));
  // Leaves a turn for a command that follows the answer.
  await new Promise(setImmediate);
  expect(confirmRead.mock.calls.flat()).toEqual(inDirectory(asked));
  // copies, which nobody can exchange before the page reads them
  const files = given();
  // Names and contents are compared, not paths, because the copies lie elsewhere. An accepted link
  // arrives under its target's name, "own".
  expect(files.map((file) => [basename(file), readFileSync(file, "utf8")])).toEqual(
    isGiven ? ["other", "own"].map((name) => [name, `content of ${name}`]) : [],
  );
  // The copies must last as long as the page, and be deleted with it.
  page.emit("destroyed");
  expect(files.filter(existsSync)).toEqual([]);
});

it.each([
  { title: "a wallet's database, wherever it lies", name: "copy.DB.old" },
  { title: "what could be a packed wallet", name: "backup.tar.gz" },
  { title: "a file of the application", name: ".config/quelmont/config.json" },
])("never gives the page $title", async ({ name }) => {
  const { home, remove } = createTestHome();
  onTestFinished(remove);
  const file = join(realpathSync(home), name);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, "keys");
  const sendCommand = vi.fn(async () => ({}));
  const chromium = Object.assign(new EventEmitter(), { attach: vi.fn(), sendCommand });
  const page = Object.assign(new EventEmitter(), { debugger: chromium });
  const showAlert = vi.fn(async () => {});
  // There is no confirmRead here: these files are refused with an alert, and the user can't allow
  // them.
  offerFiles(page as never, { chooseSource: async () => ({ filePaths: [file] }), showAlert } as never);
  chromium.emit("message", {}, "Page.fileChooserOpened", { mode: "selectSingle" });
  await vi.waitFor(() => expect(showAlert).toHaveBeenCalledWith(expect.stringContaining(`must not read ${file}`)));
  // Files handed over shortly after the alert would still be noticed below.
  await new Promise(setImmediate);
  expect(JSON.stringify(sendCommand.mock.calls)).not.toContain("setFileInputFiles");
});
