/**
 * Makes texts from outside, such as a folder's name, harmless for a terminal: in many terminals, a control sequence changes
 * the clipboard.
 */

const ESCAPE = "\u001b";

/** All control characters but line breaks, tabs and those that begin a colour. */
const CONTROL = new RegExp(`(?![\\n\\r\\t]|${ESCAPE}\\[\\d*m)\\p{Control}`, "gu");

export const escapeControls = (text: string): string =>
  text.replace(CONTROL, (character) => `\\u{${character.charCodeAt(0).toString(16)}}`);

type Output = Pick<NodeJS.WriteStream, "write">;

/** Escapes everything that this process prints from now on. */
export const guardTerminal = (outputs: Output[] = [process.stdout, process.stderr]): void => {
  for (const output of outputs) {
    const write = output.write.bind(output) as (text: string, ...rest: unknown[]) => boolean;
    output.write = (data: string | Uint8Array, ...rest: unknown[]) =>
      write(escapeControls(typeof data === "string" ? data : Buffer.from(data).toString()), ...rest);
  }
};
