/*
 * Checks that the exchange client's record can be missing or incomplete: without a user, without
 * exchanges or without a wallet for asset 42, both selectors return false and do not throw.
 */
import { expect, it } from "vitest";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

it.each([
  { user: undefined, isConnected: false, isRunning: false },
  { user: { exchanges: {}, assets: { 42: {} } }, isConnected: false, isRunning: false },
  {
    user: { exchanges: { "dex:7232": {} }, assets: { 42: { wallet: { running: true } } } },
    isConnected: true,
    isRunning: true,
  },
])("reads the exchange client's record $user", ({ user, isConnected, isRunning }) => {
  const state = testState({ dex: { user } });
  expect(selectors.dexConnected(state)).toBe(isConnected);
  expect(selectors.dexVAVIduridRunning(state)).toBe(isRunning);
});
