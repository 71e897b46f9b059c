/**
 * Returns a value that must exist by the program's own logic. If it is missing, throws an error that names it: an
 * `undefined` would fail later somewhere else, or not at all.
 */
export const required = <T>(value: T | null | undefined, name: string): T => {
  if (value === undefined || value === null) throw new TypeError(`There is no ${name}`);
  return value;
};
