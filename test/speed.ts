const ROUNDS = 60;
const ROUND_MS = 5;

// Results are stored, because the engine could otherwise skip the work.
const kept: unknown[] = [];

const timePerCall = (work: () => unknown): number => {
  const start = performance.now();
  let calls = 0;
  let elapsed = 0;
  while (elapsed < ROUND_MS) {
    for (let i = 0; i < 20; i++) kept[i] = work();
    calls += 20;
    elapsed = performance.now() - start;
  }
  return elapsed / calls;
};

/**
 * How many times faster `ours` is than `theirs`. They are measured alternately, and the best round of each counts,
 * because other processes can only slow a round down.
 */
export const speedRatio = (ours: () => unknown, theirs: () => unknown): number => {
  let ourBest = Number.POSITIVE_INFINITY;
  let theirBest = Number.POSITIVE_INFINITY;
  for (let round = 0; round < ROUNDS; round++) {
    ourBest = Math.min(ourBest, timePerCall(ours));
    theirBest = Math.min(theirBest, timePerCall(theirs));
  }
  return theirBest / ourBest;
};

export const printRatio = (what: string, ratio: number): void => console.log(`  ${what}: ${ratio.toFixed(2)}`);
