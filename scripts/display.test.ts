import { lstatSync } from "node:fs";
import { expect, it, vi } from "vitest";
import { openDisplay } from "./display.mjs";

vi.mock("node:fs", async (load) => {
  const fs = await load<typeof import("node:fs")>();
  return { ...fs, lstatSync: vi.fn(fs.lstatSync) };
});

it.each([
  { place: /unix$/, error: "/tmp/.X11-unix belongs to another user" },
  { place: /X\d+$/, error: "Another user has taken the place of the display" },
])("uses no display that another user could see ($place)", async ({ place, error }) => {
  vi.stubEnv("DISPLAY", undefined);
  vi.stubEnv("WAYLAND_DISPLAY", undefined);
  // each process has a display of its own
  Object.defineProperty(process, "pid", { value: process.pid + 1 });
  const owner = { uid: process.getuid?.() };
  vi.mocked(lstatSync).mockImplementation((path) => (String(path).match(place) ? { uid: 4711 } : owner) as never);
  await expect(openDisplay()).rejects.toThrow(error);
  vi.unstubAllEnvs();
});
