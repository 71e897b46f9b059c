/**
 * Turns plain functions into the handlers of a gRPC server, and does what none of them may forget: it heeds the orders
 * of a test, records calls, and gives failures their status.
 */
import type { DescMethod, DescService, Message } from "@bufbuild/protobuf";
import { toJson } from "@bufbuild/protobuf";
import type {
  ServerUnaryCall,
  ServerWritableStream,
  ServiceDefinition,
  sendUnaryData,
  UntypedServiceImplementation,
} from "@grpc/grpc-js";
import { status } from "@grpc/grpc-js";
import type { Methods, Request, ResponseInit } from "#proto/grpc.ts";
import { serviceDefinition } from "#proto/grpc.ts";
import type { Player } from "#simnet/chain/player.ts";
import { OrderedRefusal } from "#simnet/chain/player.ts";
import { printer } from "#simnet/program.ts";

const print = printer("GRPC");

/** An expected failure: the caller gets the text and the status code. */
export class Failure extends Error {
  readonly code: status;

  constructor(message: string, code: status = status.UNKNOWN) {
    super(message);
    this.code = code;
  }
}

export type Sender<T> = {
  /** Takes a message, or its bytes. Resolves when the next may follow. */
  send(message: T | Buffer): Promise<void>;
  /** Aborted when the caller cancels or the connection is gone. */
  signal: AbortSignal;
};

// biome-ignore lint/suspicious/noConfusingVoidType: a function whose answer has no fields returns nothing
type Answer<T> = T | void;

/**
 * The functions of service `S`. A streaming one sends until it returns; to stay open, it waits for the signal. One that
 * is streamed to gets its requests as they come.
 */
export type Functions<S> = {
  [K in keyof Methods<S>]: Methods<S>[K] extends { methodKind: "server_streaming" }
    ? (request: Request<Methods<S>[K]>, out: Sender<ResponseInit<Methods<S>[K]>>) => Promise<void>
    : Methods<S>[K] extends { methodKind: "bidi_streaming" }
      ? (requests: AsyncIterable<Request<Methods<S>[K]>>, out: Sender<ResponseInit<Methods<S>[K]>>) => Promise<void>
      : (
          request: Request<Methods<S>[K]>,
        ) => Answer<ResponseInit<Methods<S>[K]>> | Promise<Answer<ResponseInit<Methods<S>[K]>>>;
};

export const cancelled = (signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    if (signal.aborted) resolve();
    else signal.addEventListener("abort", () => resolve(), { once: true });
  });

const statusOf = (error: unknown): { code: status; details: string } => {
  if (error instanceof Failure || error instanceof OrderedRefusal) {
    return { code: error.code ?? status.UNKNOWN, details: error.message };
  }
  print("ERR", String(error instanceof Error ? error.stack : error));
  return { code: status.UNKNOWN, details: error instanceof Error ? error.message : String(error) };
};

type UnaryFunction = (request: object) => Answer<object> | Promise<Answer<object>>;
type StreamFunction = (request: object, out: Sender<object>) => Promise<void>;

const unary =
  ({ name, input }: DescMethod, work: UnaryFunction, player: Player) =>
  async (call: ServerUnaryCall<object, object>, done: sendUnaryData<object>): Promise<void> => {
    try {
      const ordered = await player.enter(name, () => toJson(input, call.request as Message));
      const answer = (await work(call.request)) ?? {};
      done(null, ordered ? { ...answer, ...ordered } : answer);
    } catch (error) {
      done(statusOf(error));
    }
  };

const streaming =
  ({ name, input, methodKind }: DescMethod, work: StreamFunction, player: Player) =>
  async (call: ServerWritableStream<object, object>): Promise<void> => {
    const isDuplex = methodKind === "bidi_streaming";
    const ending = new AbortController();
    const fail = (error: unknown): void => {
      if (ending.signal.aborted) return;
      call.emit("error", statusOf(error));
      ending.abort();
    };
    call.on("cancelled", () => ending.abort());
    const forget = player.running(name, fail);
    let drained: Promise<void> | undefined;
    /** One wait for all who send meanwhile. */
    const untilDrained = () =>
      new Promise<void>((resolve) => {
        const goOn = (): void => {
          call.off("drain", goOn);
          ending.signal.removeEventListener("abort", goOn);
          drained = undefined;
          resolve();
        };
        call.once("drain", goOn);
        ending.signal.addEventListener("abort", goOn);
      });
    const send = async (message: object): Promise<void> => {
      if (ending.signal.aborted || call.write(message)) return;
      drained ??= untilDrained();
      await drained;
    };
    try {
      await player.enter(name, () => (isDuplex ? undefined : toJson(input, call.request as Message)));
      await work(isDuplex ? call : call.request, { send, signal: ending.signal });
      if (!ending.signal.aborted) call.end();
    } catch (error) {
      fail(error);
    } finally {
      ending.abort();
      forget();
    }
  };

/** An answer that is written already goes out as it is. */
const passingBytes = (definition: ServiceDefinition): ServiceDefinition =>
  Object.fromEntries(
    Object.entries(definition).map(([name, method]) => [
      name,
      {
        ...method,
        responseSerialize: (value: unknown) => (Buffer.isBuffer(value) ? value : method.responseSerialize(value)),
      },
    ]),
  );

/** What `server.addService` takes. */
export const serve = <S extends DescService>(
  service: S,
  functions: Functions<S>,
  player: Player,
): [ServiceDefinition, UntypedServiceImplementation] => {
  const work = functions as unknown as Record<string, UnaryFunction & StreamFunction>;
  const handlers = service.methods.map((method) => {
    const { localName, methodKind } = method;
    return [localName, (methodKind === "unary" ? unary : streaming)(method, work[localName], player)];
  });
  return [passingBytes(serviceDefinition(service)), Object.fromEntries(handlers)];
};
