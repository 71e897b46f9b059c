/*
 * Proves that tests run in a temporary home: the application data directory and the network's
 * directory must both have the prefix quelmont-home- in their paths.
 */
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it } from "vitest";
import { networkDirectory } from "#simnet/chain/client.ts";
import { getAppDataDirectory } from "./paths.ts";

it("a test finds no wallets and no network of the developer", () => {
  const ownHome = join(tmpdir(), "quelmont-home-");
  expect([getAppDataDirectory(), networkDirectory()]).toEqual([
    expect.stringContaining(ownHome),
    expect.stringContaining(ownHome),
  ]);
});
