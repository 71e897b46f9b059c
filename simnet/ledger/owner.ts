/**
 * The behaviour of the simulated Ledger's owner, and the device's display. Both are stored in files of the network's
 * directory and read again at each step, so a person or a test can change `ledger.json` while the application runs.
 */
import { randomBytes } from "node:crypto";
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { networkDirectory } from "#simnet/chain/client.ts";

export type Ledger = {
  /** The seed as hexadecimal text. Another seed makes it another device. */
  seed: string;
  isPluggedIn: boolean;
  /** The application that is open on the device. */
  application: "tavrel" | "none" | "another";
  /** How the owner answers when the device asks for a button. */
  buttons: "confirm" | "refuse" | "wait";
};

/** The texts that the device shows for confirmation, one for each screen, of the last request only. */
export type Display = { confirmed: string[]; isAsking: boolean };

export const ledgerOf = (directory = networkDirectory()) => {
  const read = <Content>(name: string, missing: () => Content): Content => {
    try {
      return JSON.parse(readFileSync(join(directory, name), "utf8"));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
      return missing();
    }
  };
  const write = (name: string, content: object): void => {
    mkdirSync(directory, { recursive: true });
    const file = join(directory, name);
    writeFileSync(`${file}.new`, JSON.stringify(content, undefined, 2), { mode: 0o600 });
    renameSync(`${file}.new`, file);
  };
  const look = (): Ledger => read("ledger.json", () => change({}));
  const change = (changes: Partial<Ledger>): Ledger => {
    const before = read("ledger.json", (): Ledger => {
      const seed = randomBytes(32).toString("hex");
      return { seed, isPluggedIn: true, application: "tavrel", buttons: "confirm" };
    });
    const ledger = { ...before, ...changes };
    write("ledger.json", ledger);
    return ledger;
  };
  return {
    look,
    change,
    display: () => read("ledger-display.json", (): Display => ({ confirmed: [], isAsking: false })),
    show: (display: Display) => write("ledger-display.json", display),
  };
};

export type LedgerOwner = ReturnType<typeof ledgerOf>;
