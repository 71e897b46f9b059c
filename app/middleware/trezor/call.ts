/** One call at one device: messages go out until there is a result, and the device's questions go to the user. */
import type { Features, Reply } from "#proto/gen/trezor_pb.ts";
import type { BridgeProgram, Message, PluggedDevice } from "./bridgeProgram.ts";
import type { Answers, InterfaceAnswer, InterfaceEvent } from "./interface.ts";

export type Result = Extract<Reply["kind"], { case: string }>;

export type Call = {
  readonly path: string;
  /** Fails the call from outside. Whatever the device or the user says after that changes nothing. */
  end: (reason: string) => void;
  /** Has the device stop too; for one that waits for a button. */
  cancel: (reason: string) => void;
  answer: (given: InterfaceAnswer) => void;
  readFeatures: () => Promise<Features>;
  /** Asks the user. An answer of another kind is none. */
  ask: <Kind extends keyof Answers>(event: InterfaceEvent, expected: Kind) => Promise<Answers[Kind]>;
  /** Sends a message, and answers what the device asks before it has the result. */
  send: (message: Message, firmware?: Uint8Array) => Promise<Result>;
};

/** Acquires the device for the time that `work` takes, or until the call is ended. */
export const callDevice = async <T>(
  program: BridgeProgram,
  plugged: PluggedDevice,
  tell: (event: InterfaceEvent) => void,
  work: (call: Call) => Promise<T>,
): Promise<T> => {
  const session = await program.acquire(plugged);
  let end: Call["end"] = () => {};
  const ended = new Promise<never>((_resolve, reject) => {
    end = (reason) => reject(new Error(reason));
  });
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
    for (;;) {
      const reply = await program.call(session, next);
      if (reply.case === "failure") throw new Error(reply.value);
      if (reply.case === "pinRequest") {
        next = { case: "pinPlaces", value: await ask({ type: "REQUEST_PIN" }, "RECEIVE_PIN") };
      } else if (reply.case === "passphraseRequest") {
        const { value } = await ask({ type: "REQUEST_PASSPHRASE" }, "RECEIVE_PASSPHRASE");
        next = { case: "passphrase", value };
      } else if (reply.case === "wordRequest") {
        next = { case: "word", value: await ask({ type: "REQUEST_WORD" }, "RECEIVE_WORD") };
      } else if (reply.case === "firmwareRequest") {
        const { offset, length } = reply.value;
        next = { case: "firmware", value: firmware.subarray(offset, offset + length) };
        const progress = Math.round((100 * (offset + length)) / firmware.length);
        tell({ type: "FIRMWARE_PROGRESS", payload: { progress } });
      } else if (reply.case) return reply;
      else throw new Error("The device gave no answer");
    }
  };

  const call: Call = {
    path: plugged.path,
    end,
    cancel: (reason) => {
      // first the device: without its session it could no longer be told
      const told = program.post(session, { case: "cancel", value: {} });
      void told.catch(() => {}).then(() => end(reason));
    },
    answer: (given) => answerQuestion(given),
    readFeatures: async () => {
      const reply = await program.call(session, { case: "getFeatures", value: {} });
      if (reply.case !== "features") throw new Error("The device doesn't describe itself");
      return reply.value;
    },
    ask,
    send,
  };
  try {
    return await Promise.race([work(call), ended]);
  } finally {
    // a device that is gone has no session to give back
    await program.release(session).catch(() => {});
  }
};
