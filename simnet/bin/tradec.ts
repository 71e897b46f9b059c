/** The exchange client as the library beside it (`libtradec.c`) starts it: calls come and go on descriptor 3. */
import { Socket } from "node:net";
import { answerCalls } from "../tradec/calls.ts";
import { createClient } from "../tradec/client.ts";

// Ctrl+C reaches every program of a terminal, but the application still has calls to make
process.on("SIGINT", () => {});

await answerCalls(new Socket({ fd: 3 }), createClient());
process.exit();
