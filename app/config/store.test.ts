/*
 * Checks that settings survive concurrent writers and leftover locks, with a fresh temporary
 * directory for each test. The first test builds the store into plain JavaScript, so that two
 * separate Node processes can import it and compete for one file. The other two stay in this
 * process and plant a lock before the store's first change.
 */
import { execFile } from "node:child_process";
import * as fs from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { build } from "vite";
import { afterEach, beforeEach, expect, it } from "vitest";
import { openConfigStore } from "./store.ts";

let directory: string;

beforeEach(() => {
  directory = fs.mkdtempSync(join(tmpdir(), "quelmont-store-"));
});

afterEach(() => fs.rmSync(directory, { recursive: true }));

it("two processes that change different keys at the same time lose no change, also after locks were abandoned", async () => {
  const file = join(directory, "config.json");
  await build({
    logLevel: "silent",
    build: {
      ssr: join(import.meta.dirname, "store.ts"),
      outDir: directory,
      rollupOptions: { output: { format: "es" } },
    },
  });
  const program = join(directory, "writer.mjs");
  // Before each change, the writer tries to leave a lock dated 1970, which counts as expired at
  // once. If the other process holds the lock, "wx" fails and the writer just goes on.
  fs.writeFileSync(
    program,
    `import { openConfigStore } from "./store.js";
    import { closeSync, openSync, utimesSync } from "node:fs";
    const [, , file, name] = process.argv;
    const store = openConfigStore(file);
    const abandonLock = () => {
      try {
        closeSync(openSync(file + ".lock", "wx"));
        utimesSync(file + ".lock", 0, 0);
      } catch {}
    };
    for (let i = 0; i < 200; i++) {
      abandonLock();
      store.set(name + i, i);
    }`,
  );
  const writers = ["left", "right"];

  await Promise.all(writers.map((name) => promisify(execFile)(process.execPath, [program, file, name])));

  const expected = writers.flatMap((name) => Array.from({ length: 200 }, (_, i) => [name + i, i]));
  expect(openConfigStore<Record<string, number>>(file).values).toEqual(Object.fromEntries(expected));
  expect(fs.readdirSync(directory).filter((name) => /tmp|lock/.test(name))).toEqual([]);
});

it("the lock of a killed process expires", () => {
  const file = join(directory, "config.json");
  // This lock is new, so set keeps trying until the lock is older than the 5 seconds of
  // LOCK_LIFE_MS.
  fs.writeFileSync(`${file}.lock`, "");
  const store = openConfigStore<{ theme: string }>(file);
  store.set("theme", "dark");
  expect(store.get("theme")).toBe("dark");
});

it("stores a value although a link that leads nowhere has the name of its lock", () => {
  const file = join(directory, "linked.json");
  fs.symlinkSync("nowhere", `${file}.lock`);
  // Sets the time of the link itself; utimesSync would follow it and fail. The link blocks "wx" as
  // a file would, and only lstat can see its age.
  fs.lutimesSync(`${file}.lock`, 0, 0);
  openConfigStore<{ theme: string }>(file).set("theme", "dark");
  expect(openConfigStore<{ theme: string }>(file).values).toEqual({ theme: "dark" });
});
