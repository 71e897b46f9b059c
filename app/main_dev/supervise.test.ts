/** Starts, stops and kills programs at random moments: no process may be left over, and every promise must settle. */
import { mkdirSync } from "node:fs";
import { afterAll, expect, it } from "vitest";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { isProcessAlive } from "./isProcessAlive.ts";
import { createLogger } from "./logging.ts";
import { getWalletPath } from "./paths.ts";
import { closeClis } from "./stopPrograms.ts";
import { launchTrezord, trezord } from "./trezord.ts";
import { launchVAVA, vava } from "./vava.ts";
import { launchVAVIdurid, vavidurid } from "./vavidurid.ts";

const { writeProgram, remove } = createTestHome();
createLogger();
afterAll(remove);

const mainWindow = { webContents: { send: () => {} }, showAlert: async () => {}, close: () => {} };
const programs = [vava, vavidurid, trezord];

// The programs react with a delay, so that they can be stopped before, during and after their start.
writeProgram("vava", 'setTimeout(() => print("New valid peer"), 20);');
writeProgram("trezord-go", 'setTimeout(() => print("up"), 20);');
writeProgram(
  "vavidurid",
  `const port = "\\x01\\x0cgrpclistener\\x03\\0\\0\\0h:7";
setTimeout(() => require("node:fs").createWriteStream("", { fd: 4 }).write(port), 20);`,
);
for (const name of ["a", "b"]) mkdirSync(getWalletPath(true, name), { recursive: true });

const startWallet = (walletName: string) =>
  launchVAVIdurid({ mainWindow, daemonIsAdvanced: false, testnet: true, walletName, rpc: {} });

/** A seeded random generator, so that a failure can be reproduced. */
const createDice = (seed: number) => {
  let state = seed;
  return (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
};

it("leaves no process and no pending promise, whatever the order", async () => {
  const seed = 1 + (Date.now() % 1_000_000);
  const roll = createDice(seed);
  const pids = new Set<number>();
  const outcomes: Promise<boolean>[] = [];
  const follow = (start: Promise<unknown>) =>
    outcomes.push(
      start.then(
        () => true,
        () => false,
      ),
    );

  const steps = [
    () => follow(launchVAVA(mainWindow.webContents, true)),
    () => follow(startWallet("a")),
    () => follow(startWallet("b")),
    () => follow(launchTrezord()),
    () => programs[roll(3)].stop(),
    () => {
      const pid = programs[roll(3)].getPid();
      if (pid) process.kill(pid, "SIGKILL");
    },
  ];
  for (let round = 0; round < 100; round++) {
    steps[roll(steps.length)]();
    await new Promise((resolve) => setTimeout(resolve, roll(60)));
    for (const program of programs) pids.add(program.getPid() ?? 0);
  }
  // stops everything once, like the shutdown of the application
  closeClis();
  const hasSucceeded = await Promise.all(outcomes);
  await Promise.all(programs.map((program) => program.stopped()));

  pids.delete(0);
  expect(pids.size, `seed ${seed}`).toBeGreaterThan(10);
  expect([...pids].filter(isProcessAlive), `seed ${seed}`).toEqual([]);
  expect(hasSucceeded).toContain(true);
});
