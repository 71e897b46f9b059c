/** Test helper: a temporary home directory, and programs to start in it. */
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { getLogFileName } from "#app/main_dev/logging.ts";
import { setProgramOptions } from "#app/main_dev/programOptions.ts";

/** Makes this process use a new home directory; programs are looked up in its `bin`. */
export const createTestHome = () => {
  const home = mkdtempSync(path.join(tmpdir(), "quelmont-test-"));
  const bin = path.join(home, "bin");
  mkdirSync(bin);
  process.env.HOME = home;
  // any free port: test files run in parallel
  process.env.QUELMONT_TREZOR_BRIDGE_URL = "http://127.0.0.1:0";
  setProgramOptions({ isDebug: false, customBinPath: bin });

  return {
    home,
    bin,
    /** Creates a program that stops at SIGINT. Its own code can use `print` and `record`. */
    writeProgram: (name: string, lines: string): void => {
      const record = path.join(home, `${name}.starts`);
      const script = `#!${process.execPath}
process.on("SIGINT", () => process.exit(0));
require("node:fs").appendFileSync(${JSON.stringify(record)}, JSON.stringify(process.argv.slice(2)) + "\\n");
setInterval(() => {}, 1000);
const print = (text) => process.stdout.write(text);
${lines}
`;
      writeFileSync(path.join(bin, name), script);
      chmodSync(path.join(bin, name), 0o755);
    },
    /** The arguments of every start so far. */
    readStarts: (name: string): string[][] =>
      readFileSync(path.join(home, `${name}.starts`), "utf8")
        .trimEnd()
        .split("\n")
        .map((line) => JSON.parse(line)),
    readLog: (): string => readFileSync(getLogFileName(), "utf8"),
    remove: (): void => rmSync(home, { recursive: true, force: true, maxRetries: 5 }),
  };
};
