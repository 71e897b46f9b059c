/**
 * What the owner of the simulated Ledger does with it, and what the device shows. Both lie in files of the network's
 * directory, which are read anew at each step: a person or a test may change `ledger.json` while the application runs.
 */
import { randomBytes } from "node:crypto";
import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { networkDirectory } from "#simnet/chain/client.ts";

export type Ledger = {
  /** As hexadecimal text. Another one makes it another device. */
  seed: string;
  isPluggedIn: boolean;
  /** What is open on the device. */
  application: "tavrel" | "none" | "another";
  /** What the owner does whenever the device asks for a button. */
  buttons: "confirm" | "refuse" | "wait";
};

/** What the device asks its owner to confirm, one text for each screen, the last request's only. */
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
