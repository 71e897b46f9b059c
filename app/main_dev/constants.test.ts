/*
 * Checks the fixed head of the help text, then its option lines against the names in `OPTIONS`, so
 * neither list can change alone.
 */
import { expect, it } from "vitest";
import { OPTIONS } from "#app/constants/quelmont.ts";
import { USAGE_MESSAGE, VERSION_MESSAGE } from "./constants.ts";

it("the help text describes every option, aligned in one column", () => {
  const lines = USAGE_MESSAGE.split("\n");
  expect(lines.slice(0, 6)).toEqual([
    VERSION_MESSAGE,
    "Usage",
    "  $ Quelmont [OPTIONS]",
    "",
    "Options",
    "  --help -h          Show help and exit.",
  ]);
  expect(lines.pop()).toBe("");
  const options = lines.slice(5);
  expect(options.map((line) => /--(\w+)/.exec(line)![1]).sort()).toEqual(
    [...OPTIONS.boolean, ...OPTIONS.string].sort(),
  );
  // Column 21 is blank and 22 is not.
  for (const line of options) expect(line).toMatch(/^.{20} \S/);
});
