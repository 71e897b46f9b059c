/*
 * Runs `saveDownloads` against real folders, with imitations of Chromium's download, the window
 * and the dialogs. Each case sets what the user chooses and answers, and the order of the texts in
 * `seen` shows which questions and alerts came up. A `will-download` event starts a download,
 * whose content goes to a temporary folder first and reaches the folder under test only after the
 * dialogs. At the end, that folder's content is compared with what the case expects.
 */
import { EventEmitter } from "node:events";
import { mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { TestWindow } from "#test/mainProcess/testWindows.ts";
import { saveDownloads } from "./downloads.ts";

const directoryForTest = () => {
  const directory = mkdtempSync(join(tmpdir(), "quelmont-downloads-"));
  onTestFinished(() => rmSync(directory, { recursive: true }));
  return directory;
};

/** Chromium's side of a download, which ends once it has a path. */
class TestDownload extends EventEmitter {
  state = "completed";
  bytes = 0;
  getFilename = () => "orders, which nobody else can read or change.csv";
  getReceivedBytes = () => this.bytes;
  cancel = () => {
    this.state = "cancelled";
  };
  /**
   * Ends in a later turn of the event loop: `receive` sets the path before it listens for
   * "updated" and "done", and would miss events that came at once.
   */
  setSavePath = (file: string) =>
    setImmediate(() => {
      // A listener that finds too many bytes calls `cancel` during this event, so no file is
      // written and "done" carries "cancelled".
      this.emit("updated", {}, "progressing");
      if (this.state === "completed") writeFileSync(file, "new");
      this.emit("done", {}, this.state);
    });
}

const HUGE = 1e9;

it.each([
  { title: "saves a new file", shown: ["choose"], saved: "new" },
  { title: "asks about a hasty choice", isHasty: true, isAccepted: true, shown: ["choose", "save?"], saved: "new" },
  { title: "gives up a hasty choice", isHasty: true, shown: ["choose", "save?"], saved: undefined },
  { title: "asks about a linked folder", isLinked: true, shown: ["choose", "save?"], saved: undefined },
  { title: "keeps an existing file", existing: "old", shown: ["choose", "overwrite?"], saved: "old" },
  { title: "refuses a huge file", bytes: HUGE, shown: ["Error saving the file: The file is too large"] },
  { title: "reports a failure", name: "missing/file.txt", shown: ["choose", expect.stringContaining("ENOENT")] },
  ...["libtradec.so", ".bashrc.txt", "app/package.json"].map((name) => {
    // Each name fails for another reason: the first has no permitted ending, the second is hidden
    // despite its `.txt`, and the third is a `.json` that isn't directly in the user's usual
    // folder.
    const shown = ["choose", expect.stringContaining("must not write")];
    return { title: `runs no program by saving ${name}`, name, shown };
  }),
  {
    title: "changes no program's settings",
    name: "package.json",
    existing: "old",
    shown: [expect.anything(), expect.stringContaining("must not write")],
    saved: "old",
  },
])("$title", async ({ isHasty = false, isAccepted = false, bytes = 3, name = "orders.csv", ...test }) => {
  const { isLinked, existing, shown, saved } = test;
  const directory = directoryForTest();
  const link = join(directoryForTest(), "link");
  symlinkSync(directory, link);
  const temporary = directoryForTest();
  vi.stubEnv("TMPDIR", temporary);
  onTestFinished(() => void vi.unstubAllEnvs());
  const filePath = join(isLinked ? link : directory, name);
  if (existing) writeFileSync(filePath, existing);

  const seen: string[] = [];
  const show = (text: string, answer: unknown) => async () => {
    seen.push(text);
    return answer;
  };
  const dialogs = {
    chooseTarget: async (proposed: string) => {
      // The name is cut to 40 characters, in the middle of "change", and keeps its ending. A
      // mismatch rejects inside `save`, which shows it as an alert, so it turns up in `seen`.
      expect(proposed).toBe(join(directory, "orders, which nobody else can read or ch.csv"));
      return show("choose", { filePath, isHasty })();
    },
    confirmSave: show("save?", isAccepted),
    confirmOverwrite: show("overwrite?", isAccepted),
    showAlert: (text: string) => show(text, undefined)(),
  };
  const session = new EventEmitter();
  const window = new TestWindow();
  Object.assign(window.contents, { session });
  saveDownloads(directory, window.asWindow, dialogs as never);

  const isRefused = (bytes: number) => {
    const preventDefault = vi.fn();
    session.emit("will-download", { preventDefault }, Object.assign(new TestDownload(), { bytes }));
    return preventDefault.mock.calls.length > 0;
  };
  // The second download arrives while the first is still being received, and is turned away.
  expect([isRefused(bytes), isRefused(bytes)]).toEqual([false, true]);
  await vi.waitFor(() => expect(seen).toEqual(shown));
  // the next one is accepted once everything has been answered
  await vi.waitFor(() => expect(isRefused(HUGE)).toBe(false));
  // The huge download that was accepted just before ends without a dialog to choose a file, so it
  // adds nothing here.
  expect(readdirSync(directory)).toEqual(saved ? [name] : []);
  if (saved) expect(readFileSync(filePath, "utf8")).toBe(saved);
});
