/**
 * Elects the leader among the programs of a network: only the leader writes the log, and it answers the others'
 * requests. If there is no leader, the first program to notice becomes it, so no program has to be started first and
 * any may be killed.
 *
 * Each leader creates a file with the next term number, and only one program can create a given file. So a program with
 * outdated information can never replace a running leader.
 */
import { randomBytes } from "node:crypto";
import { linkSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";

export type Leader = {
  term: number;
  pid: number;
  /** The port on the loopback address. */
  port: number;
  /** A secret that every connection has to send first. */
  key: string;
};

// must not change: programs of different versions have to find the same leader
const PREFIX = "seat-";

const terms = (directory: string): number[] =>
  readdirSync(directory)
    .filter((name) => name.startsWith(PREFIX))
    .map((name) => Number(name.slice(PREFIX.length)))
    .filter(Number.isInteger)
    .sort((a, b) => b - a);

const isAlive = (pid: number): boolean => {
  try {
    process.kill(pid, 0);
    return true;
  } catch {
    // gone, or another user's process, which got its number later
    return false;
  }
};

/** The newest leader, if it is still running, and the next free term. */
export const readLeader = (directory: string): { leader?: Leader; next: number } => {
  const [newest] = terms(directory);
  if (newest === undefined) return { next: 1 };
  const leader: Leader = JSON.parse(readFileSync(join(directory, PREFIX + newest), "utf8"));
  return { leader: isAlive(leader.pid) ? leader : undefined, next: newest + 1 };
};

/** Returns undefined when another program was faster. */
export const becomeLeader = (directory: string, term: number, port: number): Leader | undefined => {
  const leader: Leader = { term, pid: process.pid, port, key: randomBytes(16).toString("hex") };
  const draft = join(directory, `.${leader.key}`);
  writeFileSync(draft, JSON.stringify(leader), { mode: 0o600 });
  try {
    // a hard link appears with its complete content, or fails when the name exists
    linkSync(draft, join(directory, PREFIX + term));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "EEXIST") return undefined;
    throw error;
  } finally {
    rmSync(draft);
  }
  // keeps the last few files, so that a concurrent reader never finds an empty directory
  for (const old of terms(directory)) if (old < term - 3) rmSync(join(directory, PREFIX + old), { force: true });
  return leader;
};
