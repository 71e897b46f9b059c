/**
 * The main process's link to the document that frames a window's pages: it draws the menu, the message boxes and the
 * file dialogs, and holds the pages in frames. Orders wait until the document is there.
 */
import { EventEmitter } from "node:events";
import type { Target } from "./browser.ts";
import type { FrameCommand, FrameNotice } from "./messages.ts";

type Notices = { [T in FrameNotice["type"]]: [Extract<FrameNotice, { type: T }>] } & { lost: [] };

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
export const preparedFrame = (window: number): Promise<Frame> => openingOf(window).frame;

/** Of the windows that are open, oldest first. */
export const allFrames = new Set<Frame>();

/** Pages in frames that have a process and haven't begun: they are being prepared, or a debugger holds them. */
export const startingPages = new Set<Target>();

/** What a command is about, if the document shows it from then on: the newest one of each is all that it must know. */
const subjectOf = (command: FrameCommand): string | undefined => {
  const { type } = command;
  if (type === "title" || type === "menu" || type === "reveal") return type;
  if (type === "page" || type === "view" || type === "place") return `${type} ${command.id}`;
  return undefined;
};

export class Frame extends EventEmitter<Notices> {
  #target: Target | undefined;
  readonly #lasting = new Map<string, FrameCommand>();
  /** Told since the document was last handed its commands. */
  #waiting: FrameCommand[] = [];
  #isReady = false;

  /** Where the window's document runs. */
  attach(target: Target): void {
    this.#target = target;
    allFrames.add(this);
  }

  /** Another document takes this one's place: it gets what was to be told. */
  handOver(successor: Frame): void {
    for (const command of this.takeCommands()) successor.tell(command);
  }

  /** All that the document has to do as it begins: they come with it, also when it is loaded again. */
  takeCommands = (): FrameCommand[] => {
    const passing = this.#waiting.splice(0).filter((command) => !subjectOf(command));
    return [...this.#lasting.values(), ...passing];
  };

  detach(): void {
    this.#target = undefined;
    allFrames.delete(this);
  }

  /** The document's process ended: Chromium leaves the window empty. */
  revive(): void {
    this.#isReady = false;
    this.emit("lost");
    this.#target?.send("Page.reload").catch(() => {});
  }

  get target(): Target | undefined {
    return this.#target;
  }

  take(notice: FrameNotice): void {
    if (notice.type === "ready") {
      this.#isReady = true;
      // Chromium closes a document that was never touched without asking it
      this.#runAsUser("");
      for (const command of this.#waiting.splice(0)) this.#send(command);
    }
    this.emit(notice.type, ...([notice] as never));
  }

  tell(command: FrameCommand): void {
    const subject = subjectOf(command);
    if (subject) this.#lasting.set(subject, command);
    if (this.#isReady && this.#target) this.#send(command);
    else this.#waiting.push(command);
  }

  #send(command: FrameCommand): void {
    this.#runAsUser(`shellFrame(${JSON.stringify(command)})`);
  }

  #runAsUser(expression: string): void {
    // a window that closes while it is told something needs nothing more
    this.#target?.send("Runtime.evaluate", { expression, userGesture: true }).catch(() => {});
  }
}
