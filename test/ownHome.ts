/**
 * Gives each test file an empty home directory, so that no test can touch the developer's own wallets: neither in the
 * real home, nor where the variables of a running application point to. Runs before everything else.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll } from "vitest";

const home = mkdtempSync(join(tmpdir(), "quelmont-home-"));
process.env.HOME = home;
delete process.env.QUELMONT_HOME;
delete process.env.QUELMONT_SIMNET;

afterAll(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }));
