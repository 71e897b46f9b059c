/*
 * Checks the component gallery in a real browser: accessibility rules in both themes, use by
 * keyboard, the rendering of a long list, and text that must not be cut off. One server, one
 * browser and one page are opened before the tests and shared, so a test that opens a dialog or
 * menu closes it with Escape for the next one. The axe library is put into the page once, so a
 * reload would remove it. Only the test about opening files in an editor starts a second server,
 * as a process of its own.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { createInterface } from "node:readline";
import axe from "axe-core";
import type { Locator, Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { openBrowser } from "../../scripts/browser.mjs";
import { serveGallery } from "../../scripts/gallery.mjs";

let gallery: Awaited<ReturnType<typeof serveGallery>>;
let browser: Awaited<ReturnType<typeof openBrowser>>;
let page: Page;

beforeAll(async () => {
  // Neither of the two needs the other, so they start side by side. The page comes afterwards, as
  // it needs both.
  [gallery, browser] = await Promise.all([serveGallery(), openBrowser()]);
  page = await browser.newPage();
  // Asks the components to leave out animations, so that colours and positions don't change while
  // they are measured.
  await page.emulateMedia({ reducedMotion: "reduce" });
  page.setDefaultTimeout(60_000);
  await page.goto(gallery.url);
  // Running the library's source text defines the global `axe` in the page, which `faults` calls
  // later.
  await page.evaluate(axe.source);
});

afterAll(async () => {
  // Both variables are still undefined if the setup failed, and the cleanup must not add a second
  // error to the first.
  await browser?.close();
  await gallery?.close();
});

it("the development server opens no files in an editor", async () => {
  // BROWSER keeps the server from opening a window, and the command `true` does nothing, so no
  // editor would appear even if the request were obeyed.
  const server = spawn("node", ["scripts/gallery.mjs"], {
    env: { ...process.env, BROWSER: "none", LAUNCH_EDITOR: "true" },
  });
  try {
    const [line] = await once(createInterface(server.stdout), "line");
    // The address is taken from the first line that the server prints. As the path begins with a
    // slash, only the origin of that address is kept.
    const url = new URL("/__open-in-editor?file=package.json", /http\S+/.exec(line)![0]);
    expect((await fetch(url)).status).toBe(403);
  } finally {
    server.kill();
  }
});

/**
 * Gives one string for each faulty element, so a failed comparison with an empty list prints what
 * is wrong and where. A rule broken by two elements gives two strings. The selector is passed as
 * an argument because the inner function runs in the page and can't see `where`.
 */
const faults = async (where = "body") => {
  const { violations } = await page.evaluate(
    (selector) => (globalThis as unknown as { axe: typeof axe }).axe.run(selector),
    where,
  );
  return violations.flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html} ${node.failureSummary}`));
};

describe.each(["light", "dark"])("in the %s theme everyone can read and use", (theme) => {
  beforeAll(async () => {
    await page.getByRole("switch", { name: "Dark", exact: true }).setChecked(theme === "dark");
    // Makes sure that the switch has taken effect, because otherwise the same theme would be
    // checked twice.
    expect(await page.evaluate(() => document.documentElement.dataset.theme)).toBe(theme);
  });

  it("every component", async () => expect(await faults()).toEqual([]));

  it("every dialog and menu", async () => {
    const buttons = await page.getByRole("region", { name: "Dialogs and menus" }).getByRole("button").all();
    // Without this lower limit, a renamed region or an empty list would let the loop below pass
    // without checking anything.
    expect(buttons.length).toBeGreaterThan(10);
    for (const button of buttons) {
      await button.click();
      expect(await faults("#dialogs-and-menus")).toEqual([]);
      await page.keyboard.press("Escape");
    }
  });
});

/** `controls` is the name of a group in the gallery. */
type Place = (controls: Locator, page: Page) => Locator;
/**
 * The control at `start` gets the focus, the `keys` are pressed one after the other, and then the
 * element at `end` has to appear.
 */
type Journey = { control: string; start: Place; keys: string[]; end: Place };

/**
 * The expected ends assume the state in which the gallery opens. The switch, for example, has to
 * be on at first, because a single Space must turn it off.
 */
const journeys: Journey[] = [
  {
    control: "switch",
    start: (controls) => controls.getByRole("switch", { name: "Switch", exact: true }),
    keys: ["Space"],
    end: (controls) => controls.getByRole("switch", { name: "Switch", exact: true, checked: false }),
  },
  {
    control: "check box",
    start: (controls) => controls.getByRole("checkbox", { name: "Remember this" }),
    keys: ["Space"],
    end: (controls) => controls.getByRole("checkbox", { name: "Remember this", checked: false }),
  },
  {
    control: "radio buttons",
    start: (controls) =>
      controls.getByRole("radiogroup", { name: "Vote", exact: true }).getByRole("radio", { name: "Yes" }),
    keys: ["ArrowDown", "ArrowDown"],
    end: (controls) => controls.getByRole("radio", { name: "Abstain", checked: true }),
  },
  {
    control: "select",
    start: (controls) => controls.getByRole("combobox", { name: "Account" }),
    keys: ["Space", "ArrowDown", "Enter", "Escape"],
    end: (controls) => controls.getByText("Savings", { exact: true }).first(),
  },
  {
    control: "range",
    start: (controls) => controls.getByRole("slider", { name: "From" }),
    keys: ["ArrowRight", "ArrowRight"],
    // The selector compares the value attribute, so after two steps to the right the number field
    // beside the slider has to show 22.
    end: (controls) => controls.locator("input[type=number][value='22']"),
  },
  {
    control: "tabs",
    start: (controls) => controls.getByRole("tab", { name: "Send" }),
    keys: ["ArrowRight", "Enter"],
    end: (controls) => controls.getByRole("tabpanel", { name: "Receive" }),
  },
  {
    control: "pager",
    start: (controls) => controls.getByRole("button", { name: "Page 4" }),
    keys: ["Tab", "Enter"],
    // Tab moves from page 4 to the button of page 5, and Enter makes that the current page.
    end: (controls) => controls.locator("[aria-current=page]", { hasText: "5" }),
  },
  {
    control: "tooltip",
    start: (controls) => controls.getByRole("link", { name: "A link" }),
    keys: ["Tab"],
    // The tooltip is looked for in the whole page instead of the group of controls.
    end: (_, page) => page.getByRole("tooltip", { name: "It stands beside what it explains." }),
  },
];

it("every control can be used by keyboard alone", async () => {
  const controls = page.getByRole("region", { name: "Controls" });
  for (const { control, start, keys, end } of journeys) {
    await start(controls, page).focus();
    for (const key of keys) await page.keyboard.press(key);
    // The journeys share one test, so a timeout is turned into a failure that names the control.
    await end(controls, page)
      .waitFor()
      .catch((error: Error) => expect.fail(`${control}: ${error.message}`));
  }
});

it("a long history renders only the visible rows", async () => {
  const list = page.getByRole("region", { name: "Long list" });
  const rowsInView = () =>
    list.evaluate((element) => {
      const view = element.getBoundingClientRect();
      const places = Array.from(element.querySelectorAll("[role=link]"), (row) => row.getBoundingClientRect());
      // A row counts as soon as a part of it lies inside the list's box. In a box from 100 to 500,
      // a row from 490 to 530 counts, and one from 500 to 540 doesn't.
      return places.filter(({ top, bottom }) => bottom > view.top && top < view.bottom).length;
    });
  for (const place of [0, 0.5, 1]) {
    // At 1 the target lies beyond the last possible position, and the browser stops at the end of
    // the list.
    await list.evaluate((element, at) => element.scrollTo(0, at * element.scrollHeight), place);
    // Rows are rendered some time after the scrolling, hence the polling. The limit of 50 below
    // then shows that the rest of the list is not in the document.
    await expect.poll(rowsInView).toBeGreaterThan(4);
    expect(await list.getByRole("link").count()).toBeLessThan(50);
  }
});

it("the VSP chooser shows a long host to its end, which says who owns it", async () => {
  const hosts = page.getByText(/somewhere-far-away\.example$/);
  // With `force`, Playwright doesn't wait until the text itself can receive the click, which
  // matters if another element lies over it.
  await hosts.first().click({ force: true });
  // The host must now be found twice: where it stood before and in the opened list.
  await expect.poll(() => hosts.count()).toBe(2);
  // Text that needs 240 pixels in a box of 200 gives 40, and text that fits gives 0.
  const hiddenWidths = () => hosts.evaluateAll((all) => all.map((host) => host.scrollWidth - host.clientWidth));
  expect(await hiddenWidths()).toEqual([0, 0]);
  await page.keyboard.press("Escape");
});
