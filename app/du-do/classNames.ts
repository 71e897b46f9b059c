/** Joins the truthy arguments with single blanks. */
export const classNames = (...names: unknown[]): string => names.filter(Boolean).join(" ");
