import { EventEmitter } from "node:events";
import { mkdtempSync, realpathSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { offerFiles } from "./uploads.ts";

it.each([
  { title: "gives a chosen file to the page", chosen: "own", asks: false, isGiven: true },
  { title: "asks about a hasty choice", chosen: "own", isHasty: true, asks: true, isGiven: false },
  { title: "names the file to which a link leads", chosen: "link", asks: true, isGiven: false },
  { title: "gives the file that the user saw", chosen: "link", isAccepted: true, asks: true, isGiven: true },
])("$title", async ({ chosen, isHasty = false, isAccepted = false, asks, isGiven }) => {
  const directory = realpathSync(mkdtempSync(join(tmpdir(), "quelmont-uploads-")));
  onTestFinished(() => rmSync(directory, { recursive: true }));
  const own = join(directory, "own");
  writeFileSync(own, "");
  symlinkSync("own", join(directory, "link"));

  const sendCommand = vi.fn(async () => ({}));
  const page = {
    debugger: Object.assign(new EventEmitter(), { isAttached: () => true, attach: vi.fn(), sendCommand }),
  };
  const chooseSource = async () => ({ canceled: false, filePaths: [join(directory, chosen)], isHasty });
  const confirmRead = vi.fn(async () => isAccepted);
  offerFiles(page as never, { chooseSource, confirmRead } as never);
  page.debugger.emit("message", {}, "Page.fileChooserOpened", { mode: "selectSingle", backendNodeId: 7 });

  const given = () => sendCommand.mock.calls.filter(([command]: unknown[]) => command === "DOM.setFileInputFiles");
  await vi.waitFor(() => expect(confirmRead.mock.calls.length + given().length).toBeGreaterThan(0));
  await new Promise(setImmediate);
  expect(confirmRead.mock.calls).toEqual(asks ? [[own]] : []);
  expect(given()).toEqual(isGiven ? [["DOM.setFileInputFiles", { files: [own], backendNodeId: 7 }]] : []);
});
