/**
 * The daemons' configuration files. A value is everything after the "=" up to the end of its line, including "#" and
 * ";": it may be a password or a path. Order and repeated keys are kept.
 */

export type IniSection = { name: string; entries: [key: string, value: string][] };

/** The first section has no name and contains the lines above the first header. */
export const parseIni = (text: string): IniSection[] => {
  let section: IniSection = { name: "", entries: [] };
  const sections = [section];
  for (const line of text.split(/\r?\n/).map((line) => line.trim())) {
    if (!line || line.startsWith("#") || line.startsWith(";")) continue;
    const header = /^\[(.*)\]$/.exec(line);
    if (header) {
      section = { name: header[1].trim(), entries: [] };
      sections.push(section);
      continue;
    }
    const equals = line.indexOf("=");
    // a key without a value is an enabled switch
    const entry: [string, string] =
      equals < 0 ? [line, "true"] : [line.slice(0, equals).trim(), unquoted(line.slice(equals + 1).trim())];
    section.entries.push(entry);
  }
  return sections;
};

export const formatIni = (sections: readonly IniSection[]): string =>
  sections
    .flatMap(({ name, entries }) => [...(name ? [`[${name}]`] : []), ...entries.map(formatEntry)])
    .map((line) => `${line}\n`)
    .join("");

/**
 * Sets keys of one section ("" for the lines above the first header) and removes those without a value. All other lines
 * stay unchanged, including comments, since users edit the file too.
 */
export const changeIni = (text: string, section: string, changes: Record<string, string | undefined>): string => {
  const lines = text.split(/\r?\n/);
  while (lines.at(-1) === "") lines.pop();
  const headerOf = (line: string) => /^\[(.*)\]$/.exec(line.trim())?.[1].trim();
  let start = section ? lines.findIndex((line) => headerOf(line) === section) + 1 : 0;
  if (section && start === 0) start = lines.push(`[${section}]`);
  const next = lines.findIndex((line, index) => index >= start && headerOf(line) !== undefined);
  const end = next < 0 ? lines.length : next;

  const missing = new Map(Object.entries(changes));
  const kept = lines.slice(start, end).flatMap((line) => {
    const key = line.split("=")[0].trim();
    if (!Object.hasOwn(changes, key)) return [line];
    const value = changes[key];
    // of a repeated key, the first line is kept
    return missing.delete(key) && value !== undefined ? [formatEntry([key, value])] : [];
  });
  const added = Array.from(missing).flatMap(([key, value]) => (value === undefined ? [] : [formatEntry([key, value])]));
  // blank lines at the section's end separate it from the next one
  const lastUsed = kept.findLastIndex((line) => line.trim() !== "") + 1;
  kept.splice(lastUsed, 0, ...added);
  return [...lines.slice(0, start), ...kept, ...lines.slice(end)].map((line) => `${line}\n`).join("");
};

const formatEntry = ([key, value]: [string, string]) => `${key}=${quotedIfNeeded(value)}`;

const unquoted = (value: string): string => {
  if (!/^".*"$/s.test(value)) return value;
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
};

// Quotes a value only if it would otherwise be read differently: because of quotes or blanks at its ends, or a line
// break.
const quotedIfNeeded = (value: string): string =>
  value !== value.trim() || /^".*"$|[\r\n]/s.test(value) ? JSON.stringify(value) : value;
