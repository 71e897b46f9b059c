/**
 * How an operation of the simulated device runs: it yields its questions to the application and returns its result, and
 * meanwhile shows things to its owner and waits for the buttons.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { ReplySchema, Request } from "#proto/gen/trezor_pb.ts";

export type Answer = NonNullable<MessageInitShape<typeof ReplySchema>["kind"]>;
export type Asked = Request["kind"];
export type Dialogue<Result = Answer> = AsyncGenerator<Answer, Result, Asked>;

/** What the device tells the application when it won't do something. */
export class Refusal extends Error {}

type Entries = { pinPlaces: string; passphrase: string; word: string; firmware: Uint8Array };

/** Asks the application, and fails when it says something else. */
export async function* ask<Expected extends keyof Entries>(
  question: Answer,
  expected: Expected,
): Dialogue<Entries[Expected]> {
  const answer = yield question;
  if (answer.case !== expected) throw new Refusal("Unexpected message");
  return answer.value as Entries[Expected];
}
