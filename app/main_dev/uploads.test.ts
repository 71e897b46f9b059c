import { EventEmitter } from "node:events";
import { mkdtempSync, realpathSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { offerFiles } from "./uploads.ts";

it.each([
  { title: "gives chosen files to the page", chosen: "own", asked: [], isGiven: true },
  { title: "asks about a hasty choice", chosen: "own", isHasty: true, asked: ["other"], isGiven: false },
  { title: "names only the file to which a link leads", chosen: "link", asked: ["own"], isGiven: false },
  { title: "gives the file that the user saw", chosen: "link", isAccepted: true, asked: ["own"], isGiven: true },
])("$title", async ({ chosen, isHasty = false, isAccepted = false, asked, isGiven }) => {
  const directory = realpathSync(mkdtempSync(join(tmpdir(), "quelmont-uploads-")));
  onTestFinished(() => rmSync(directory, { recursive: true }));
  const inDirectory = (names: string[]) => names.map((name) => join(directory, name));
  for (const file of inDirectory(["other", "own"])) writeFileSync(file, "");
  symlinkSync("own", join(directory, "link"));

  const sendCommand = vi.fn(async () => ({}));
  const page = { debugger: Object.assign(new EventEmitter(), { attach: vi.fn(), sendCommand }) };
  const chooseSource = async () => ({ canceled: false, filePaths: inDirectory(["other", chosen]), isHasty });
  const confirmRead = vi.fn(async () => isAccepted);
  offerFiles(page as never, { chooseSource, confirmRead } as never);
  page.debugger.emit("message", {}, "Page.fileChooserOpened", { mode: "selectMultiple", backendNodeId: 7 });

  const given = () => sendCommand.mock.calls.filter(([command]: unknown[]) => command === "DOM.setFileInputFiles");
  await vi.waitFor(() => expect(confirmRead.mock.calls.length + given().length).toBeGreaterThan(0));
  await new Promise(setImmediate);
  expect(confirmRead.mock.calls.flat()).toEqual(inDirectory(asked));
  const files = inDirectory(["other", "own"]);
  expect(given()).toEqual(isGiven ? [["DOM.setFileInputFiles", { files, backendNodeId: 7 }]] : []);
});
