/** A program of its own, which parses one proposal. */
import { parseProposal } from "#app/helpers/parseProposal.ts";

process.parentPort.once("message", ({ data }) => process.parentPort.postMessage(JSON.stringify(parseProposal(data))));
