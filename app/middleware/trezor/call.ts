/** One call to one device: sends messages until there is a result, and passes the device's questions to the user. */
import { oneLine, shortRemark } from "#app/helpers/strings.ts";
import type { Features, Reply } from "#proto/gen/trezor_pb.ts";
import { type BridgeProgram, type Message, type PluggedDevice, TAKEN } from "./bridgeProgram.ts";
import type { Answers, InterfaceAnswer, InterfaceEvent } from "./interface.ts";

export type Result = Extract<Reply["kind"], { case: string }>;

export type Call = {
  readonly path: string;
  /** Rejects the call from outside. Later answers from the device or the user are ignored. */
  end: (reason: string) => void;
  /** Rejects the call and cancels it on the device, for one that waits for a button. */
  cancel: (reason: string) => void;
  answer: (given: InterfaceAnswer) => void;
  readFeatures: () => Promise<Features>;
  /** Asks the user. An answer of another kind is ignored. */
  ask: <Kind extends keyof Answers>(event: InterfaceEvent, expected: Kind) => Promise<Answers[Kind]>;
  /** Sends a message, and answers the device's questions until it returns the result. */
  send: (message: Message, firmware?: Uint8Array) => Promise<Result>;
  /** Sends a message, and returns the device's next one, even if it is a question. */
  sendOnce: (message: Message) => Promise<Reply["kind"]>;
};

const ACQUIRE_TRIES = 5;

/** The maximum length that devices accept. */
const LABEL_LENGTH = 32;

/** Another program, which sees the same device, may acquire or release it in the moment after it was found. */
const acquire = async (program: BridgeProgram, find: () => Promise<PluggedDevice>) => {
  for (let tries = 1; ; tries++) {
    const plugged = await find();
    try {
      return { path: plugged.path, session: await program.acquire(plugged) };
    } catch (error) {
      if (tries === ACQUIRE_TRIES) throw error;
    }
  }
};

/** Acquires the device while `work` runs, or until the call is rejected. */
export const callDevice = async <T>(
  program: BridgeProgram,
  find: () => Promise<PluggedDevice>,
  tell: (event: InterfaceEvent) => void,
  work: (call: Call) => Promise<T>,
): Promise<T> => {
  const { path, session } = await acquire(program, find);
  let end: Call["end"] = () => {};
  const ended = new Promise<never>((_resolve, reject) => {
    end = (reason) => reject(new Error(reason));
  });
  let isCancelled = false;
  let answerQuestion: (given: InterfaceAnswer) => void = () => {};

  const ask = <Kind extends keyof Answers>(event: InterfaceEvent, expected: Kind): Promise<Answers[Kind]> =>
    new Promise((resolve, reject) => {
      answerQuestion = ({ type, payload }) => {
        if (type === expected) resolve(payload as Answers[Kind]);
      };
      ended.catch(reject);
      tell(event);
    });

  const send: Call["send"] = async (message, firmware = new Uint8Array()) => {
    let next = message;
    let words = 0;
    for (;;) {
      const reply = await program.call(session, next);
      // the owner's refusal has another text
      if (reply.case === "failure" && reply.value === "Cancelled" && !isCancelled) throw new Error(TAKEN);
      if (reply.case === "failure") throw new Error(`The Trezor says: ${shortRemark(reply.value)}`);
      if (reply.case === "pinRequest") {
        next = { case: "pinPlaces", value: await ask({ type: "REQUEST_PIN" }, "RECEIVE_PIN") };
      } else if (reply.case === "passphraseRequest") {
        const { value } = await ask({ type: "REQUEST_PASSPHRASE" }, "RECEIVE_PASSPHRASE");
        next = { case: "passphrase", value };
      } else if (reply.case === "wordRequest") {
        next = { case: "word", value: await ask({ type: "REQUEST_WORD" }, "RECEIVE_WORD") };
        words += 1;
      } else if (reply.case === "firmwareRequest") {
        const { offset, length } = reply.value;
        next = { case: "firmware", value: firmware.subarray(offset, offset + length) };
        const progress = Math.round((100 * (offset + length)) / firmware.length);
        tell({ type: "FIRMWARE_PROGRESS", payload: { progress } });
      } else if (!reply.case) throw new Error("The device gave no answer");
      else if (message.case === "recoverDevice" && message.value.wordCount !== words)
        throw new Error("Another program has entered some of the recovery words");
      else return reply;
    }
  };

  const call: Call = {
    path,
    end,
    cancel: (reason) => {
      isCancelled = true;
      // cancels on the device first: after the session is released, no message could reach it
      const told = program.post(session, { case: "cancel", value: {} });
      void told.catch(() => {}).then(() => end(reason));
    },
    answer: (given) => answerQuestion(given),
    readFeatures: async () => {
      const reply = await program.call(session, { case: "getFeatures", value: {} });
      if (reply.case !== "features") throw new Error("The device doesn't describe itself");
      return { ...reply.value, label: oneLine(reply.value.label).slice(0, LABEL_LENGTH) };
    },
    ask,
    send,
    sendOnce: (message) => program.call(session, message),
  };
  try {
    return await Promise.race([work(call), ended]);
  } finally {
    // an unplugged device has no session to release
    await program.release(session).catch(() => {});
  }
};
