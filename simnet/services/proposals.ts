/**
 * The proposals of a network and their votes, all calculated from the chain's height: every few blocks a proposal is
 * submitted, then discussed, voted on, and decided. Simulated other voters vote too; the wallets' votes are stored in a
 * file.
 *
 * Like on the real server, a proposal can change its stage between two requests. To make this predictable for tests,
 * the inventory is always one block behind the summaries.
 */
import { createHash } from "node:crypto";
import { existsSync, readFileSync } from "node:fs";
import type { BallotVote } from "#app/constants/records.ts";
import { replaceFile } from "#app/helpers/files.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { RawProposal, VoteSummary } from "#app/helpers/serviceAnswers.ts";
import { payToKey, returnScript } from "#simnet/chain/build.ts";
import type { Chain } from "#simnet/chain/chain.ts";
import { messageSigner } from "#simnet/chain/keys.ts";
import { outpoint } from "#simnet/chain/transactions.ts";
import { PROPOSAL_TEXTS, type ProposalText } from "./proposalTexts.ts";

/** The number of blocks between two proposals: less than a ticket's life, so that every ticket can vote on one. */
const SPACING = 16;
const AUTHORIZED_AT = SPACING;
const VOTE_STARTS_AT = 2 * SPACING;
const VOTE_BLOCKS = 4 * SPACING;

/** The number of proposals that are kept. */
const KEPT = 24;

const STRANGERS = 400;

/** One proposal in this many is abandoned before its vote. */
const ABANDONED_EVERY = 7;

const OPTIONS = [
  { id: "no", votebit: 1 },
  { id: "yes", votebit: 2 },
] as const;
const [NO, YES] = OPTIONS;

const QUORUM_PERCENT = 20;
const PASS_PERCENT = 60;

export type Stage = "unauthorized" | "authorized" | "started" | "ineligible" | "approved" | "rejected";
const VOTE_STATUS: Record<Stage, number> = {
  unauthorized: 1,
  ineligible: 1,
  authorized: 2,
  started: 3,
  approved: 5,
  rejected: 6,
};
const PUBLIC = 2;
const ABANDONED = 4;

type Vote = { ticket: string; votebit: number };

/** The number of votes for each option. */
const countVotes = (votes: readonly Vote[]): number[] =>
  OPTIONS.map((option) => votes.filter(({ votebit }) => votebit === option.votebit).length);

const sha256 = (text: string): Buffer => createHash("sha256").update(text).digest();

const base64 = (text: string): string => Buffer.from(text).toString("base64");

const textOf = (number: number): ProposalText => PROPOSAL_TEXTS[number % PROPOSAL_TEXTS.length];

export class Proposals {
  private readonly chain: Chain;
  private readonly file: string;
  /** Keyed by proposal and ticket. */
  private readonly ballots: Record<string, Record<string, number>>;

  constructor(chain: Chain, file: string) {
    this.chain = chain;
    this.file = file;
    this.ballots = existsSync(file) ? JSON.parse(readFileSync(file, "utf8")) : {};
  }

  private get newest(): number {
    return Math.floor(this.chain.tip.height / SPACING);
  }

  /** Tokens differ between networks, since the wallet caches proposals by token. */
  private readonly token = (number: number): string =>
    sha256(`${this.chain.blocks[0].hash} ${number}`).toString("hex", 0, 10);

  /** The numbers of all kept proposals, newest first. */
  private get numbers(): number[] {
    return Array.from({ length: Math.min(KEPT, this.newest + 1) }, (_, i) => this.newest - i);
  }

  private find(token: string): number | undefined {
    return this.numbers.find((number) => this.token(number) === token);
  }

  /** The tokens of the proposals that were in this stage one block ago, newest first. */
  tokens(stage: Stage): string[] {
    const height = this.chain.tip.height - 1;
    return this.numbers.filter((number) => this.stage(number, height) === stage).map(this.token);
  }

  private stage(number: number, height = this.chain.tip.height): Stage {
    const age = height - number * SPACING;
    if (age < AUTHORIZED_AT) return "unauthorized";
    if (number % ABANDONED_EVERY === 3) return "ineligible";
    if (age < VOTE_STARTS_AT) return "authorized";
    if (age < VOTE_STARTS_AT + VOTE_BLOCKS) return "started";
    const [no, yes] = countVotes(this.votes(number));
    const hasQuorum = (no + yes) * 100 > this.eligible(number).length * QUORUM_PERCENT;
    return hasQuorum && yes * 100 > (no + yes) * PASS_PERCENT ? "approved" : "rejected";
  }

  private voteStart(number: number): number {
    return number * SPACING + VOTE_STARTS_AT;
  }

  private readonly strangersOf = new Map<string, Buffer[]>();
  private strangers(number: number): Buffer[] {
    const token = this.token(number);
    const tickets = this.strangersOf.get(token) ?? Array.from({ length: STRANGERS }, (_, i) => sha256(`${token} ${i}`));
    this.strangersOf.set(token, tickets);
    return tickets;
  }

  /** The tickets that were live or immature when this vote began. */
  private eligible(number: number): string[] {
    const start = this.voteStart(number);
    const own = [...this.chain.transactions.values()].filter(({ kind, height, hash }) => {
      if (kind !== "ticket" || height < 0 || height >= start) return false;
      const end = this.chain.spenders.get(outpoint(hash, 0));
      return !end || end.height < 0 || end.height >= start;
    });
    return [...own.map(({ hash }) => hash), ...this.strangers(number).map((ticket) => ticket.toString("hex"))];
  }

  /** Half of the other voters vote, one after the other. Their tickets' hashes determine when and how. */
  private votes(number: number): Vote[] {
    const age = this.chain.tip.height - this.voteStart(number);
    const yesPercent = number % 3 === 0 ? 35 : 80;
    const strangers = this.strangers(number).flatMap((ticket) => {
      const turn = ticket[0] % (2 * VOTE_BLOCKS);
      if (turn >= VOTE_BLOCKS || turn >= age) return [];
      return { ticket: ticket.toString("hex"), votebit: (ticket[1] * 100 < 256 * yesPercent ? YES : NO).votebit };
    });
    const own = Object.entries(this.ballots[this.token(number)] ?? {});
    return [...own.map(([ticket, votebit]) => ({ ticket, votebit })), ...strangers];
  }

  /** Returns a proposal with the named files, or with all. */
  record(token: string, filenames?: readonly string[]): RawProposal | undefined {
    const number = this.find(token);
    if (number === undefined) return undefined;
    const { name, author, text } = textOf(number);
    // the proposal after a request for proposals answers it
    const isAnswer = number > 0 && textOf(number - 1).isRequest;
    const files = [
      { name: "index.md", payload: base64(text) },
      { name: "proposalmetadata.json", payload: base64(JSON.stringify({ name })) },
      {
        name: "votemetadata.json",
        payload: base64(JSON.stringify(isAnswer ? { linkto: this.token(number - 1) } : {})),
      },
    ];
    return {
      status: this.stage(number) === "ineligible" ? ABANDONED : PUBLIC,
      version: 1 + (number % 2),
      username: author,
      timestamp: this.chain.blocks[number * SPACING].timestamp,
      files: files.filter((file) => !filenames || filenames.includes(file.name)),
    };
  }

  summary(token: string): VoteSummary | undefined {
    const number = this.find(token);
    if (number === undefined) return undefined;
    const stage = this.stage(number);
    const rules = { quorumpercentage: QUORUM_PERCENT, passpercentage: PASS_PERCENT };
    if (VOTE_STATUS[stage] < VOTE_STATUS.started) {
      return { status: VOTE_STATUS[stage], duration: 0, endblockheight: 0, eligibletickets: 0, ...rules };
    }
    const counts = countVotes(this.votes(number));
    return {
      status: VOTE_STATUS[stage],
      duration: VOTE_BLOCKS,
      endblockheight: this.voteStart(number) + VOTE_BLOCKS,
      eligibletickets: this.eligible(number).length,
      ...rules,
      results: OPTIONS.map((option, i) => ({ ...option, votes: counts[i] })),
      approved: stage === "approved",
    };
  }

  eligibleTickets(token: string): string[] {
    const number = this.find(token);
    return number === undefined || VOTE_STATUS[this.stage(number)] < VOTE_STATUS.started ? [] : this.eligible(number);
  }

  results(token: string): { ticket: string; votebit: string }[] {
    const number = this.find(token);
    const votes = number === undefined ? [] : this.votes(number);
    return votes.map(({ ticket, votebit }) => ({ ticket, votebit: String(votebit) }));
  }

  /** Counts a vote; returns an error text if it is invalid. */
  cast({ token, ticket, votebit, signature }: BallotVote): string | undefined {
    const number = this.find(token);
    if (number === undefined) return "proposal not found";
    if (this.stage(number) !== "started") return "vote is not active";
    const option = OPTIONS.find((one) => one.votebit.toString(16) === votebit);
    if (!option) return "vote bit is invalid";
    const bought = this.chain.transactions.get(ticket);
    if (!bought || !this.eligible(number).includes(ticket)) return "ticket is not eligible";
    const signer = messageSigner(token + ticket + votebit, Buffer.from(signature, "hex"));
    const owner = returnScript(decodeRawTransaction(bought.raw).outputs[1].script);
    if (!signer || Buffer.compare(payToKey(signer), owner) !== 0) return "signature is invalid";
    const votes = this.ballots[token] ?? {};
    if (votes[ticket]) return "ticket has already voted";
    this.ballots[token] = { ...votes, [ticket]: option.votebit };
    replaceFile(this.file, JSON.stringify(this.ballots));
  }
}
