/** Runs before each file of unit tests. A failed random test prints its seed; set `TEST_SEED` to repeat it. */
import { join } from "node:path";
import { translationsIn } from "#app/config/translations.ts";
import { readTranslationsWith } from "#app/i18n/locales/index.ts";
import { TIMEOUT_MS } from "./eventually.ts";

readTranslationsWith(translationsIn(join(import.meta.dirname, "../app/i18n/locales/tables")));

if (globalThis.document) (await import("@testing-library/react")).configure({ asyncUtilTimeout: TIMEOUT_MS });

const { TEST_SEED } = process.env;
if (TEST_SEED) (await import("fast-check")).configureGlobal({ seed: Number(TEST_SEED) });
