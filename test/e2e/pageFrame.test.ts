/** Tests the page's theme, language and menu in the real window. */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import type { GlobalConfig } from "#app/constants/config.ts";
import { reloadBy, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, makeHome, openTab, openWallet } from "#test/harness/wallet.ts";

const startWith = async (settings: Partial<GlobalConfig>) => startApplication({ home: await makeHome(settings) });

it("opens in the stored theme and language, without a flash of another one", async () => {
  const quelmont = await startWith({ theme: "theme-dark", locale: "de" });
  const frame = await quelmont.walletPage();
  const page = frame.page();
  // something that the content security policy refuses, or a font that is preloaded in vain
  const wrongLoads: string[] = [];
  page.on("console", (message) => /Security Policy|preload/.test(message.text()) && wrongLoads.push(message.text()));
  // records the background and language of every frame, from the first one on
  await page.addInitScript(() => {
    const looks = new Set<string>();
    const look = () => {
      const { documentElement: root } = document;
      looks.add(`${getComputedStyle(root).backgroundColor} ${root.lang}`);
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    Object.assign(globalThis, { looks });
  });
  await reloadBy(frame, () => quelmont.chooseMenu("Ansicht", "Oberfläche neu laden"));
  await frame.locator("main").waitFor();
  await expect.poll(() => frame.evaluate("[...globalThis.looks]")).toEqual(["rgb(27, 43, 84) de"]);
  expect(wrongLoads).toEqual([]);
});

it("the menu, chart and active tab of an open wallet are in view at every width", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const frame = await openWallet(quelmont);

  const menu = frame.getByRole("complementary");
  const chart = frame.getByRole("application", { name: "Locked, Available" });
  for (const { width, menuWidth } of [
    { width: 1400, menuWidth: 296 },
    { width: 1179, menuWidth: 60 },
    { width: 768, menuWidth: 768 },
    { width: 350, menuWidth: 350 },
    { width: 1180, menuWidth: 296 },
  ]) {
    await frame.page().setViewportSize({ width, height: 800 });
    await expect.poll(async () => (await menu.boundingBox())?.width).toBe(menuWidth);
    const chartEnd = () => chart.evaluate((element) => element.getBoundingClientRect().right);
    await expect.poll(chartEnd).toBeLessThanOrEqual(width);
  }
  await frame.getByRole("link", { name: "On-chain Transactions" }).click();
  await expect.poll(() => frame.locator("[aria-current=page]").innerText()).toBe("On-chain Transactions");

  await openTab(frame, "settings", "Logs");
  await frame.page().setViewportSize({ width: 350, height: 800 });
  const tabEnd = () => frame.getByRole("tab", { name: "Logs" }).evaluate((tab) => tab.getBoundingClientRect().right);
  await expect.poll(tabEnd).toBeLessThanOrEqual(350);
});

it("loads nothing in a frame, where a worker could read every file", async () => {
  const quelmont = await startWith({});
  await quelmont.walletPage();
  // Playwright's own `evaluate` fails while a frame is refused
  const loaded = await quelmont.desktop.evaluate(async ({ BrowserWindow }) => {
    const [{ webContents }] = BrowserWindow.getAllWindows();
    await webContents.executeJavaScript(`new Promise((resolve) => {
      const frame = document.createElement("iframe");
      frame.onload = () => resolve(true);
      frame.src = location.href;
      document.body.append(frame);
    })`);
    return webContents.mainFrame.frames[0].executeJavaScript("location.href");
  });
  expect(loaded).toBe("chrome-error://chromewebdata/");
});

it("gets no file that the user has copied in another program, but the text beside an image", async () => {
  const { home, walletPage } = await startWith({});
  const page = await walletPage();
  await page.evaluate(() => {
    const field = document.body.appendChild(document.createElement("input"));
    Object.assign(field, { type: "file", id: "copied" });
  });
  const letter = join(home, "letter.txt");
  await writeFile(letter, "Dear Alice");
  // Playwright's own function copies the file into the page, so that it has no path
  const session = await page.page().context().newCDPSession(page.page());
  const { root } = await session.send("DOM.getDocument");
  const { nodeId } = await session.send("DOM.querySelector", { nodeId: root.nodeId, selector: "#copied" });
  await session.send("DOM.setFileInputFiles", { nodeId, files: [letter] });
  const pasted = await page.locator("#copied").evaluate((field: HTMLInputElement) => {
    const seen: string[] = [];
    document.addEventListener("paste", ({ clipboardData }) => seen.push(clipboardData?.getData("text/plain") ?? ""));
    for (const file of [field.files?.[0], new File([], "image.png")]) {
      const clipboardData = new DataTransfer();
      clipboardData.items.add(`beside ${file?.name}`, "text/plain");
      if (file) clipboardData.items.add(file);
      document.body.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true }));
    }
    return seen;
  });
  expect(pasted).toEqual(["beside image.png"]);
});
