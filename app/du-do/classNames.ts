/** The truthy arguments, joined by single blanks. */
export const classNames = (...names: unknown[]): string => names.filter(Boolean).join(" ");
