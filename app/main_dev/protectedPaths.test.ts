/*
 * Checks `isProtectedPath` with paths in a temporary home folder, most of which don't exist, so
 * that the answer rests on their existing parents and their names.
 */
import { mkdirSync, symlinkSync } from "node:fs";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { isProtectedPath } from "./protectedPaths.ts";

const { home, bin, remove } = createTestHome();
afterAll(remove);
// The folder must exist before the link is used: `realPath` can't follow a link that leads
// nowhere. For `shortcut/wallets/new` it climbs to `shortcut/wallets`, resolves that to
// `.config/quelmont/wallets` and appends `new`.
mkdirSync(join(home, ".config/quelmont/wallets"), { recursive: true });
symlinkSync(join(home, ".config/quelmont"), join(home, "shortcut"));

// Some cases are near misses: `-notes.txt` extends the name of the program folder but lies beside
// it, while `..new` is a name inside it and not a step upwards.
it.each([
  { path: join(home, "export.csv"), isProtected: false },
  { path: join(home, "new/folder/export.csv"), isProtected: false },
  { path: `${bin}-notes.txt`, isProtected: false },
  { path: join(home, ".config/autostart/new.desktop"), isProtected: true },
  { path: join(home, ".profile"), isProtected: true },
  { path: join(home, "project/node_modules/missing.js"), isProtected: true },
  { path: join(bin, "..new"), isProtected: true },
  { path: join(home, ".config/quelmont/wallets/mainnet/mine/config.json"), isProtected: true },
  { path: join(home, "shortcut/wallets/new"), isProtected: true },
  { path: join(home, "x/../.vava/vava.conf"), isProtected: true },
  { path: join(bin, "vavidurid"), isProtected: true },
  { path: join(import.meta.dirname, "main.js"), isProtected: true },
  // would be used by the next build
  { path: join(import.meta.dirname, "../../vite.config.js"), isProtected: true },
  { path: join(home, "node/vava.conf"), isProtected: true },
  { path: "/proc/self/environ", isProtected: true },
  { path: "modules/dex/libtradec/libtradec.so", isProtected: true },
])("the page may not use $path: $isProtected", ({ path, isProtected }) => {
  expect(isProtectedPath(path)).toBe(isProtected);
});
