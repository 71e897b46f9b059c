/**
 * The daemons' configuration files. A value is what follows the "=" up to the end of its line, "#" and ";"
 * included: it may be a password or a path. Order and repeated keys are kept.
 */

export type IniSection = { name: string; entries: [key: string, value: string][] };

/** The first section has no name and holds the lines above the first header. */
export const parseIni = (text: string): IniSection[] => {
  const sections: IniSection[] = [{ name: "", entries: [] }];
  for (const line of text.split(/\r?\n/).map((line) => line.trim())) {
    if (!line || line.startsWith("#") || line.startsWith(";")) continue;
    const header = /^\[(.*)\]$/.exec(line);
    if (header) {
      sections.push({ name: header[1].trim(), entries: [] });
      continue;
    }
    const equals = line.indexOf("=");
    // a lone key is a switch that is on
    const entry: [string, string] =
      equals < 0 ? [line, "true"] : [line.slice(0, equals).trim(), unquoted(line.slice(equals + 1).trim())];
    sections.at(-1)!.entries.push(entry);
  }
  return sections;
};

export const formatIni = (sections: readonly IniSection[]): string =>
  sections
    .flatMap(({ name, entries }) => [
      ...(name ? [`[${name}]`] : []),
      ...entries.map(([key, value]) => `${key}=${quotedIfNeeded(value)}`),
    ])
    .map((line) => `${line}\n`)
    .join("");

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
