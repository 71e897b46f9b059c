/** Operates the simulated device in tests: reads its display, presses its buttons and plugs it in or out. */
import type { Handling, Sight } from "./bridge.ts";

const PLACES = "789456123";

export const handleDevice = (address: string, { fetch }: Pick<typeof globalThis, "fetch"> = globalThis) => {
  const ask = async (path: string, body?: unknown): Promise<Sight> => {
    const init = body === undefined ? {} : { method: "POST", body: JSON.stringify(body) };
    // a connection that is kept fails after a restart of the program
    const answer = await fetch(`${address}/device/${path}`, { ...init, headers: { Connection: "close" } });
    if (!answer.ok) throw new Error(await answer.text());
    return answer.json();
  };
  return {
    look: () => ask("state"),
    press: (button: "confirm" | "refuse") => ask("press", button === "confirm"),
    /** Unplugs it, plugs it in, or changes its other settings. */
    change: (handling: Handling) => ask("state", handling),
  };
};

/** The positions of a PIN's digits in the matrix on the device, numbered like the keys of a numeric keypad. */
export const placesOf = (pin: string, matrix: string): string =>
  [...pin].map((digit) => PLACES[matrix.indexOf(digit)]).join("");
