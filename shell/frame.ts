/**
 * The main process's connection to a window's frame document, which shows the menu, the message boxes and the file
 * dialogs, and contains the pages in frames. Commands are queued until the document has loaded.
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

/** Called when this window's document may run: from now on it can send messages, and its frames are reported. */
export const framePrepared = (window: number, frame: Frame): void => openingOf(window).prepared(frame);

/** Resolves with the frame of a window's document as soon as that document may run. */
export const preparedFrame = (window: number): Promise<Frame> => openingOf(window).frame;

/** The frames of all open windows, oldest first. */
export const allFrames = new Set<Frame>();

/** Pages that have a process but have not started: they are being prepared, or a debugger has paused them. */
export const startingPages = new Set<Target>();

/**
 * The key of a command with a lasting effect, such as the title: a new document only needs the latest command for each
 * key.
 */
const subjectOf = (command: FrameCommand): string | undefined => {
  const { type } = command;
  if (type === "title" || type === "menu" || type === "reveal") return type;
  if (type === "page" || type === "view" || type === "place") return `${type} ${command.id}`;
  return undefined;
};

export class Frame extends EventEmitter<Notices> {
  #target: Target | undefined;
  readonly #lasting = new Map<string, FrameCommand>();
  /** Commands since the document last received its queue. */
  #waiting: FrameCommand[] = [];
  #isReady = false;
  #loads = 0;
  /** The URL of the document, which contains the run's secret. */
  address = "";

  /** Sets the target in which the window's document runs. */
  attach(target: Target): void {
    this.#target = target;
    allFrames.add(this);
  }

  /** Passes the queued commands to the document that replaces this one. */
  handOver(successor: Frame): void {
    for (const command of this.takeCommands()) successor.tell(command);
  }

  /** Returns all commands that a new document needs: they are sent with it, also when it is reloaded. */
  takeCommands = (): FrameCommand[] => {
    const passing = this.#waiting.splice(0).filter((command) => !subjectOf(command));
    return [...this.#lasting.values(), ...passing];
  };

  detach(): void {
    this.#target = undefined;
    allFrames.delete(this);
  }

  /** Loads the document into an empty window; again if its process exits before the document has replaced the old one. */
  async load(): Promise<void> {
    const load = ++this.#loads;
    // fails if the window is closing, which can be ignored
    const answer = await this.#target?.send("Page.navigate", { url: this.address }).catch(() => undefined);
    // a later load aborts an earlier one too
    if (answer?.errorText === "net::ERR_ABORTED" && load === this.#loads) await this.load();
  }

  /** Called when the document's process has exited: Chromium leaves the window empty. */
  revive(): void {
    this.#isReady = false;
    this.emit("lost");
    this.load();
  }

  get target(): Target | undefined {
    return this.#target;
  }

  take(notice: FrameNotice): void {
    if (notice.type === "ready") {
      this.#isReady = true;
      // Chromium closes a document that the user never clicked without asking it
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
    // the command may fail because the window is closing, which can be ignored
    this.#target?.send("Runtime.evaluate", { expression, userGesture: true }).catch(() => {});
  }
}
