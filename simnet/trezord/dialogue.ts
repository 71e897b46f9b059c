/**
 * How an operation of the simulated device runs: it yields its questions to the application and returns its result.
 * Meanwhile it can show texts to its owner and wait for the buttons.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { ReplySchema, Request } from "#proto/gen/trezor_pb.ts";

export type Answer = NonNullable<MessageInitShape<typeof ReplySchema>["kind"]>;
export type Asked = Request["kind"];
export type Dialogue<Result = Answer> = AsyncGenerator<Answer, Result, Asked>;

/** The device's error when it refuses a request. */
export class Refusal extends Error {}

type Entries = { pinPlaces: string; passphrase: string; word: string; firmware: Uint8Array };

/** Sends a question to the application, and throws if the answer has another type. */
export async function* ask<Expected extends keyof Entries>(
  question: Answer,
  expected: Expected,
): Dialogue<Entries[Expected]> {
  const answer = yield question;
  if (answer.case !== expected) throw new Refusal("Unexpected message");
  return answer.value as Entries[Expected];
}
