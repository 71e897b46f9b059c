import { lstatSync } from "node:fs";
import { expect, it, vi } from "vitest";
import { openDisplay } from "./display.mjs";

vi.mock("node:fs", async (load) => {
  const fs = await load<typeof import("node:fs")>();
  return { ...fs, lstatSync: vi.fn(fs.lstatSync) };
});

it("uses no display whose socket another user could replace", async () => {
  vi.stubEnv("DISPLAY", undefined);
  vi.stubEnv("WAYLAND_DISPLAY", undefined);
  vi.mocked(lstatSync).mockReturnValue({ uid: 4711 } as never);
  await expect(openDisplay()).rejects.toThrow("/tmp/.X11-unix belongs to another user");
  vi.unstubAllEnvs();
});
