/*
 * Tests both halves of logging in a temporary home: the log file with its levels, links, order and
 * ownership, and the functions that keep and search the output of the daemons in memory. Tests
 * that depend on the module's state load their own copy of it, while those that pass in their
 * buffers share one. The log file is read only after the logger has been closed, since lines are
 * written asynchronously.
 */
import { existsSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import path from "node:path";
import { PassThrough } from "node:stream";
import { afterAll, expect, it, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { getAppDataDirectory } from "./paths.ts";

const { remove } = createTestHome();
afterAll(remove);

/**
 * Emptying the module cache makes the import run again, so each caller gets its own log file state
 * and output buffers.
 */
const loadFresh = async () => {
  vi.resetModules();
  return import("./logging.ts");
};

const { AddToLog, CheckDaemonLogs, lastErrorLine, lastLogLine, lastPanicLine } = await loadFresh();

it("writes the first three levels to the file, and every level to the console when debugging", async () => {
  const { createLogger, getLogFileName } = await loadFresh();
  const console = vi.spyOn(process.stdout, "write").mockReturnValue(true);
  const logger = createLogger(true);
  // "Error" shows that the case of a level doesn't matter, and "loud" is a level that doesn't
  // exist.
  for (const level of ["Error", "warn", "info", "silly", "loud"]) logger.log(level, `a ${level} line`);
  await logger.close();
  // A line after closing must neither throw nor reach the file, which is expected to hold exactly
  // three lines.
  logger.log("info", "too late");

  const lines = readFileSync(getLogFileName(), "utf8").trimEnd().split("\n");
  expect(lines.map((line) => line.replace(/^\d+-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3} /, ""))).toEqual([
    "[ERR] QLMT: a Error line",
    "[WRN] QLMT: a warn line",
    "[INF] QLMT: a info line",
  ]);
  const shown = console.mock.calls.map(([text]) => String(text));
  // The escape sequences for these colours are five characters long, so the slice yields just the
  // colour.
  const colourAndTag = shown.map((text) => [text.slice(0, 5), /\[[A-Z]{3}\]/.exec(text)?.[0]]);
  expect(colourAndTag[0]).toEqual(["\x1b[91m", "[ERR]"]);
  expect(colourAndTag[3]).toEqual(["\x1b[34m", "[TRC]"]);
  expect(colourAndTag[4]).toEqual(["\x1b[34m", "[UNK]"]);
  expect(shown[0].endsWith("a Error line\x1b[39m\n")).toBe(true);
});

it("is not written through a link, which somebody else's data folder may contain", async () => {
  const { createLogger, getLogFileName } = await loadFresh();
  const letter = path.join(getAppDataDirectory(), "letter.txt");
  writeFileSync(letter, "Dear Alice");
  // The link can't be created while the old log is in place. Without the force option this throws
  // if there is no file, so a log has to exist by now.
  rmSync(getLogFileName());
  symlinkSync(letter, getLogFileName());
  // Nothing needs to be logged: clearing the log at the start would already empty the letter if
  // the link were followed.
  await createLogger().close();
  expect(readFileSync(letter, "utf8")).toBe("Dear Alice");
});

it("writes many lines at once completely and in order", async () => {
  const { createLogger, getLogFileName } = await loadFresh();
  const logger = createLogger();
  const numbers = Array.from({ length: 20_000 }, (_, index) => `line ${index}`);
  // Nothing is awaited between the lines, so they pile up faster than they can be written;
  // comparing the whole list reveals a lost, repeated or swapped one.
  for (const text of numbers) logger.log("info", text);
  await logger.close();
  const written = readFileSync(getLogFileName(), "utf8").trimEnd().split("\n");
  expect(written.map((line) => line.split("QLMT: ")[1])).toEqual(numbers);
});

it("clears the log only for the instance that holds the lock, and deletes the files of instances that have exited", async () => {
  const directory = getAppDataDirectory();
  const mainLog = path.join(directory, "quelmont.log");
  const abandoned = path.join(directory, "quelmont-4194304.log");
  mkdirSync(directory, { recursive: true });
  writeFileSync(mainLog, "of the first instance");
  writeFileSync(abandoned, "");

  const further = await loadFresh();
  // The second argument says that this instance doesn't hold the lock, so it has to leave the main
  // log alone and write to a file of its own.
  const logger = further.createLogger(false, false);
  logger.log("info", "mine");
  await logger.close();
  expect(readFileSync(mainLog, "utf8")).toBe("of the first instance");
  // The name has to come from the same copy of the module as the logger, because another copy may
  // name a different file.
  expect(readFileSync(further.getLogFileName(), "utf8")).toContain("mine");
  expect(existsSync(abandoned)).toBe(false);

  const first = await loadFresh();
  await first.createLogger().close();
  expect(readFileSync(mainLog, "utf8")).toBe("");
});

it("continues when the log can't be written", async () => {
  const { createLogger, getLogFileName } = await loadFresh();
  const complaint = vi.spyOn(console, "error").mockReturnValue();
  mkdirSync(path.join(getAppDataDirectory(), "quelmont.log.d"), { recursive: true });
  vi.stubEnv("HOME", path.join(getAppDataDirectory(), "quelmont.log.d"));
  // A directory in the log's place can't be opened for writing. It has to exist before the logger
  // is created.
  mkdirSync(getLogFileName(), { recursive: true });
  const logger = createLogger();
  // The failure is reported only some time after the logger was created, and just once.
  await eventually(() => expect(complaint).toHaveBeenCalledOnce());
  logger.log("info", "nowhere to go");
  await logger.close();
  vi.unstubAllEnvs();
});

const block = (...parts: string[]) => Buffer.from(parts.join(""));

// The expected values follow from a limit of 50,000 bytes. In the second case, 49,990 bytes meet
// 20 new ones, which is 10 too many; the whole first line of 31 bytes goes, and 49,979 remain.
// With no line end to cut at, the last 49,980 old bytes and the 20 new ones fill the limit
// exactly. A chunk of 50,003 bytes loses its own first three and displaces all older output.
it.each([
  { name: "fits", buffer: "a\nb\n", chunk: "c\n", kept: "a\nb\nc\n" },
  {
    name: "drops whole lines, as many bytes as come",
    buffer: `${"x".repeat(30)}\n${"y".repeat(49_958)}\n`,
    chunk: "z".repeat(20),
    kept: `${"y".repeat(49_958)}\n${"z".repeat(20)}`,
  },
  {
    name: "keeps the last bytes when there is no line to cut",
    buffer: "x".repeat(49_990),
    chunk: "y".repeat(20),
    kept: "x".repeat(49_980) + "y".repeat(20),
  },
  {
    name: "takes the end of a chunk that is too long itself",
    buffer: "a\n",
    chunk: `${"x".repeat(50_000)}end`,
    kept: `${"x".repeat(49_997)}end`,
  },
])("an output buffer $name", ({ buffer, chunk, kept }) => {
  const stream = new PassThrough();
  expect(AddToLog(stream, block(buffer), block(chunk), false).equals(block(kept))).toBe(true);
  // With false as the last argument, nothing may be passed on to the stream.
  expect(stream.read()).toBeNull();
});

// A final line end doesn't count as the start of another, empty line, and a carriage return before
// it is dropped.
it.each([
  { output: "a\nb\nc\n", last: "c" },
  { output: "a\r\nb\r\n", last: "b" },
  { output: "abc", last: "abc" },
  { output: "\n", last: "" },
  { output: "", last: "" },
])("the last line of $output is $last", ({ output, last }) => {
  expect(lastLogLine(block(output))).toBe(last);
});

it("finds the last error and the first panic", () => {
  const output = block("1 [ERR] TAVD: one\n2 [ERR] TAVD: two \n3 [INF] fine\npanic: here\ngoroutine 1\n");
  // The result starts at the tag, without what precedes it in the line, and the space at the end
  // is trimmed.
  expect(lastErrorLine(output)).toBe("[ERR] TAVD: two");
  expect(lastErrorLine(block("x [ERR] cut"))).toBe("[ERR] cut");
  expect(lastErrorLine(block("fine"))).toBe("");
  // Unlike the error, a panic is returned with everything after it, up to the end of the output.
  expect(lastPanicLine(output)).toBe("panic: here\ngoroutine 1\n");
  expect(lastPanicLine(block("a goroutine 7"))).toBe("goroutine 7");
  expect(lastPanicLine(block("fine"))).toBe("");
});

it("notices long operations of the node", () => {
  expect(CheckDaemonLogs("Reindexing to height 5")).toBe(true);
  expect(CheckDaemonLogs("x Upgrading database to version 12 y")).toBe(true);
  expect(CheckDaemonLogs("Syncing to height 5")).toBe(false);
});

it("keeps the wallet daemon's output about mixing, once, in a separate buffer", async () => {
  const logs = await loadFresh();
  const stream = new PassThrough();
  for (const text of ["Mixing output by the AccountMixer\n", "something else\n"]) {
    logs.AddToVaviduridLog(stream, block(text), false);
    // Both functions get the same text. If the first one also filled the privacy buffer, the line
    // about mixing would be in it twice.
    logs.AddToPrivacyLog(stream, block(text));
  }
  expect(logs.getPrivacyLogs()).toBe("Mixing output by the AccountMixer\n");
  // Clearing the daemon's general output must not touch the separate buffer, which has its own
  // function for that.
  logs.ClearVaviduridLogs();
  expect(logs.GetVaviduridLogs()).toHaveLength(0);
  expect(logs.getPrivacyLogs()).not.toBe("");
  expect(logs.cleanPrivacyLogs()).toHaveLength(0);
  expect(logs.getPrivacyLogs()).toBe("");
});
