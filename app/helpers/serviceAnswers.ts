/** The answers of the public services: each is checked against its schema on arrival, and typed by it. */
import * as v from "valibot";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { errorMessage } from "./errors.ts";
import { listOf, plainObject, recordsOf, uint32 } from "./schemas.ts";
import { shortRemark } from "./strings.ts";

/** Far more than there are. The page draws these lists as a whole, and would hang with 100,000. */
const MAX_LISTED = 1000;

/** Far more letters than a name or a sentence has. The page can take a minute to draw 100,000 letters of rare scripts. */
export const MAX_NAME = 500;

const name = v.pipe(
  v.string(),
  v.transform((text) => text.slice(0, MAX_NAME)),
);

/** The page shows it, and names the server that says it. */
const remark = v.pipe(v.string(), v.transform(shortRemark));

const percentage = v.pipe(v.number(), v.minValue(0), v.maxValue(100));

// The voting service providers

/** Stored in the settings of each wallet that uses the VSP. */
const storedText = v.pipe(v.string(), v.maxLength(200));

/** The public list, by host without scheme. */
export const vspListing = v.pipe(
  recordsOf(
    v.object({
      network: v.optional(storedText),
      ballotdversion: v.optional(storedText),
      feepercentage: v.optional(percentage),
      closed: v.optional(v.boolean()),
    }),
  ),
  v.maxEntries(MAX_LISTED),
);
export type ListedVSP = { host: string; vspData: v.InferOutput<typeof vspListing>[string] };

export const vspInfo = v.object({
  /** Without it, the VSP can't take tickets. */
  pubkey: v.optional(storedText),
  feepercentage: v.optional(percentage),
  /** The reason why the VSP can't be used. */
  error: v.optional(
    v.pipe(
      v.unknown(),
      v.transform((error) => error && shortRemark(errorMessage(error))),
    ),
  ),
});
export type VSPInfo = v.InferOutput<typeof vspInfo>;

const policies = v.pipe(recordsOf(v.string()), v.maxEntries(MAX_LISTED));

/** `code` and `message` replace the other fields when the VSP returned an error. */
export const vspTicketStatus = v.object({
  feetxstatus: v.optional(v.string()),
  /** The page links to it: another text could lead to any other page, such as the one that quits. */
  feetxhash: v.optional(v.fallback(v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/)), "")),
  treasurypolicy: v.optional(policies),
  tspendpolicy: v.optional(policies),
  code: v.optional(v.number()),
  message: v.optional(remark),
});
export type VSPTicketStatus = v.InferOutput<typeof vspTicketStatus>;

// The proposal server

const tokens = v.optional(listOf(v.pipe(v.string(), v.regex(/^[0-9a-f]+$/i))));

/** Tokens of all proposals by the state of their vote. A state without proposals may be missing. */
export const votesInventory = v.object({
  vetted: v.pipe(
    plainObject,
    v.object({
      authorized: tokens,
      unauthorized: tokens,
      started: tokens,
      ineligible: tokens,
      approved: tokens,
      rejected: tokens,
    }),
  ),
});
export type VotesInventory = v.InferOutput<typeof votesInventory>;

const rawProposal = v.object({
  status: uint32,
  version: uint32,
  username: name,
  timestamp: uint32,
  /** `payload` is the content in base64. */
  files: v.optional(v.array(v.object({ name: v.string(), payload: v.optional(v.string()) }))),
  name: v.optional(name),
  description: v.optional(v.string()),
});
export type RawProposal = v.InferOutput<typeof rawProposal>;

export const proposalsBatch = v.object({ records: recordsOf(rawProposal) });
export const proposalDetails = v.object({ record: rawProposal });

/** Complete or wrong: a vote can't be shown without one of its options. */
const voteOptions = v.pipe(
  v.array(v.object({ id: v.pipe(v.string(), v.maxLength(MAX_NAME)), votebit: uint32, votes: uint32 })),
  // tickets sign only the bit: if two options share it, a Yes could count as a No
  v.check(
    (options) =>
      (["id", "votebit"] as const).every((key) => new Set(options.map((one) => one[key])).size === options.length),
    "Ambiguous options",
  ),
);

const voteSummary = v.object({
  status: uint32,
  duration: uint32,
  /** A number or its text. */
  endblockheight: v.union([uint32, v.pipe(v.string(), v.digits("Not a number"), v.transform(Number), uint32)]),
  eligibletickets: uint32,
  quorumpercentage: v.optional(percentage),
  passpercentage: v.optional(percentage),
  results: v.nullish(voteOptions),
  approved: v.optional(v.boolean()),
});
export type VoteSummary = v.InferOutput<typeof voteSummary>;

export const voteSummaries = v.object({ summaries: recordsOf(voteSummary) });

const HASH = /^([0-9a-f]{2})+$/;

/** `isComplete` is false if malformed tickets were left out: the wallet's own may be among them. */
export const voteDetails = v.object({
  vote: v.pipe(
    v.object({ eligibletickets: v.array(v.unknown()) }),
    v.transform(({ eligibletickets: all }) => {
      const eligibletickets = all.filter((ticket): ticket is string => typeof ticket === "string" && HASH.test(ticket));
      return { eligibletickets, isComplete: eligibletickets.length === all.length };
    }),
    v.check(({ eligibletickets }) => eligibletickets.length > 0, "There are no eligible tickets"),
  ),
});

/** There may be no list before the first vote. */
export const voteResults = v.object({
  votes: v.nullish(listOf(v.object({ ticket: v.string(), votebit: v.string() })), []),
});

/** One receipt per vote; a rejected vote has an `errorcontext`. */
export const ballotReceipts = v.object({
  receipts: v.array(v.object({ errorcontext: v.optional(remark) })),
});

// The block explorer

export const explorerAgendas = v.pipe(
  listOf(
    v.object({
      id: v.optional(v.string()),
      /** Part of an address, which half a character would make invalid. */
      name: v.pipe(v.string(), v.maxLength(MAX_NAME), v.regex(/^\P{Surrogate}*$/u)),
      /** "finished" once the vote is over */
      status: v.string(),
      /** any truthy value: the agenda passed */
      activated: v.nullish(v.union([v.number(), v.string(), v.boolean()])),
      description: v.optional(name),
    }),
  ),
  v.maxLength(MAX_LISTED),
);
export type ExplorerAgenda = v.InferOutput<typeof explorerAgendas>[number];

const coins = v.pipe(v.number(), v.minValue(0), v.maxValue(Number.MAX_SAFE_INTEGER / UNIT_DIVISOR));

/** Missing for an address without any coins. */
export const addressTotals = v.object({ tav_unspent: v.optional(coins, 0) });
/** In atoms. */
export const treasuryBalance = v.object({
  balance: v.optional(v.pipe(v.number(), v.safeInteger(), v.minValue(0)), 0),
});

/** The releases of Quelmont, the newest first. Only that one is read; the page shows its name. */
export const releases = v.looseTuple([v.object({ tag_name: v.pipe(v.string(), v.regex(/^v\d+\.\d+\.\d+$/)) })]);
