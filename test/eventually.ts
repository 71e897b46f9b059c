/** A busy machine is no fault: tests wait long for what must come, and never count on its coming soon. */
import { vi } from "vitest";

export const TIMEOUT_MS = 30_000;

/** Looks again and again until the check passes, and gives its answer. */
export const eventually = <T>(check: () => T | Promise<T>, intervalMs = 50): Promise<T> =>
  vi.waitFor(check, { timeout: TIMEOUT_MS, interval: intervalMs });
