/**
 * The main process's link to the document that frames a window's pages: it draws the menu, the message boxes and the
 * file dialogs, and holds the pages in frames. Orders wait until the document is there.
 */
import { EventEmitter } from "node:events";
import type { Target } from "./browser.ts";
import type { FrameCommand, FrameNotice } from "./messages.ts";

type Notices = { [T in FrameNotice["type"]]: [Extract<FrameNotice, { type: T }>] };

type Opening = { frame: Promise<Frame>; prepared: (frame: Frame) => void };
const openings = new Map<number, Opening>();

const openingOf = (window: number): Opening => {
  const known = openings.get(window);
  if (known) return known;
  let prepared: Opening["prepared"] = () => {};
  const frame = new Promise<Frame>((resolve) => {
    prepared = resolve;
  });
  const opening = { frame, prepared };
  openings.set(window, opening);
  return opening;
};

/** From now on the document of this window may run: it can report, and its frames are seen as they are made. */
export const framePrepared = (window: number, frame: Frame): void => openingOf(window).prepared(frame);

/** The frame that a window's document belongs to, as soon as that document may run. */
export const whenPrepared = (window: number): Promise<Frame> => openingOf(window).frame;

/** Of the windows that are open, oldest first. */
export const allFrames = new Set<Frame>();

export class Frame extends EventEmitter<Notices> {
  #target: Target | undefined;
  #waiting: FrameCommand[] = [];
  #isReady = false;

  /** Where the window's document runs. */
  attach(target: Target): void {
    this.#target = target;
    allFrames.add(this);
  }

  /** Another document takes this one's place: it gets what was to be told. */
  handOver(successor: Frame): void {
    for (const command of this.takeWaiting()) successor.tell(command);
  }

  /** What the document is to do first: it comes with it. */
  takeWaiting = (): FrameCommand[] => this.#waiting.splice(0);

  detach(): void {
    this.#target = undefined;
    allFrames.delete(this);
  }

  get target(): Target | undefined {
    return this.#target;
  }

  take(notice: FrameNotice): void {
    if (notice.type === "ready") {
      this.#isReady = true;
      for (const command of this.takeWaiting()) this.tell(command);
    }
    this.emit(notice.type, ...([notice] as never));
  }

  tell(command: FrameCommand): void {
    if (!this.#isReady || !this.#target) {
      this.#waiting.push(command);
      return;
    }
    // a window that closes while it is told something needs nothing more
    const expression = `shellFrame(${JSON.stringify(command)})`;
    this.#target.send("Runtime.evaluate", { expression, userGesture: true }).catch(() => {});
  }
}
