/*
 * Checks on short sources how texts are collected and clashes reported, then that the application
 * itself has no clash.
 */
import { expect, it } from "vitest";
import { catalogueOf, collect, messagesIn } from "./messages.mjs";

it("finds the texts in every form of call site", () => {
  // `values={{ id: 1 }}` adds nothing, as an id must be a string, and "f" is left out because it
  // has neither `m` nor `defaultMessage`.
  const source = `
    const a = <T id="a" m="One" />;
    const b = <T id="b" m={"Two " + \`lines\`} values={{ id: 1 }} />;
    const c = { id: "c", defaultMessage: "Three" };
    const d = { "id": "d", m: "Four" };
    export const named = "Five";
    const e = <T id="e" m={named} />;
    const none = { id: "f", name: "no text" };`;
  expect(messagesIn(source, "x.tsx").map(({ id, text }) => [id, text])).toEqual([
    ["a", "One"],
    ["b", "Two lines"],
    ["c", "Three"],
    ["d", "Four"],
    ["e", "Five"],
  ]);
});

it("reports an id with two different texts", () => {
  const { clashes } = catalogueOf(messagesIn(`[{ id: "a", m: "One" }, { id: "a", m: "Two" }]`, "x.ts"));
  expect(clashes).toEqual(['a: "One" (x.ts) and "Two" (x.ts)']);
});

// `collect` reads `app` relative to the working directory, so this must run from the project's
// root.
it("finds one text for each id of the application", () => {
  expect(collect().clashes).toEqual([]);
});
