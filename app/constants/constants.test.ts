/*
 * Pins down behaviour of the constants that type checking can't see: how the option table steers
 * minimist, how the two word lists are ordered, and how variables override service addresses. Each
 * test calls the real tables or functions and shares no data with the others.
 */
import minimist from "minimist";
import { expect, it, vi } from "vitest";
import { serviceEndpoints } from "./endpoints.ts";
import * as constants from "./index.ts";
import { SEED_WORDS } from "./seed.ts";
import { wordlist } from "./wordlist.ts";

it("parses the command line as the help text describes it", () => {
  const said = vi.spyOn(console, "log").mockReturnValue();
  // "0123" must stay text: minimist turns number-like values into numbers unless the option is
  // declared a string, and the password would become 123.
  const argv = minimist(["-d", "--testnet", "--rpcuser=ann", "--rpcpass", "0123", "--verbose=3"], constants.OPTIONS);
  expect(argv).toMatchObject({ debug: true, testnet: true, mainnet: false, rpcuser: "ann", rpcpass: "0123" });
  expect(argv.rpccert).toBeUndefined();
  expect(said.mock.calls).toEqual([["%s is not a valid option!", "--verbose=3"]]);
  expect(minimist([], constants.OPTIONS).debug).toBe(false);
});

it("the options for a seed word are in alphabetical order, ignoring capitals; the word list keeps its own order", () => {
  expect(SEED_WORDS).toHaveLength(512);
  expect(SEED_WORDS.slice(0, 3)).toEqual(["aardvark", "absurd", "accrue"]);
  // A plain `sort()` would put "Wyoming" before "aardvark", as capitals have lower character
  // codes.
  expect(SEED_WORDS.slice(-4)).toEqual(["Wyoming", "yesteryear", "Yucatan", "Zulu"]);
  const algol = SEED_WORDS.indexOf("Algol");
  expect(SEED_WORDS.slice(algol - 1, algol + 2)).toEqual(["aimless", "Algol", "alkali"]);
  expect(wordlist.slice(0, 4)).toEqual(["aardvark", "adroitness", "absurd", "adviser"]);
});

it("a variable replaces the address of one service only", () => {
  const CIVARA_URL_TESTNET = "http://127.0.0.1:4443/api";
  // The variable carries a prefix that the resulting key lacks. Comparing the whole object also
  // proves that the other addresses keep their defaults.
  expect(serviceEndpoints({ QUELMONT_CIVARA_URL_TESTNET: CIVARA_URL_TESTNET, QUELMONT_RELEASES_URL: "" })).toEqual({
    ...serviceEndpoints(),
    CIVARA_URL_TESTNET,
  });
});
