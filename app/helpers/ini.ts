/**
 * The daemons' configuration files. A value is what follows the "=" up to the end of its line, "#" and ";"
 * included: it may be a password or a path. Order and repeated keys are kept.
 */

export type IniSection = { name: string; entries: [key: string, value: string][] };

/** The first section has no name and holds the lines above the first header. */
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
    // a lone key is a switch that is on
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
 * Sets keys of one section ("" for the lines above the first header) and removes those without a value. Every other line
 * stays as it is, comments included: the file is its user's, too.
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
    // of a key that stands there twice, the first one stays
    return missing.delete(key) && value !== undefined ? [formatEntry([key, value])] : [];
  });
  const added = Array.from(missing).flatMap(([key, value]) => (value === undefined ? [] : [formatEntry([key, value])]));
  // blank lines at the section's end part it from the next one
  const lastUsed = kept.findLastIndex((line) => line.trim() !== "") + 1;
  kept.splice(lastUsed, 0, ...added);
  return [...lines.slice(0, start), ...kept, ...lines.slice(end)].map((line) => `${line}\n`).join("");
};

const formatEntry = ([key, value]: [string, string]) => `${key}=${quotedIfNeeded(value)}`;

const unquoted = (value: string): string => {
  if (!/^".*"$/.test(value)) return value;
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
};

// Only where the plain value would be read as another one: quotes or blanks at its ends, a line break in it.
const quotedIfNeeded = (value: string): string =>
  value !== value.trim() || /^".*"$|[\r\n]/.test(value) ? JSON.stringify(value) : value;
