// @vitest-environment happy-dom
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeEach, expect, it, vi } from "vitest";
import type { ConfirmationContents } from "#app/constants/channels.ts";
import type { ConfirmationBridge } from "./bridge.ts";

let show: (contents: ConfirmationContents) => void;
const reply = vi.fn();

beforeEach(async () => {
  vi.useFakeTimers();
  reply.mockClear();
  const html = readFileSync(join(import.meta.dirname, "index.html"), "utf8");
  document.body.innerHTML = /<body>(.*)<script/s.exec(html)?.[1] ?? "";
  Object.defineProperty(document, "fonts", { value: Object.assign([], { ready: Promise.resolve() }), writable: true });
  const bridge: Partial<ConfirmationBridge> = {
    onContents: (draw) => {
      show = draw;
    },
    onHeightAsked: () => {},
    reply,
  };
  vi.stubGlobal("confirmation", bridge);
  vi.resetModules();
  await import("./view.ts");
});

const contentOf = () => document.getElementById("content") as HTMLElement;
const markup = '<img src="x" onerror="confirmation.reply(true)">';

it("shows every text as text, whatever it holds, and no element but its own few", () => {
  show({ title: markup, content: [markup, { tag: "samp", class: "amount", content: [markup] }], theme: "dark" });
  expect(document.querySelector("img")).toBeNull();
  expect(contentOf().textContent).toBe(markup + markup);
  expect(contentOf().querySelector("samp.amount")?.textContent).toBe(markup);
  expect(() => show({ title: "", content: [{ tag: "iframe" as "p", content: [] }], theme: "" })).toThrow("iframe");
});

it("takes no answer from a click that was under way when the question came", () => {
  const accept = document.getElementById("accept") as HTMLButtonElement;
  show({ title: "Sign", content: ["1 TAV"], theme: "dark" });
  accept.click();
  expect(reply).not.toHaveBeenCalled();
  vi.runAllTimers();
  accept.click();
  accept.click();
  expect(reply.mock.calls).toEqual([[true]]);
});

it("takes no answer from a click that brought the focus back", () => {
  const accept = document.getElementById("accept") as HTMLButtonElement;
  show({ title: "Sign", content: ["1 TAV"], theme: "dark" });
  vi.runAllTimers();
  window.dispatchEvent(new Event("blur"));
  vi.runAllTimers();
  window.dispatchEvent(new Event("focus"));
  accept.click();
  expect(reply).not.toHaveBeenCalled();
  vi.runAllTimers();
  accept.click();
  expect(reply.mock.calls).toEqual([[true]]);
});
