/** The owner's hand on the simulated device, for tests: what it shows, its buttons and its plug. */
import type { Handling, Sight } from "./bridge.ts";

const PLACES = "789456123";

export const handleDevice = (address: string, { fetch }: Pick<typeof globalThis, "fetch"> = globalThis) => {
  const ask = async (path: string, body?: unknown): Promise<Sight> => {
    const init = body === undefined ? {} : { method: "POST", body: JSON.stringify(body) };
    const answer = await fetch(`${address}/device/${path}`, init);
    if (!answer.ok) throw new Error(await answer.text());
    return answer.json();
  };
  return {
    look: () => ask("state"),
    press: (button: "confirm" | "refuse") => ask("press", button === "confirm"),
    /** Unplugs it, plugs it in, or changes it in another way. */
    change: (handling: Handling) => ask("state", handling),
  };
};

/** Where the digits of a PIN lie in the matrix that the device shows, as the keys of a numeric keypad are numbered. */
export const placesOf = (pin: string, matrix: string): string =>
  [...pin].map((digit) => PLACES[matrix.indexOf(digit)]).join("");
