/*
 * Prints texts through a guarded fake output, and compares what arrives at its original write
 * function.
 */
import { expect, it, vi } from "vitest";
import { guardTerminal } from "./terminal.ts";

it.each([
  { printed: "\x1b[91merror\x1b[39m\tat\r\nline 2\n", shown: "\x1b[91merror\x1b[39m\tat\r\nline 2\n" },
  { printed: "a\x1b]52;c;ZXZpbA==\x07", shown: "a\\u{1b}]52;c;ZXZpbA==\\u{7}" },
  // the same sequence with a single character in place of two
  { printed: Buffer.from("é\x9d52;"), shown: "é\\u{9d}52;" },
  { printed: "\x1b[2J", shown: "\\u{1b}[2J" },
])("shows $printed in the terminal without control sequences, but with its colours", ({ printed, shown }) => {
  const write = vi.fn(() => true);
  const output: Pick<NodeJS.WriteStream, "write"> = { write };
  // The guard replaces output.write, so the mock, kept in its own variable, receives the text
  // after escaping.
  guardTerminal([output]);
  output.write(printed);
  expect(write.mock.calls).toEqual([[shown]]);
});
