/*
 * Answers each text posted to this worker with parseProposal's result.
 */
import { parseProposal } from "./parseProposal.ts";

addEventListener("message", ({ data }: MessageEvent<string>) => postMessage(parseProposal(data)));
