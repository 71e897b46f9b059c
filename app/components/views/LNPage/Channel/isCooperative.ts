import type { LNAnyChannel } from "#app/constants/lightning.ts";

/** Whether the other side is there to close the channel together. Without it, the channel is closed by force. */
export const isCooperative = (channel: LNAnyChannel): boolean => channel.status === "active" && channel.active;
