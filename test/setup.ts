/** Runs before each file of unit tests. */
import { TIMEOUT_MS } from "./eventually.ts";

if (globalThis.document) (await import("@testing-library/react")).configure({ asyncUtilTimeout: TIMEOUT_MS });
