/*
 * Feeds raw script bytes to the ticket helpers and compares the decoded votes and return addresses
 * with exact results. The vote scripts are hex texts, turned into bytes first; a rejected one must
 * give null. The commitment is built by hand, and its expected addresses come from the address
 * helpers.
 */
import { expect, it, vi } from "vitest";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { newAddressPubKeyHash, newAddressScriptHashFromHash } from "./addresses.ts";
import { hexToBytes } from "./byteActions.ts";
import { addrFromSStxPkScrCommitment, decodeVoteScript, TicketTypes } from "./tickets.ts";

// The cast lets the test read index 8, which the tuple's type would reject.
it("maps the wallet daemon's ticket states to their names", () => {
  expect(TicketTypes[3]).toBe("live");
  expect(TicketTypes[7]).toBe("revoked");
  expect((TicketTypes as readonly string[])[8]).toBeUndefined();
});

// In 6a0605000a000000 the bits are bytes 2 and 3, low byte first: 0x0005. Bit 0 marks the last
// block as valid, and bit 2 without bit 1 is a yes to the first agenda. In 0x0006 both bits of the
// pair are set, which counts as abstain.
it.each([
  {
    network: "mainnet",
    script: "6a0605000a000000",
    vote: {
      version: 10,
      bits: "0x0005",
      isLastBlockValid: 1,
      voteChoices: { blake3pow: "yes", changesubsidysplitr2: "abstain" },
    },
  },
  {
    network: "testnet",
    script: "6a0605000a000000",
    vote: {
      version: 10,
      bits: "0x0005",
      isLastBlockValid: 1,
      voteChoices: {
        reverttreasurypolicy: "yes",
        explicitverupgrades: "abstain",
        autorevocations: "abstain",
        changesubsidysplit: "abstain",
      },
    },
  },
  {
    network: "mainnet",
    script: "6a06a30009000000",
    vote: {
      version: 9,
      bits: "0x00a3",
      isLastBlockValid: 1,
      voteChoices: {
        reverttreasurypolicy: "no",
        explicitverupgrades: "abstain",
        autorevocations: "no",
        changesubsidysplit: "no",
      },
    },
  },
  {
    network: "testnet",
    script: "6a06060006",
    vote: { version: 6, bits: "0x0006", isLastBlockValid: 0, voteChoices: { "TVP0002&3": "abstain" } },
  },
  {
    network: "mainnet",
    script: "6a06cdab04000000",
    vote: {
      version: 4,
      bits: "0xabcd",
      isLastBlockValid: 1,
      voteChoices: { sdiffalgorithm: "yes", lnsupport: "no" },
    },
  },
])("decodes the vote $script on $network", ({ network, script, vote }) => {
  expect(decodeVoteScript(network, hexToBytes(script))).toEqual(vote);
});

// Four bytes pass the length check, but the empty version reads as 0, which has no agendas. The
// network "constructor" would find an inherited property if the agendas were in a plain object.
it.each([
  ["too short", "mainnet", "6a0605"],
  ["another script", "mainnet", "760605000a000000"],
  ["a vote without a version", "mainnet", "6a020100"],
  ["a newer vote version", "mainnet", "6a0605000c000000"],
  ["an older vote version", "testnet", "6a06050004000000"],
  ["another network", "constructor", "6a0605000a000000"],
])("returns null for %s", (_, network, script) => {
  expect(decodeVoteScript(network, hexToBytes(script))).toBeNull();
});

it("returns an error when a vote has extended bits", () => {
  const log = vi.spyOn(console, "log").mockReturnValue();
  expect(decodeVoteScript("mainnet", hexToBytes("6a0705000a00000001"))).toBeNull();
  expect(log.mock.calls).toEqual([["Vote script with extended bits not yet supported"]]);
});

// The hash fills bytes 2 to 21. 0x7f sets each bit of byte 29 but the top one, so that one alone
// decides between the address kinds.
it("finds the address to which a ticket's coins return", () => {
  const hash = hexToBytes("f5916158e3e2c4551c1796708db8367207ed13bb");
  const commitment = new Uint8Array(32);
  commitment.set(hash, 2);
  commitment[29] = 0x7f;
  const toKey = newAddressPubKeyHash(hash, MainNetParams, 0);
  expect(addrFromSStxPkScrCommitment(commitment, MainNetParams)).toEqual({ address: toKey });
  commitment[29] = 0x80;
  const toScript = newAddressScriptHashFromHash(hash, MainNetParams);
  expect(addrFromSStxPkScrCommitment(commitment, MainNetParams)).toEqual({ address: toScript });
  expect(addrFromSStxPkScrCommitment(commitment.subarray(1), MainNetParams)).toEqual({
    error: "pkScript must be 32 bytes",
  });
});
