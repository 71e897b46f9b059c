/** The HTTP interface of the vendor's bridge program, which passes one message at a time to a device. */
import type { MessageInitShape } from "@bufbuild/protobuf";
import * as v from "valibot";
import { checked, listOf } from "#app/helpers/schemas.ts";
import { shortRemark } from "#app/helpers/strings.ts";
import { ReplySchema, RequestSchema } from "#proto/gen/trezor_pb.ts";
import { readFrame, writeFrame } from "#proto/trezorFrames.ts";

/** Sends a request to the bridge program. Rejects only when there is no answer, whatever its status. */
export type AskBridgeProgram = (path: string, body?: string) => Promise<{ status: number; body: string }>;

/** The other fields are kept: the bridge program compares them when it receives the list again. */
const pluggedDevice = v.looseObject({ path: v.string(), session: v.nullable(v.string()) });
export type PluggedDevice = v.InferOutput<typeof pluggedDevice>;

const pluggedDevices = listOf(pluggedDevice);
const acquired = v.object({ session: v.string() });
const failure = v.object({ error: v.string() });

export type Message = Extract<MessageInitShape<typeof RequestSchema>["kind"], { case: string }>;

const parsed = <Schema extends v.GenericSchema>(schema: Schema, body: string): v.InferOutput<Schema> =>
  checked(schema, JSON.parse(body), "the Trezor bridge");

const reasonOf = (body: string): string => {
  try {
    return parsed(failure, body).error;
  } catch {
    return body;
  }
};

/** The other program's question may look like the expected one: the same payment, with the change going elsewhere. */
export const TAKEN = "Another program uses the Trezor. Refuse what the device asks now!";

export const bridgeProgram = (ask: AskBridgeProgram) => {
  const request = async (path: string, content?: string): Promise<string> => {
    const { status, body } = await ask(path, content);
    if (status === 200) return body;
    const reason = reasonOf(body);
    if (reason === "session not found") throw new Error(TAKEN);
    throw new Error(`The Trezor bridge says: ${shortRemark(reason) || `status ${status}`}`);
  };
  const frame = (kind: Message) => writeFrame(RequestSchema, { kind });
  return {
    enumerate: async (): Promise<PluggedDevice[]> => parsed(pluggedDevices, await request("enumerate")),
    /** Resolves when the connected devices differ from the given ones, or after a timeout. */
    listen: async (known: readonly PluggedDevice[]): Promise<PluggedDevice[]> =>
      parsed(pluggedDevices, await request("listen", JSON.stringify(known))),
    /** Acquires the device, also if another program has acquired it. */
    acquire: async ({ path, session }: PluggedDevice): Promise<string> =>
      parsed(acquired, await request(`acquire/${path}/${session}`)).session,
    release: (session: string) => request(`release/${session}`),
    /** Sends a message and returns the device's answer. */
    call: async (session: string, message: Message) =>
      readFrame(ReplySchema, await request(`call/${session}`, frame(message))).kind,
    /** Sends a message that has no answer of its own. */
    post: (session: string, message: Message) => request(`post/${session}`, frame(message)),
  };
};

export type BridgeProgram = ReturnType<typeof bridgeProgram>;
