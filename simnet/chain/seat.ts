/**
 * Of the programs that share a network, one has the seat: it alone writes the log and answers the others' requests.
 * Whoever finds the seat empty takes it, so no program has to be started first and any may be killed.
 *
 * Each tenure is a file with a number of its own, and only one program can create a given file. A stale view thus never
 * takes the seat from a living holder.
 */
import { randomBytes } from "node:crypto";
import { linkSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";

export type Seat = {
  tenure: number;
  pid: number;
  /** On the loopback address. */
  port: number;
  /** What a connection must begin with. */
  key: string;
};

const PREFIX = "seat-";

const tenures = (directory: string): number[] =>
  readdirSync(directory)
    .filter((name) => name.startsWith(PREFIX))
    .map((name) => Number(name.slice(PREFIX.length)))
    .filter(Number.isInteger)
    .sort((a, b) => b - a);

const isAlive = (pid: number): boolean => {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === "EPERM";
  }
};

/** The newest holder, who may have left; and the next free tenure. */
export const readSeat = (directory: string): { holder?: Seat; next: number } => {
  const [newest] = tenures(directory);
  if (newest === undefined) return { next: 1 };
  const holder: Seat = JSON.parse(readFileSync(join(directory, PREFIX + newest), "utf8"));
  return { holder: isAlive(holder.pid) ? holder : undefined, next: newest + 1 };
};

/** Nothing when another program was quicker. */
export const takeSeat = (directory: string, tenure: number, port: number): Seat | undefined => {
  const seat: Seat = { tenure, pid: process.pid, port, key: randomBytes(16).toString("hex") };
  const draft = join(directory, `.${seat.key}`);
  writeFileSync(draft, JSON.stringify(seat), { mode: 0o600 });
  try {
    // a link appears with its content, or fails when the name is taken
    linkSync(draft, join(directory, PREFIX + tenure));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "EEXIST") return undefined;
    throw error;
  } finally {
    rmSync(draft);
  }
  // a few stay: a directory read at the wrong moment must never look empty
  for (const old of tenures(directory)) if (old < tenure - 3) rmSync(join(directory, PREFIX + old), { force: true });
  return seat;
};
