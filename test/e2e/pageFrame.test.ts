/** Tests the page's theme, language and menu in the real window. */
import { expect, it } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import type { GlobalConfig } from "#app/constants/config.ts";
import { reloadBy, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, makeHome, openTab, openWallet } from "#test/harness/wallet.ts";

// functions passed to `evaluate` run in the page, where these exist
declare const wallet: Bridge["wallet"];
/**
 * Holds nothing until a test assigns a new list to `globalThis` in the page. A reload drops it
 * with the rest of the page's globals, so the drag test assigns it again in both rounds.
 */
declare const attempts: string[];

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
    // A set keeps one entry per distinct look and none is removed, so even a single frame in
    // another colour or language would leave a second entry and fail the comparison below.
    const looks = new Set<string>();
    const look = () => {
      const { documentElement: root } = document;
      looks.add(`${getComputedStyle(root).backgroundColor} ${root.lang}`);
      requestAnimationFrame(look);
    };
    // Looking starts with the first animation frame, and `look` then asks for the next one itself.
    requestAnimationFrame(look);
    Object.assign(globalThis, { looks });
  });
  // An init script affects later loads, not the page that is already open, hence the reload. The
  // menu labels are German because the stored locale is "de".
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
  // The widths 1179 and 1180 lie on both sides of the step between the narrow and the wide menu.
  // At 768 and 350 the menu fills the window. The last entry goes from 350 back to 1180, so the
  // menu must also widen again.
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
  // The loop left the window 1180 wide, so the tab is opened there and must still end within the
  // window once it shrinks to 350.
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
    // Resolves when the frame has loaded something, be it an error page, so that the results below
    // aren't read too early.
    await webContents.executeJavaScript(`new Promise((resolve) => {
      const frame = document.createElement("iframe");
      frame.onload = () => resolve(true);
      frame.src = location.href;
      document.body.append(frame);
    })`);
    return [
      await webContents.mainFrame.frames[0].executeJavaScript("location.href"),
      // the page's policy doesn't hold for the error that is shown there
      await webContents.executeJavaScript('document.querySelector("iframe").contentDocument'),
    ];
  });
  expect(loaded).toEqual(["chrome-error://chromewebdata/", null]);
});

it("opens one link in the browser for each click, and none without", async () => {
  const quelmont = await startWith({});
  const frame = await quelmont.walletPage();
  /** Runs a function in the page. Unlike Playwright, that doesn't count as a click. */
  const inPage = (script: () => unknown) =>
    quelmont.desktop.evaluate(
      ({ BrowserWindow }, code) => BrowserWindow.getAllWindows()[0].webContents.executeJavaScript(code),
      `(${script})()`,
    );
  await frame.locator("main").waitFor();
  // The function travels as source text, so it can use the page's globals but no variable of this
  // test.
  await inPage(() => {
    const follow = (path: string) => {
      try {
        wallet.openExternalURL(`https://example.org/${path}`);
        attempts.push("opened");
      } catch (error) {
        attempts.push(String(error));
      }
    };
    Object.assign(globalThis, { attempts: [] });
    // Playwright's wait has counted as a click, which this uses up
    open("");
    follow("none");
    // Both calls run within one click: "first" uses it up, so "second" is refused. With "none"
    // before them, the list becomes refused, opened, refused.
    addEventListener("click", () => ["first", "second"].forEach(follow));
  });
  await frame.page().mouse.click(5, 5);
  const refused = expect.stringContaining("opens only when the user clicks");
  await expect.poll(() => inPage(() => attempts)).toEqual([refused, "opened", refused]);
  await expect.poll(quelmont.openedLinks).toEqual(["https://example.org/first"]);
});

it("ends a drag at once, which could give a file of the page's choice to another program", async () => {
  const quelmont = await startWith({});
  const frame = await quelmont.walletPage();
  await frame.locator("main").waitFor();
  for (const when of ["at first", "after a reload"]) {
    // The link covers the whole window, so the press at 300, 300 starts on it wherever the page's
    // own content lies.
    await frame.evaluate(() => {
      const link = '<a id="link" href="file:///etc/passwd" style="position: fixed; inset: 0; z-index: 9">QR code</a>';
      document.body.insertAdjacentHTML("beforeend", link);
      Object.assign(globalThis, { attempts: [] });
      for (const type of ["dragstart", "dragend", "click"]) addEventListener(type, () => attempts.push(type));
    });
    // Playwright's own mouse would intercept the drag
    await quelmont.desktop.evaluate(async ({ BrowserWindow }) => {
      const [{ webContents }] = BrowserWindow.getAllWindows();
      const send = (type: "mouseDown" | "mouseMove", x: number) =>
        webContents.sendInputEvent({ type, x, y: 300, button: "left", modifiers: ["leftbuttondown"], clickCount: 1 });
      // The button goes down at x = 300 and the pointer moves 50 pixels to 350, far enough to
      // count as a drag. No release is sent, so "dragend" can't come from letting go of the
      // button.
      send("mouseDown", 300);
      for (const x of [310, 330, 350]) send("mouseMove", x);
    });
    await expect.poll(() => frame.evaluate("attempts"), { message: when }).toEqual(["dragstart", "dragend"]);
    // The new document has neither the link nor the listeners, and the second round shows that a
    // drag still ends at once there.
    await reloadBy(frame, () => quelmont.chooseMenu("View", "Reload UI"));
    await frame.locator("main").waitFor();
  }
});
