/** The names of ticket states, the choices in a vote, and the address to which a ticket's coins return. */
import { OP_RETURN } from "#app/constants/opcode.ts";
import {
  EXPIRED,
  IMMATURE,
  LIVE,
  MAINNET,
  MISSED,
  REVOKED,
  TESTNET,
  UNKNOWN,
  UNMINED,
  VOTED,
} from "#app/constants/quelmont.ts";
import { type ChainParams, SStxPKHMinOutSize } from "#app/constants/tavrel.ts";
import { checkEncode, newAddressScriptHashFromHash } from "./addresses.ts";

/** Keyed by the wallet daemon's status code. */
export const TicketTypes = [UNKNOWN, UNMINED, IMMATURE, LIVE, VOTED, MISSED, EXPIRED, REVOKED] as const;

/** Each agenda has two adjacent vote bits: the lower alone means "no", the upper alone "yes". */
type VoteAgenda = { readonly name: string; readonly mask: number };

// Each name is assigned the next two bits, from bit 1 on; a pair without an agenda has no name.
const agendas = (...names: (string | undefined)[]): VoteAgenda[] =>
  names.flatMap((name, pair) => (name ? { name, mask: 0b110 << (2 * pair) } : []));

const fixlnseqlocks = agendas("fixlnseqlocks");
const headercommitments = agendas("headercommitments");
const treasury = agendas("treasury");
const revertAndSplit = agendas("reverttreasurypolicy", "explicitverupgrades", "autorevocations", "changesubsidysplit");
const blake3AndSplit = agendas("blake3pow", undefined, "changesubsidysplitr2");
const maxtreasuryspend = agendas("maxtreasuryspend");

/** Keyed by network and vote version. The test network votes on the same agendas one version higher. */
const voteAgendas = new Map<string, ReadonlyMap<number, readonly VoteAgenda[]>>([
  [
    MAINNET,
    new Map([
      [4, agendas("sdiffalgorithm", "lnsupport")],
      [5, agendas("lnfeatures")],
      [6, fixlnseqlocks],
      [7, headercommitments],
      [8, treasury],
      [9, revertAndSplit],
      [10, blake3AndSplit],
      [11, maxtreasuryspend],
    ]),
  ],
  [
    TESTNET,
    new Map([
      [5, agendas("TVP0001")],
      [6, agendas("TVP0002&3")],
      [7, fixlnseqlocks],
      [8, headercommitments],
      [9, treasury],
      [10, revertAndSplit],
      [11, blake3AndSplit],
      [12, maxtreasuryspend],
    ]),
  ],
]);

export type VoteChoice = "no" | "yes" | "abstain";

export type DecodedVoteScript = {
  /** The choices by agenda. */
  voteChoices: Record<string, VoteChoice>;
  version: number;
  /** The vote bits as a text like 0x0005. */
  bits: string;
  isLastBlockValid: 0 | 1;
};

const choiceOf = (bits: number, mask: number): VoteChoice => {
  const chosen = bits & mask;
  if (chosen === 0 || chosen === mask) return "abstain";
  return chosen < (mask ^ chosen) ? "no" : "yes";
};

/**
 * Returns null for a script that is no vote, a vote with extended bits, and an unknown vote version, such as a newer
 * one.
 */
export const decodeVoteScript = (network: string, script: Uint8Array): DecodedVoteScript | null => {
  if (script.length < 4 || script[0] !== OP_RETURN) return null;
  if (script.length > 8) {
    console.log("Vote script with extended bits not yet supported");
    return null;
  }
  const bits = script[2] | (script[3] << 8);
  const version = script.subarray(4).reduce((value, byte, i) => value + byte * 256 ** i, 0);
  const agendas = voteAgendas.get(network)?.get(version);
  if (!agendas) return null;
  return {
    voteChoices: Object.fromEntries(agendas.map(({ name, mask }) => [name, choiceOf(bits, mask)])),
    version,
    bits: `0x${bits.toString(16).padStart(4, "0")}`,
    isLastBlockValid: (bits & 1) as 0 | 1,
  };
};

/** Returns the address in a ticket's commitment output. The caller has checked the script's opcodes. */
export const addrFromSStxPkScrCommitment = (
  script: Uint8Array,
  params: ChainParams,
): { address: string; error?: undefined } | { error: string; address?: undefined } => {
  if (script.length < SStxPKHMinOutSize) return { error: `pkScript must be ${SStxPKHMinOutSize} bytes` };
  const hash = script.subarray(2, 22);
  // The top bit of the committed amount distinguishes a script hash from a public-key hash.
  const isScriptHash = (script[29] & 0x80) !== 0;
  return {
    address: isScriptHash ? newAddressScriptHashFromHash(hash, params) : checkEncode(hash, params.PubKeyHashAddrID),
  };
};
