/**
 * Runs before each file of unit tests. A random test that fails prints its seed; `TEST_SEED` repeats it.
 */
import { TIMEOUT_MS } from "./eventually.ts";

if (globalThis.document) (await import("@testing-library/react")).configure({ asyncUtilTimeout: TIMEOUT_MS });

const { TEST_SEED } = process.env;
if (TEST_SEED) (await import("fast-check")).configureGlobal({ seed: Number(TEST_SEED) });
