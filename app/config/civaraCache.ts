/**
 * The cache of the proposal system: each proposal's eligible tickets, for all wallets, and each wallet's own votes.
 * Only the bridge reads and writes these files.
 */
import * as fs from "node:fs";
import { dirname, join } from "node:path";
import * as v from "valibot";
import type { EligibleTickets, ProposalWalletVote } from "#app/constants/records.ts";
import { isLink, readRegularFile, replaceFile, UnsuitableFile } from "#app/helpers/files.ts";
import { requireOwnDirectory } from "./index.ts";
import { getAppDataDirectory } from "./paths.ts";

const TICKETS_FILE = "eligibletickets.json";
const VOTE_FILE = "vote.json";

const eligibleTickets = v.object({ eligibleTickets: v.array(v.string()) });

/** The wallet signs the names of its tickets, so a file from somebody else must not put other texts there. */
const walletVote = v.object({
  token: v.string(),
  walletEligibleTickets: v.array(
    v.object({ ticket: v.pipe(v.string(), v.regex(/^[0-9a-f]{64}$/)), address: v.string() }),
  ),
  voteChoice: v.object({ id: v.string(), bit: v.union([v.string(), v.number()]) }),
});

/** The token comes from the proposal server and is used as a directory's name, so it must be checked. */
const namesEntry = (token: string): boolean => !/^\.{0,2}$|[/\\\0]|.{256}/.test(token);

const ensureDirectory = (directory: string): string => {
  fs.mkdirSync(directory, { recursive: true, mode: 0o700 });
  return directory;
};

export const getCivaraPath = (): string => join(getAppDataDirectory(), "civara");

export const setCivaraPath = (): void => {
  ensureDirectory(getCivaraPath());
};

/** The proposal's directory, or an empty text if it does not exist. */
export const getProposalPathFromCivara = (token: string): string => {
  const directory = join(getCivaraPath(), token);
  return namesEntry(token) && fs.existsSync(directory) ? directory : "";
};

export const setCivaraProposalPath = (token: string): string =>
  namesEntry(token) ? ensureDirectory(join(getCivaraPath(), token)) : "";

export const saveEligibleTickets = (token: string, tickets: EligibleTickets): void => {
  const directory = getProposalPathFromCivara(token) || setCivaraProposalPath(token);
  if (directory) save(join(directory, TICKETS_FILE), tickets);
};

export const getEligibleTickets = (token: string): EligibleTickets | null => {
  const directory = getProposalPathFromCivara(token);
  return directory ? load(join(directory, TICKETS_FILE), eligibleTickets) : null;
};

export const getWalletCvPath = (testnet: boolean, walletName: string): string =>
  ensureDirectory(join(requireOwnDirectory(testnet, walletName), "civara"));

/** Stores the first vote on a proposal; later ones are ignored. */
export const saveCvVote = (vote: ProposalWalletVote, token: string, testnet: boolean, walletName: string): void => {
  if (!namesEntry(token) || getProposalWalletVote(token, testnet, walletName)) return;
  save(join(getWalletCvPath(testnet, walletName), token, VOTE_FILE), vote, 0o600);
};

export const getProposalWalletVote = (
  token: string,
  testnet: boolean,
  walletName: string,
): ProposalWalletVote | null =>
  namesEntry(token) ? load(join(getWalletCvPath(testnet, walletName), token, VOTE_FILE), walletVote) : null;

/** Deletes the directories of all proposals but these. */
export const removeCachedProposals = (tokensToKeep: readonly string[]): void => {
  if (isLink(getCivaraPath())) return;
  for (const token of fs.readdirSync(getCivaraPath())) {
    if (!tokensToKeep.includes(token)) deleteFolderRecursive(join(getCivaraPath(), token));
  }
};

export const deleteFolderRecursive = (path: string): void => fs.rmSync(path, { recursive: true, force: true });

/** A wallet from somebody else could contain a link to any file or folder of the user, in the place of each of these. */
const refuseLinks = (file: string): void => {
  const directory = dirname(file);
  const link = [dirname(directory), directory, file].find(isLink);
  if (link) throw new UnsuitableFile(`${link} is a link`);
};

/** If the cache can't be written, the only cost is another request to the server, so the error is only logged. */
const save = (file: string, content: object, mode?: number): void => {
  try {
    refuseLinks(file);
    ensureDirectory(dirname(file));
    replaceFile(file, JSON.stringify(content), mode);
  } catch (error) {
    console.error(`${file} cannot be written:`, error);
  }
};

/** An unreadable cache counts as missing; the next save replaces it. */
const load = <T>(file: string, schema: v.GenericSchema<unknown, T>): T | null => {
  try {
    refuseLinks(file);
    return v.parse(schema, JSON.parse(readRegularFile(file).toString()));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") console.error(`${file} cannot be read:`, error);
  }
  return null;
};
