import type { LNAnyChannel } from "#app/constants/lightning.ts";

/** Whether the other node is online, so that the channel can be closed cooperatively. Otherwise it is force-closed. */
export const isCooperative = (channel: LNAnyChannel): boolean => channel.status === "active" && channel.active;
