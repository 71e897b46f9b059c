/** The local network's exchange library, which takes a C compiler to build. `npm test` says when there is none. */
import { existsSync } from "node:fs";
import { join } from "node:path";

export const exchangeLibrary = join(import.meta.dirname, "../../build/simnet/libtradec.so");
export const hasExchange = existsSync(exchangeLibrary);
