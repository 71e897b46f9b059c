import { vi } from "vitest";
import { Session } from "#app/store/index.ts";

/** Skips the delays of the page before it handles notifications or retries. Call it in each test. */
export const shortenPauses = (): void => {
  const { after } = Session.prototype;
  vi.spyOn(Session.prototype, "after").mockImplementation(function (this: Session, pauseMs, work) {
    return after.call(this, Math.min(pauseMs, 40), work);
  });
};
