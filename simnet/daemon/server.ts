/**
 * Wraps plain functions as handlers of a gRPC server: applies the orders of a test, records calls, and converts errors
 * to a status.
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
import type { Order } from "#simnet/chain/chain.ts";
import type { OrderHandler } from "#simnet/chain/orderHandler.ts";
import { connectionDropped, OrderedRefusal } from "#simnet/chain/orderHandler.ts";
import { printer } from "#simnet/program.ts";

const print = printer("GRPC");

/** An expected error: the caller receives its text and status code. */
export class Failure extends Error {
  readonly code: status;

  constructor(message: string, code: status = status.UNKNOWN) {
    super(message);
    this.code = code;
  }
}

export type Sender<T> = {
  /** Sends a message, or its encoded bytes. Resolves when the next one may be sent. */
  send(message: T | Buffer): Promise<void>;
  /** Aborted when the caller cancels or the connection closes. */
  signal: AbortSignal;
};

// biome-ignore lint/suspicious/noConfusingVoidType: a function whose answer has no fields returns nothing
type Answer<T> = T | void;

/**
 * The functions of service `S`. A streaming function sends until it returns; to keep the stream open, it waits for the
 * signal. A bidirectional one receives its requests as an iterable.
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
  ({ name, input }: DescMethod, work: UnaryFunction, orderHandler: OrderHandler) =>
  async (call: ServerUnaryCall<object, object>, done: sendUnaryData<object>): Promise<void> => {
    try {
      const order = await orderHandler.applyOrders(name, () => toJson(input, call.request as Message));
      const answer = (await work(call.request)) ?? {};
      if (order?.lostAnswer === "silent") return;
      if (order?.lostAnswer) throw connectionDropped();
      done(null, order?.answer ? { ...answer, ...order.answer } : answer);
    } catch (error) {
      done(statusOf(error));
    }
  };

const streaming =
  ({ name, input, methodKind }: DescMethod, work: StreamFunction, orderHandler: OrderHandler) =>
  async (call: ServerWritableStream<object, object>): Promise<void> => {
    const isDuplex = methodKind === "bidi_streaming";
    const ending = new AbortController();
    const fail = (error: unknown): void => {
      if (ending.signal.aborted) return;
      call.emit("error", statusOf(error));
      ending.abort();
    };
    call.on("cancelled", () => ending.abort());
    const forget = orderHandler.trackStream(name, fail);
    let drained: Promise<void> | undefined;
    /** All concurrent senders share one wait for the stream to drain. */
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
    let lostAnswer: Order["lostAnswer"];
    const send = async (message: object): Promise<void> => {
      if (lostAnswer === "dropped") fail(connectionDropped());
      if (ending.signal.aborted || lostAnswer || call.write(message)) return;
      drained ??= untilDrained();
      await drained;
    };
    try {
      const request = () => (isDuplex ? undefined : toJson(input, call.request as Message));
      lostAnswer = (await orderHandler.applyOrders(name, request))?.lostAnswer;
      await work(isDuplex ? call : call.request, { send, signal: ending.signal });
      if (!ending.signal.aborted) call.end();
    } catch (error) {
      fail(error);
    } finally {
      ending.abort();
      forget();
    }
  };

/** An answer that is already encoded is sent unchanged. */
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

/** The arguments of `server.addService`. */
export const serve = <S extends DescService>(
  service: S,
  functions: Functions<S>,
  orderHandler: OrderHandler,
): [ServiceDefinition, UntypedServiceImplementation] => {
  const work = functions as unknown as Record<string, UnaryFunction & StreamFunction>;
  const handlers = service.methods.map((method) => {
    const { localName, methodKind } = method;
    return [localName, (methodKind === "unary" ? unary : streaming)(method, work[localName], orderHandler)];
  });
  return [passingBytes(serviceDefinition(service)), Object.fromEntries(handlers)];
};
