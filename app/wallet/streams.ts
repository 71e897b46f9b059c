/** Daemon streams: read to their end by the bridge itself, or wrapped for the page. */
import type { DescMessage, MessageInitShape } from "@bufbuild/protobuf";
import type { ClientKey, StreamedResponse } from "#app/constants/records.ts";
import { type Method, shimError, startStream } from "#app/middleware/grpcClient.ts";
import { type PlainRecord, type RawRecord, readPlain, readRaw } from "#app/middleware/plainRecord.ts";
import { streamArguments } from "./argumentTable.ts";
import { checkCalls } from "./pageArguments.ts";

/**
 * The members of a call that are used here. A call sends no message before there is a listener; duplex calls can be
 * written to.
 */
type CallStream<Message> = {
  on(event: "data", listener: (message: Message) => void): unknown;
  on(event: "end", listener: () => void): unknown;
  on(event: "error", listener: (error: Error) => void): unknown;
  cancel(): void;
  write?(...args: unknown[]): unknown;
};

type Handler = (...args: unknown[]) => unknown;

const asIs = (message: unknown) => message;

/**
 * Wraps a stream for the page. The daemon may send messages or an error before a busy page has added its handlers, and
 * the page would then wait for ever. So messages are read only after the page has subscribed to "data" or "end", and
 * the stream's end or error is kept for a later handler. Messages for which `convert` returns undefined are skipped.
 * Errors, including the one after `cancel()`, reach the page as a record with their status.
 */
export const shimStreamedResponse = <Message, Data = Message>(
  stream: CallStream<Message>,
  convert: (message: Message) => Data | undefined = asIs as (message: Message) => Data,
): StreamedResponse<Data> => {
  const handlers = new Map<string, Handler>();
  /** How the stream ended, for handlers that are added later. */
  let ending: { event: string; args: unknown[] } | undefined;
  const emit = (event: string, ...args: unknown[]) => handlers.get(event)?.(...args) ?? null;

  // an error in a handler is a bug of the page: it must stop neither the stream nor the bridge
  const guarded = (deliver: () => unknown) => {
    try {
      deliver();
    } catch (error) {
      console.error("A daemon stream's message was not handled:", error);
    }
  };

  let isRead = false;
  const read = () => {
    isRead = true;
    stream.on("data", (message) =>
      guarded(() => {
        const data = convert(message);
        if (data !== undefined) emit("data", data);
      }),
    );
  };
  const end = (event: string, ...args: unknown[]) => {
    if (handlers.has(event)) guarded(() => emit(event, ...args));
    else ending ??= { event, args };
  };
  stream.on("end", () => end("end"));
  stream.on("error", (error) => end("error", shimError(error)));

  const members = {
    on: (event: string, handler: Handler) => {
      handlers.set(event, handler);
      if (!isRead && (event === "data" || event === "end")) read();
      if (ending?.event === event) {
        const { args } = ending;
        ending = undefined;
        // asynchronous like any other event, so that the caller's current code finishes first
        setImmediate(() => guarded(() => emit(event, ...args)));
      }
      return handler;
    },
    emit,
    write: (...args: unknown[]) => stream.write?.(...args),
    cancel: () => stream.cancel(),
  };
  return checkCalls("stream", members, streamArguments) as StreamedResponse<Data>;
};

/**
 * Starts a call and returns its stream immediately, with messages as plain records. Throws if the call can't be
 * started.
 */
export const openStream = <Input extends DescMessage, Output extends DescMessage>(
  key: ClientKey,
  method: Method<Input, Output, "server_streaming">,
  request: MessageInitShape<Input>,
): StreamedResponse<PlainRecord<Output>> => shimStreamedResponse(startStream(key, method, request, readPlain));

/** Starts a call and resolves with its stream. `convert` receives messages with unconverted bytes. */
export const streamedRequest = async <
  Input extends DescMessage,
  Output extends DescMessage,
  Data = PlainRecord<Output>,
>(
  key: ClientKey,
  method: Method<Input, Output, "server_streaming">,
  request: MessageInitShape<Input>,
  convert?: (message: RawRecord<Output>) => Data,
): Promise<StreamedResponse<Data>> => {
  try {
    if (!convert) return openStream(key, method, request) as StreamedResponse<Data>;
    return shimStreamedResponse(startStream(key, method, request, readRaw), convert);
  } catch (error) {
    throw shimError(error);
  }
};

/** The number of messages that may be sent to the page before it has handled the first of them. */
const MOST_UNANSWERED = 64;

/**
 * Reads a stream to its end. Messages are not kept after `take` has returned. If it returns promises, the stream is
 * paused while too many of them are pending.
 */
export const eachMessage = <Input extends DescMessage, Output extends DescMessage, Data = RawRecord<Output>>(
  key: ClientKey,
  method: Method<Input, Output, "server_streaming">,
  request: MessageInitShape<Input>,
  take: (message: Data) => unknown,
  read: (schema: Output, bytes: Buffer) => Data = readRaw as never,
) =>
  new Promise<void>((resolve, reject) => {
    const stream = startStream(key, method, request, read);
    const unanswered = new Set<unknown>();
    const fail = (error: unknown) => {
      reject(error);
      stream.cancel();
    };
    const hold = (answer: Promise<unknown>) => {
      unanswered.add(answer);
      if (unanswered.size === MOST_UNANSWERED) stream.pause();
      answer.then(() => {
        unanswered.delete(answer);
        stream.resume();
      }, fail);
    };
    stream.on("error", (error) => reject(shimError(error)));
    stream.on("end", () => Promise.all(unanswered).then(() => resolve(), reject));
    stream.on("data", (message) => {
      try {
        const answer = take(message);
        if (answer instanceof Promise) hold(answer);
      } catch (error) {
        fail(error);
      }
    });
  });
