/** Daemon streams: followed to their end by the bridge itself, or wrapped for the page. */
import type { DescMessage, MessageInitShape } from "@bufbuild/protobuf";
import type { ClientKey, StreamedResponse } from "#app/constants/records.ts";
import { type Method, shimError, startStream } from "./grpcClient.ts";
import { type PlainRecord, type RawRecord, readPlain, readRaw } from "./plainRecord.ts";

/** What is used of a call, which gives no message before somebody listens; duplex calls can be written to. */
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
 * The only form in which the page sees a stream. The daemon may speak, or refuse, while the stream is still on its way to
 * a busy page, which would then wait for ever: so the call is read only once the page listens for its data or its end,
 * and an ending waits for its handler. No message is kept here, and one that `convert` gives nothing for is passed over. An error reaches the page as a record with its status,
 * also the one that follows `cancel()`.
 */
export const shimStreamedResponse = <Message, Data = Message>(
  stream: CallStream<Message>,
  convert: (message: Message) => Data | undefined = asIs as (message: Message) => Data,
): StreamedResponse<Data> => {
  const handlers = new Map<string, Handler>();
  /** How the stream ended, for a handler that comes after that. */
  let ending: { event: string; args: unknown[] } | undefined;
  const emit = (event: string, ...args: unknown[]) => handlers.get(event)?.(...args) ?? null;

  // a handler that fails is the page's fault: neither the stream nor the bridge ends by it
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

  return {
    on: (event: string, handler: Handler) => {
      handlers.set(event, handler);
      if (!isRead && (event === "data" || event === "end")) read();
      if (ending?.event === event) {
        const { args } = ending;
        ending = undefined;
        // as any other event: after the code that waits for it
        setImmediate(() => guarded(() => emit(event, ...args)));
      }
      return handler;
    },
    emit,
    write: (...args: unknown[]) => stream.write?.(...args),
    cancel: () => stream.cancel(),
  } as StreamedResponse<Data>;
};

/** Starts a call and hands its stream out at once, messages as plain records. Raises what keeps it from starting. */
export const openStream = <Input extends DescMessage, Output extends DescMessage>(
  key: ClientKey,
  method: Method<Input, Output, "server_streaming">,
  request: MessageInitShape<Input>,
): StreamedResponse<PlainRecord<Output>> => shimStreamedResponse(startStream(key, method, request, readPlain));

/** Starts a call and resolves with its stream. `convert` gets messages whose bytes are not converted. */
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

/** Messages that the page may have before it has answered the first of them. */
const MOST_UNANSWERED = 64;

/**
 * Follows a stream to its end. Nothing is kept of the messages that `take` has seen; while it answers with promises and
 * falls behind, the daemon waits.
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
