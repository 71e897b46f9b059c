import { vi } from "vitest";
import { Session } from "#app/store/index.ts";

/** Lets the seconds that the page waits for silence, or before it tries again, pass at once. Call it for each test. */
export const shortenPauses = (): void => {
  const { after } = Session.prototype;
  vi.spyOn(Session.prototype, "after").mockImplementation(function (this: Session, pauseMs, work) {
    return after.call(this, Math.min(pauseMs, 40), work);
  });
};
