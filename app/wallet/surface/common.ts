import type { Invocations } from "#app/constants/channels.ts";

/** An empty answer of a daemon. */
export type EmptyRecord = Record<string, never>;

/** Text is encoded as UTF-8, bytes are sent unchanged. */
export type Passphrase = string | Uint8Array;

/** A function that invokes a channel of the main process with the same arguments and result. */
export type Invoked<Channel extends keyof Invocations> = (
  ...args: Parameters<Invocations[Channel]>
) => Promise<ReturnType<Invocations[Channel]>>;
