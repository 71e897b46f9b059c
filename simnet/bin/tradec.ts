/** The exchange client, as started by the exchange library (`libtradec.c`): calls and answers use descriptor 3. */
import { Socket } from "node:net";
import { exitWithParent } from "../program.ts";
import { answerCalls } from "../tradec/calls.ts";
import { createClient } from "../tradec/client.ts";

// Ctrl+C reaches every program in the terminal, but the application still has calls to make
process.on("SIGINT", () => {});

// the connection's end is noticed only after the running call
exitWithParent();
await answerCalls(new Socket({ fd: 3 }), createClient());
process.exit();
