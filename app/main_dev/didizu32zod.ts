/**
 * Pipes for Windows, where a started program can receive neither a signal nor a file descriptor with a fixed number.
 *
 * The program inherits one end and reads its handle from its command line. It stops when the main process closes the
 * other end. Other systems never load this module.
 */
import { createRequire } from "node:module";

/** Handles of both ends; -1 for an end that the main process has closed. */
export type Pipe = { readEnd: number; writeEnd: number };

/** "out": the main process writes and the program reads; "in": the reverse. */
export type PipeDirection = "out" | "in";

const HANDLE_FLAG_INHERIT = 1;

const loadSystem = () => {
  const koffi = createRequire(import.meta.filename)("koffi") as typeof import("koffi");
  const kernel32 = koffi.load("kernel32.dll");
  const attributes = koffi.struct({
    nLength: "uint32_t",
    lpSecurityDescriptor: "intptr_t",
    bInheritHandle: "int",
  });
  const handleOut = koffi.out(koffi.pointer("intptr_t"));
  return {
    attributesSize: koffi.sizeof(attributes),
    createPipe: kernel32.func("CreatePipe", "int", [handleOut, handleOut, koffi.pointer(attributes), "uint32_t"]),
    setHandleInformation: kernel32.func("SetHandleInformation", "int", ["intptr_t", "uint32_t", "uint32_t"]),
    closeHandle: kernel32.func("CloseHandle", "int", ["intptr_t"]),
    // Descriptors are numbered by the C runtime of the main program, so only its own function can create one.
    openDescriptor: koffi.load(null).func("uv_open_osfhandle", "int", ["intptr_t"]),
  };
};

let system: ReturnType<typeof loadSystem> | undefined;
const getSystem = () => {
  system ??= loadSystem();
  return system;
};

export const createPipe = (direction: PipeDirection): Pipe => {
  const { attributesSize, createPipe, setHandleInformation } = getSystem();
  const readEnd = [0];
  const writeEnd = [0];
  const attributes = { nLength: attributesSize, lpSecurityDescriptor: 0, bInheritHandle: 1 };
  if (!createPipe(readEnd, writeEnd, attributes, 0)) throw new Error("The system gave no pipe");
  // Not inheritable: a program that inherited the main process's end too would keep the pipe open.
  const ownEnd = direction === "out" ? writeEnd[0] : readEnd[0];
  if (!setHandleInformation(ownEnd, HANDLE_FLAG_INHERIT, 0)) throw new Error("The pipe's own end can't be kept back");
  return { readEnd: Number(readEnd[0]), writeEnd: Number(writeEnd[0]) };
};

/** Returns a descriptor for one end of the pipe, which owns that end from now on. */
export const getPipeEndFd = (end: number): number => {
  const descriptor = getSystem().openDescriptor(end);
  if (descriptor < 0) throw new Error("The pipe's end can't be opened");
  return descriptor;
};

export const closePipe = (pipe: Pipe): void => {
  const { closeHandle } = getSystem();
  for (const end of ["readEnd", "writeEnd"] as const) {
    if (pipe[end] === -1) continue;
    closeHandle(pipe[end]);
    pipe[end] = -1;
  }
};
