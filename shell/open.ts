/** Opens a link with the desktop's default program. */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { shellState } from "./state.ts";

export const openExternal = async (url: string): Promise<void> => {
  const { href, hostname, port } = new URL(url);
  // the documents of this application, whose secret URLs are also in Chromium's files, belong into its own windows
  if (hostname.endsWith(".localhost") && Number(port) === shellState().server.port) {
    throw new Error("The application's own pages open in its windows only");
  }
  const program = process.platform === "darwin" ? "open" : "xdg-open";
  const child = spawn(program, [href], { detached: true, stdio: "ignore" });
  await once(child, "spawn");
  child.unref();
};
