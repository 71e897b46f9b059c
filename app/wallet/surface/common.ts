import type { Invocations } from "#app/constants/channels.ts";

/** A daemon's answer that says nothing. */
export type EmptyRecord = Record<string, never>;

/** Text goes out as its UTF-8 bytes, bytes as they are. */
export type Passphrase = string | Uint8Array;

/** The main process's answer to an invocation, under the same arguments. */
export type Invoked<Channel extends keyof Invocations> = (
  ...args: Parameters<Invocations[Channel]>
) => Promise<ReturnType<Invocations[Channel]>>;
