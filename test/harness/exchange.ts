/** The simulated exchange library, which needs a C compiler. `npm test` prints a warning when there is none. */
import { existsSync } from "node:fs";
import { join } from "node:path";

export const exchangeLibrary = join(import.meta.dirname, "../../build/simnet/libtradec.so");
export const hasExchange = existsSync(exchangeLibrary);
