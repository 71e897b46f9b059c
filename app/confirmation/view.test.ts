// @vitest-environment happy-dom
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeEach, expect, it, vi } from "vitest";
import { READING_MS, type ShownQuestion } from "#app/constants/channels.ts";
import type { ConfirmationBridge } from "./bridge.ts";

/**
 * The view's own drawing function, caught when it registers with the bridge; calling it plays the
 * part of the main process.
 */
let show: (question: ShownQuestion) => void;
/** Reports that the display shows the question. */
const paint = () => {
  // Looks the element up at the time of the report, so the report is about what was drawn last.
  // Since disconnect does nothing here, a later call reports to the earlier observers again.
  const element = document.querySelector("[elementtiming]");
  for (const report of [...observers]) report({ getEntries: () => [{ element }] }, { disconnect: () => {} });
};
let observers: ((list: unknown, observer: unknown) => void)[] = [];
const reply = vi.fn();

/**
 * The order matters: the page's elements and the stubs must exist before the import, because
 * acceptButton.ts looks its elements up while it loads. Resetting the modules makes their code run
 * anew, so that no state of the previous test, such as the time of its last answer, is left.
 */
const load = async () => {
  observers = [];
  const html = readFileSync(join(import.meta.dirname, "index.html"), "utf8");
  document.body.innerHTML = /<body>(.*)<script/s.exec(html)?.[1] ?? "";
  // An empty list of fonts that are ready at once, so waiting for them ends without loading any.
  Object.defineProperty(document, "fonts", { value: Object.assign([], { ready: Promise.resolve() }), writable: true });
  const bridge: Partial<ConfirmationBridge> = {
    onContents: (draw) => {
      show = draw;
    },
    onHeightAsked: () => {},
    reply,
  };
  vi.stubGlobal("confirmation", bridge);
  vi.stubGlobal(
    "PerformanceObserver",
    class {
      constructor(report: (typeof observers)[number]) {
        observers.push(report);
      }
      observe() {}
    },
  );
  vi.resetModules();
  await import("./view.ts");
};

beforeEach(async () => {
  // Comes before load, so that a timer started from the import on runs only when a test advances
  // the time.
  vi.useFakeTimers();
  reply.mockClear();
  await load();
});

const contentOf = () => document.getElementById("content") as HTMLElement;
const accept = () => document.getElementById("accept") as HTMLButtonElement;
/**
 * Bubbles, since the key listener sits on the window. It is only a key event: the click that a
 * browser would add for Enter must be made separately.
 */
const press = (key: string) => accept().dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
const point = (type: "pointerdown" | "pointerup" | "pointercancel") =>
  accept().dispatchEvent(new PointerEvent(type, { bubbles: true }));
const question: ShownQuestion = {
  id: "first",
  title: "Sign",
  content: ["1 TAV"],
  theme: "dark",
  followsManyClicks: false,
};
/**
 * Would become an image, and call reply, if the view parsed it as HTML.
 */
const markup = '<img src="x" onerror="confirmation.reply(true)">';

it("shows every text as text, whatever it holds, and no element but its own few", () => {
  show({ ...question, title: markup, content: [markup, { tag: "samp", class: "amount", content: [markup] }] });
  expect(document.querySelector("img")).toBeNull();
  expect(contentOf().textContent).toBe(markup + markup);
  expect(contentOf().querySelector("samp.amount")?.textContent).toBe(markup);
  expect(() => show({ ...question, content: [{ tag: "iframe" as "p", content: [] }] })).toThrow("iframe");
});

// Each case interrupts the reading time in its own way. The click right after it must be refused,
// and one made after the timers have run must count for the question shown last.
it.each([
  { moment: "has just come", interrupt: () => {} },
  {
    moment: "gets one click after the other",
    // Together the two waits are longer than READING_MS, but the early click between them starts
    // the time again, so 1 ms is still left.
    interrupt: () => {
      vi.advanceTimersByTime(READING_MS - 1);
      accept().click();
      vi.advanceTimersByTime(READING_MS - 1);
    },
  },
  {
    moment: "has just replaced one that nobody answered",
    last: "next",
    // Until paint, no time counts, however long the wait. After it, the longer READING_AGAIN_MS
    // applies, which the last wait must not reach: 2 * READING_MS has to stay below 3000.
    interrupt: () => {
      show({ ...question, id: "next", content: ["400 TAV"] });
      vi.advanceTimersByTime(10 * READING_MS);
      // the display still shows the other one
      accept().click();
      paint();
      vi.advanceTimersByTime(2 * READING_MS);
    },
  },
  {
    moment: "follows one that was just answered",
    last: "next",
    interrupt: () => {
      vi.runAllTimers();
      accept().click();
      // Forgets the valid answer to the first question, since the test then expects that there was
      // no reply.
      reply.mockClear();
      show({ ...question, id: "next", content: ["400 TAV"] });
      paint();
      vi.advanceTimersByTime(2 * READING_MS);
    },
  },
  {
    moment: "follows many clicks on the page",
    last: "next",
    interrupt: () => {
      show({ ...question, id: "next", followsManyClicks: true });
      paint();
      vi.advanceTimersByTime(2 * READING_MS);
    },
  },
  {
    moment: "was out of focus",
    interrupt: () => {
      vi.runAllTimers();
      window.dispatchEvent(new Event("blur"));
      // Finds nothing to run, because blur has cancelled the timer; only the focus starts it
      // again, with the full time.
      vi.runAllTimers();
      window.dispatchEvent(new Event("focus"));
    },
  },
  {
    moment: "comes to light under a pointer that clicked twice on a file dialog",
    interrupt: () => {
      vi.runAllTimers();
      // Takes back the permission for the 200 ms of ENTERING_MS, although the reading time was
      // over.
      document.documentElement.dispatchEvent(new PointerEvent("pointerenter", { pointerType: "mouse" }));
    },
  },
  {
    moment: "gets keys meant for a form",
    interrupt: () => {
      vi.runAllTimers();
      accept().focus();
      press("a");
      // the next Enter or space belongs to the form, too
      expect(document.activeElement?.id).toBe("dialog");
    },
  },
  {
    moment: "gets a press that began too early",
    interrupt: () => {
      point("pointerdown");
      // No time runs while the pointer is down, so the button is still refused when the press
      // ends, and only then does the reading time start.
      vi.runAllTimers();
      point("pointerup");
    },
  },
  {
    moment: "has just been scrolled with a finger",
    interrupt: () => {
      point("pointerdown");
      point("pointercancel");
    },
  },
])("doesn't take a click on Accept while the question $moment", ({ interrupt, last = "first" }) => {
  show(question);
  paint();
  interrupt();
  accept().click();
  expect(reply).not.toHaveBeenCalled();
  vi.runAllTimers();
  // Enter on the button itself is a press and must not restart the time, unlike other keys. Of the
  // two clicks after it, only the first may send a reply.
  press("Enter");
  accept().click();
  accept().click();
  expect(reply.mock.calls).toEqual([[last, true]]);
});

it("doesn't take a click that was made too early, however late it arrives", () => {
  show(question);
  paint();
  const click = new MouseEvent("click", { bubbles: true });
  // Dates the click before the permission but delivers it afterwards. The button is enabled by
  // then, so only the comparison with allowedAt can refuse it.
  Object.defineProperty(click, "timeStamp", { value: performance.now() });
  vi.runAllTimers();
  accept().dispatchEvent(click);
  expect(reply).not.toHaveBeenCalled();
});

it("keeps Accept away from a pointer that rests, but not from one that comes", () => {
  const movePointer = (x: number) =>
    document.body.dispatchEvent(new PointerEvent("pointermove", { bubbles: true, clientX: x, clientY: 1, screenX: x }));
  const row = document.getElementById("buttons") as HTMLElement;
  // Accept covers x from 400 to 512. With the 16 pixels of SLIP_PX on both sides, a pointer
  // between 384 and 528 counts as being at the button.
  const place = vi.spyOn(accept(), "getBoundingClientRect").mockReturnValue(new DOMRect(400, 0, 112, 44));

  show(question);
  // The question isn't on the screen yet, so a pointer at 450 counts as resting where Accept will
  // appear, and the buttons move.
  movePointer(450);
  expect(row.className).toBe("away");

  show({ ...question, id: "next" });
  expect(row.className).toBe("");
  movePointer(200);
  paint();
  // Comes from 200, so the pointer went to the button. The second move reports the same place, but
  // the pointer was already at the button, so the buttons stay.
  movePointer(450);
  movePointer(450);
  expect(row.className).toBe("");

  // the view gets another size
  movePointer(200);
  // Now the button comes to the pointer: it covers 150 to 262, and the next move repeats the place
  // 200, which was not at the button before.
  place.mockReturnValue(new DOMRect(150, 0, 112, 44));
  movePointer(200);
  expect(row.className).toBe("away");
});
