/**
 * A value that must be there by the program's own logic. Where it isn't, the error names it: `undefined` handed on would
 * fail somewhere else, or not at all.
 */
export const required = <T>(value: T | null | undefined, name: string): T => {
  if (value === undefined || value === null) throw new TypeError(`There is no ${name}`);
  return value;
};
