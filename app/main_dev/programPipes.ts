/** How a started program is told to stop, and how the wallet daemon sends its messages, on each system. */
import { createReadStream } from "node:fs";
import type { Readable } from "node:stream";
import type { Child } from "./child.ts";
import { closePipe, createPipe, getPipeEndFd } from "./didizu32zod.ts";
import { log, logError } from "./logging.ts";

export type StopPipe = {
  /** The command-line arguments that describe the pipe to the program. */
  args: string[];
  /** Tells the program to stop. Throws when that is impossible. */
  close: () => void;
};

const isWindows = () => process.platform === "win32";

const noPipe = (program: string, error: unknown): StopPipe => {
  logError(`can't find proper module to launch ${program}`, error);
  return {
    args: [],
    close: () => {
      throw error;
    },
  };
};

/** On Windows, creates the pipe by which the program is told to stop. Elsewhere, returns none: a signal does that. */
export const createStopPipe = (program: string): StopPipe => {
  if (!isWindows()) return { args: [], close: () => {} };
  try {
    const pipe = createPipe("out");
    return { args: [`--piperx=${pipe.readEnd}`], close: () => closePipe(pipe) };
  } catch (error) {
    return noPipe(program, error);
  }
};

/** The stop pipe and the pipe for the wallet daemon's messages. */
export type MessagePipe = StopPipe & { openMessages: (child: Child) => Readable };

const messageDescriptor = 4;

const openWindowsPipes = (): MessagePipe => {
  const rx = createPipe("out");
  const tx = createPipe("in");
  const messages = createReadStream("", { fd: getPipeEndFd(tx.readEnd) });
  tx.readEnd = -1;
  messages.on("error", (error: NodeJS.ErrnoException) => {
    if (error.code && error.code !== "EOF") logError("tx stream error", error);
  });
  messages.on("end", () => log("info", "vavidurid tx stream closed"));

  const close = () => {
    for (const closeOne of [() => messages.close(), () => closePipe(tx), () => closePipe(rx)]) {
      try {
        closeOne();
      } catch (error) {
        logError("Error closing tavwallet piperx", error);
      }
    }
  };
  const args = [`--piperx=${rx.readEnd}`, `--pipetx=${tx.writeEnd}`, "--rpclistenerevents"];
  return { args, close, openMessages: () => messages };
};

export const createMessagePipe = (): MessagePipe => {
  if (!isWindows()) {
    return {
      args: ["--rpclistenerevents", `--pipetx=${messageDescriptor}`],
      close: () => {},
      openMessages: ({ process }) => process.stdio[messageDescriptor] as Readable,
    };
  }
  try {
    return openWindowsPipes();
  } catch (error) {
    const openMessages = () => {
      throw new Error("vavidurid gRPC port not found");
    };
    return { ...noPipe("tavwallet", error), openMessages };
  }
};
