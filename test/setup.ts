/** Runs before each file of unit tests. */
import { PATIENCE_MS } from "./patience.ts";

if (globalThis.document) (await import("@testing-library/react")).configure({ asyncUtilTimeout: PATIENCE_MS });
