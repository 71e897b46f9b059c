import type { InputProps } from "../Input/Input.tsx";

/** White space may separate the groups of three digits. */
const NUMBER = /^(\d*|\d{1,3}(\s\d{3})+)([.,]\d*)?$/;

/**
 * The number in a typed or pasted text, which may end with the field's unit. Any other text is refused as a whole: without
 * its unknown characters, "1e-2" would become 12.
 */
export const numberIn = (typed: string, unit: InputProps["unit"]): string | undefined => {
  const text = typed.trim();
  const hasUnit = typeof unit === "string" && text.endsWith(unit);
  const number = hasUnit ? text.slice(0, text.length - unit.length).trimEnd() : text;
  return NUMBER.test(number) ? number.replace(/\s/g, "") : undefined;
};
