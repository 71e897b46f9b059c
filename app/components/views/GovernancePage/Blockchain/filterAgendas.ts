/*
 * Keeps the agendas whose name matches the typed text, and puts them in the chosen order.
 */
import type { AgendaEntry } from "#app/selectors/governance.ts";

/** An incomplete regular expression is searched as plain text. */
const matcherOf = (text: string): ((name: string) => boolean) => {
  // The constructor throws on an invalid pattern such as "(", which leads to the plain search.
  try {
    const pattern = new RegExp(text);
    return (name) => pattern.test(name);
  } catch {
    return (name) => name.includes(text);
  }
};

export const filterAgendas = (agendas: readonly AgendaEntry[], typed: string, isOldestFirst: boolean) => {
  // Blanks alone are trimmed to an empty pattern, which matches every name.
  const isMatch = matcherOf(typed.trim());
  const found = agendas.filter(({ name }) => isMatch(name));
  // The filter has made a new array, so reversing it in place leaves the caller's list alone.
  return isOldestFirst ? found.reverse() : found;
};
