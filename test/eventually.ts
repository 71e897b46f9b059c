/** The timeout is long, because tests run on busy machines. */
import { vi } from "vitest";

export const TIMEOUT_MS = 30_000;

/** Repeats the check until it passes, and returns its result. */
export const eventually = <T>(check: () => T | Promise<T>, intervalMs = 50): Promise<T> =>
  vi.waitFor(check, { timeout: TIMEOUT_MS, interval: intervalMs });
