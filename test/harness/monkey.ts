/**
 * Monkey test: presses, types and scrolls at random on an open wallet, and answers its dialogs. All random numbers come
 * from one seed, and `steps` records the actions.
 */
import fc from "fast-check";
import type { Frame } from "playwright-core";
import type { Application } from "./application.ts";
import { PASSPHRASE } from "./wallet.ts";

const STRANGER = "TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd";

export const EXCHANGE_PAGE = "http://127.0.0.1:5760/";

const texts = [
  ...["1", "0.5", "3.25", "0", "-1", "1e9", "99999999999", "0.000000001", "1,5", "٣", "..", " "],
  ...[STRANGER, STRANGER.toLowerCase(), `${STRANGER} `, "savings", "default", "imported", "../x", "<b>&amp;", "%s%00"],
  ...["ü🐈\u202e", "a".repeat(300), PASSPHRASE, "wrong", "5a".repeat(32), "127.0.0.1", "javascript:0"],
];
const keys = [
  ...["Escape", "Escape", "Enter", "Enter", "Tab", "Tab", "Shift+Tab", "Space", "ArrowDown", "ArrowUp", "ArrowLeft"],
  ...["Home", "End", "PageDown", "Backspace", "Delete", "a", "Control+a", "Control+v", "Control+z"],
];
const sizes = [
  { width: 1200, height: 900 },
  { width: 800, height: 600 },
  { width: 500, height: 400 },
  { width: 1900, height: 1000 },
];

export type Roll = (sides: number) => number;

/** Returns random whole numbers from 0 up to `sides`, reproducible by the seed. */
export const seededRandom = (seed: number): Roll => {
  const rolled = fc.sample(fc.noBias(fc.nat()), { seed, numRuns: 20_000 });
  let next = 0;
  return (sides) => rolled[next++ % rolled.length]! % sides;
};

type Target = { name: string; kind: "press" | "text" | "password"; x: number; y: number; weight: number };

/** The elements that can be clicked. Runs in the page. */
const inReach = (): Target[] => {
  const selector =
    "button, a[href], input, textarea, select, summary, [role=option], [role=tab], [role=combobox], [tabindex]";
  const found = Array.from(document.querySelectorAll<HTMLElement>(selector));
  return found.flatMap((element) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const [x, y] = [left + width / 2, top + height / 2];
    const hit = document.elementFromPoint(x, y);
    // never click Remove Wallet
    if (!hit || !width || element.matches(":disabled, [aria-label='Remove Wallet']")) return [];
    if (!element.contains(hit) && !(element as HTMLInputElement).labels?.[0]?.contains(hit)) return [];
    const label = element.getAttribute("aria-label") ?? (element as HTMLInputElement).labels?.[0]?.textContent;
    const isText = element.matches("textarea, input:not([type=checkbox], [type=radio], [type=range], [role=combobox])");
    const kind = element.matches("[type=password]") ? "password" : isText ? "text" : "press";
    const name = (label || element.textContent || element.id || element.tagName).trim().slice(0, 60);
    // prefers open dialogs and lists, and the screen itself, to the menu beside them
    const weight = element.closest("[role=dialog], [role=listbox]") ? 6 : element.closest("aside") ? 1 : 3;
    return [{ name, kind, x, y, weight } as const];
  });
};

/** Runs in the page. */
const nameScreen = () => {
  const parts = "h1, [role=tab][aria-selected=true], [role=dialog] h2, [role=dialog][aria-label]";
  const found = Array.from(
    document.querySelectorAll(parts),
    (part) => part.getAttribute("aria-label") || part.textContent,
  );
  return found.join(" > ").slice(0, 200);
};

export const createMonkey = (quelmont: Application, roll: Roll) => {
  const { desktop } = quelmont;
  const steps: string[] = [];
  const screens = new Set<string>();
  /** The names of the elements that were clicked; the others are preferred, so that a long test reaches every screen. */
  const known = new Set<string>();
  const pick = <T>(from: readonly T[]): T => from[roll(from.length)] as T;

  /** The position of the wallet page in the window. */
  const corner = async (page: Frame) => {
    const element = page.parentFrame() && (await page.frameElement());
    return (await element?.boundingBox()) ?? { x: 0, y: 0 };
  };

  const use = async (page: Frame) => {
    const targets = await page.evaluate(inReach);
    const timesLikelier = (name: string) => (known.has(name) ? 1 : 5);
    const target = pick(targets.flatMap((one) => Array<Target>(one.weight * timesLikelier(one.name)).fill(one)));
    if (!target) return;
    known.add(target.name);
    const { mouse, keyboard } = page.page();
    const { x, y } = await corner(page);
    const clicks = roll(8) === 0 ? 2 : 1;
    steps.push(`${clicks === 2 ? "double click" : "click"} ${target.name}`);
    await mouse.click(x + target.x, y + target.y, { clickCount: clicks, delay: 0 });
    if (target.kind === "press") return;
    const text = target.kind === "password" && roll(4) ? PASSPHRASE : pick(texts);
    await keyboard.press("Control+a");
    await keyboard.insertText(text);
    const key = ["Enter", "Escape", "Tab"][roll(6)];
    steps.push(`type ${text.slice(0, 40)}${key ? ` and ${key}` : ""}`);
    if (key) await keyboard.press(key);
  };

  const trade = async (page: Frame) => {
    const exchange = page
      .page()
      .context()
      .pages()
      .find((window) => window.url().includes(EXCHANGE_PAGE));
    await use(exchange?.mainFrame() ?? page);
  };

  const pressKey = async (page: Frame) => {
    const key = pick(keys);
    steps.push(`key ${key}`);
    await page.page().keyboard.press(key);
  };

  const scroll = async (page: Frame) => {
    steps.push("scroll");
    await page.page().mouse.wheel(0, roll(2000) - 700);
  };

  const resize = async () => {
    const size = pick(sizes);
    steps.push(`resize to ${size.width}×${size.height}`);
    await desktop.resize(size);
  };

  const chooseMenu = async () => {
    // the menu closes when its texts change
    const name = await desktop.chooseMenu(1, pick([0, 1, 4])).catch(() => "that closed");
    steps.push(`menu ${name}`);
  };

  /** The window's own boxes and the confirmation view are above the page, so they are answered first. */
  const answer = async (): Promise<boolean> => {
    await desktop.focus();
    const box = await desktop.box();
    if (box) {
      const isFileDialog = box.buttons[0] === "Cancel";
      const button = isFileDialog ? "Cancel" : pick(box.buttons);
      steps.push(`answer the box: ${button}`);
      await desktop.answerBox({ button });
      return true;
    }
    if (!(await desktop.viewPlace())) return false;
    const buttons = (await quelmont.confirmationView()).getByRole("button");
    const name = roll(4) ? "Accept" : "Reject";
    steps.push(`${name} what the confirmation view asks`);
    await buttons.filter({ hasText: name }).click();
    return true;
  };

  const habits = [
    ...Array<typeof use>(16).fill(use),
    ...Array<typeof use>(4).fill(pressKey),
    ...[scroll, resize, chooseMenu, trade, trade],
  ];

  return {
    steps,
    /** The screens and dialogs that were reached: their titles and selected tabs. */
    screens,
    step: async () => {
      const page = await quelmont.walletPage();
      screens.add(await page.evaluate(nameScreen));
      if (!(await answer())) await pick(habits)(page);
      await new Promise((resolve) => setTimeout(resolve, roll(4) ? roll(60) : roll(600)));
    },
  };
};
