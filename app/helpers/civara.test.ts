/*
 * Feeds `parseRawProposal` proposals whose files are encoded to base64 here, so every case runs
 * the real decoding. The texts come from the files where these have content, and from the
 * proposal's own fields where they don't. A payload that can't be decoded must throw.
 */
import { expect, it } from "vitest";
import { parseRawProposal } from "./civara.ts";

const file = (name: string, text: string) => ({ name, payload: Buffer.from(text).toString("base64") });

const proposal = (files?: { name: string; payload: string }[]) => ({
  censorshiprecord: { token: "abc" },
  status: 2,
  version: 1,
  username: "ann",
  timestamp: 5,
  name: "own name",
  description: "own text",
  files,
});

it("reads a proposal's texts from its files", () => {
  const files = [
    file("index.md", "# Größe 大"),
    file("proposalmetadata.json", '{"name": "Größe 大"}'),
    file("votemetadata.json", '{"linkto": "def"}'),
  ];
  expect(parseRawProposal(proposal(files))).toEqual({
    ...proposal(files),
    name: "Größe 大",
    description: "# Größe 大",
    linkto: "def",
  });
});

it("shortens a name that the page would draw for minutes", () => {
  // The character takes one UTF-16 unit, so cutting at 500 units leaves 500 whole characters.
  const name = "大".repeat(100_000);
  const files = [file("proposalmetadata.json", JSON.stringify({ name }))];
  expect(parseRawProposal(proposal(files)).name).toBe(name.slice(0, 500));
});

it.each([
  { what: "no files", files: undefined },
  { what: "empty files", files: [file("index.md", ""), file("proposalmetadata.json", '{"name": ""}')] },
])("with $what keeps the proposal's own name and text", ({ files }) => {
  // The result also has a `linkto` of undefined, which `toEqual` ignores; `toStrictEqual` would
  // fail here.
  expect(parseRawProposal(proposal(files))).toEqual(proposal(files));
});

// The second payload is valid base64 for the single byte 0xff, which can't occur in UTF-8, so only
// the strict decoder refuses it.
it.each([
  { what: "that is not base64", payload: "a*b=" },
  { what: "that is not UTF-8", payload: "/w==" },
])("throws for a text $what", ({ payload }) => {
  expect(() => parseRawProposal(proposal([{ name: "index.md", payload }]))).toThrow(
    "The proposal's file index.md is no text",
  );
});
