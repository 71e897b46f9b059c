/** Opens a link with the desktop's default program. */
import { spawn } from "node:child_process";
import { once } from "node:events";

export const openExternal = async (url: string): Promise<void> => {
  const { href } = new URL(url);
  const program = process.platform === "darwin" ? "open" : "xdg-open";
  const child = spawn(program, [href], { detached: true, stdio: "ignore" });
  await once(child, "spawn");
  child.unref();
};
