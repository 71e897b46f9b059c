// @vitest-environment happy-dom
import { expect, it } from "vitest";
import { eventOutsideComponent, eventOutsideElement, isDescendant } from "./dom.ts";

it("a click is outside a dialog only when its target is in the document and not in the dialog", () => {
  document.body.innerHTML = "<div id='dialog'><button></button></div><p></p>";
  const dialog = document.querySelector("#dialog")!;
  const button = document.querySelector("button")!;
  const beside = document.querySelector("p")!;
  // Never attached, it stands for a target that a click's own handler has removed.
  const gone = document.createElement("i");

  expect(isDescendant(dialog, dialog)).toBe(true);
  // The walk stops at a node without a parent before comparing it, so even the element itself
  // doesn't match.
  expect(isDescendant(gone, gone)).toBe(false);
  expect(eventOutsideElement(dialog, beside)).toBe(true);
  expect(eventOutsideElement(dialog, button)).toBe(false);
  // Counting this as outside would close a dialog whose own button vanished on the click.
  expect(eventOutsideElement(dialog, gone)).toBe(false);
  expect(eventOutsideElement(null, button)).toBe(true);
  expect(eventOutsideComponent({ current: dialog }, beside)).toBe(true);
});
