/*
 * Runs the drawing script in a child process, then loads the theme maps and checks the images
 * their values point to. The setup fills `themes` once, and each test turns the values back into
 * bytes, so that the checks concern the files and inlined data themselves rather than the names.
 * The tests cover whether the images can be read, which keys have identical ones, the size and
 * animation of some, and whether chart legends match their bars.
 */
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import sharp from "sharp";
import { beforeAll, expect, it } from "vitest";
import { summedFills } from "#app/components/charts/Styles.ts";
import type { Theme } from "#app/du-do/defaultThemes.ts";

let themes: { light: Theme; dark: Theme; icons: Theme };

beforeAll(async () => {
  // Started as the main script, it draws on its own; a failure there exits with an error code,
  // which makes this call throw and stops the tests.
  execFileSync(process.execPath, [fileURLToPath(new URL("pictures.mjs", import.meta.url))]);
  // A static import would be evaluated before this hook, and so before the drawing.
  const { lightTheme, darkTheme, icons } = await import("#app/style/themes/index.ts");
  themes = { light: lightTheme, dark: darkTheme, icons };
});

const bytesOf = (value: string): Buffer => {
  // Takes the address out of `url('…')`: inlined images are decoded from the base64 after the
  // first comma, others are read from disk.
  const address = /^url\('([^']+)'\)$/.exec(value)?.[1] ?? "";
  if (address.startsWith("data:")) return Buffer.from(address.slice(address.indexOf(",") + 1), "base64");
  return readFileSync(fileURLToPath(address.replace("?no-inline", "")));
};

const pictures = () =>
  Object.entries(themes).flatMap(([theme, map]) =>
    Object.entries(map)
      .filter(([, value]) => value.startsWith("url("))
      .map(([key, value]) => ({ name: `${theme} ${key}`, bytes: bytesOf(value) })),
  );

it("each key has a valid image", async () => {
  // Each failure becomes a message instead of a rejection, so one run names all broken images.
  const broken = await Promise.all(
    pictures().map(({ name, bytes }) =>
      sharp(bytes)
        .metadata()
        .then(
          () => [],
          (error: Error) => [`${name}: ${error.message}`],
        ),
    ),
  );
  expect(broken.flat()).toEqual([]);
  // `broken` has an entry for each picture, good or bad, so this catches pictures that go missing
  // from the maps.
  expect(broken).toHaveLength(424);
});

it("keys share an image where they should, and nowhere else", () => {
  const sharing = new Map<string, string[]>();
  for (const { name, bytes } of pictures()) {
    // Latin-1 maps each byte to one character, so equal strings mean equal bytes; buffers as keys
    // would be compared by identity.
    const content = bytes.toString("latin1");
    sharing.set(content, [...(sharing.get(content) ?? []), name]);
  }
  const inBothThemes = [
    "blue-checkmark",
    "lightning-icon",
    "ln-invoice-icon",
    "ln-nodes-eye-icon",
    "lock-checkmark",
    "lookup-icon",
    "plus-icon",
    "qrcode",
    "tz-backup-device",
    "tz-create-bt",
    "tz-init-device",
    "tz-recover-device",
    "tz-wipe-device",
  ];
  const expected = [
    ...inBothThemes.map((key) => [`light ${key}`, `dark ${key}`]),
    ...["light", "dark"].flatMap((theme) => [
      [`${theme} menu-dex`, `${theme} header-dex`],
      [`${theme} menu-mixer-icon`, `${theme} proposals-refresh-icon`],
    ]),
    ["dark tab-icon-balance", "dark sidebar-balance-icon"],
    ["icons arrow-right-blue-icon", "icons arrow-right-key-blue-icon"],
    ["icons indicator-pending-icon", "icons agenda-indicator-pending"],
    ["icons legend-active", "icons legend-available"],
    ["light loader-animation-daemon-waiting-initial", "icons loader-animation-daemon-waiting"],
  ];
  const found = Array.from(sharing.values()).filter((names) => names.length > 1);
  // Makes the order of names and groups irrelevant: `light qrcode` and `dark qrcode` become "dark
  // qrcode = light qrcode".
  const sorted = (groups: string[][]) => groups.map((names) => names.toSorted().join(" = ")).toSorted();
  expect(sorted(found)).toEqual(sorted(expected));
});

// `colours` counts the palette with its transparent entry: three drawn colours make 4, stored as
// 1, since 2 ** (1 + 1) is 4.
it.each([
  { key: "loader-animation-blockchain-syncing", width: 60, height: 60, format: "gif", colours: 4 },
  { key: "loader-animation-daemon-waiting", width: 60, height: 60, format: "gif", colours: 4 },
  { key: "loader-animation-discovering-addresses", width: 60, height: 60, format: "gif", colours: 4 },
  { key: "loader-animation-establishing-rpc", width: 60, height: 60, format: "gif", colours: 4 },
  { key: "loader-animation-fetching-headers", width: 60, height: 60, format: "gif", colours: 4 },
  { key: "menu-animation-syncing", width: 22, height: 22, format: "gif" },
  { key: "pending-animation", width: 72, height: 18, format: "webp" },
  { key: "civara-loading-animation", width: 256, height: 256, format: "gif" },
  { key: "pebbit-sprites-icon", width: 6144, height: 256, format: "svg" },
  { key: "tavrel-macos-1024-logo", width: 1024, height: 1024, format: "png" },
  { key: "qrcode", width: 108, height: 108, format: "png" },
])("$key is a $format of $width by $height", async ({ key, width, height, format, colours }) => {
  const bytes = bytesOf(themes.icons[key] ?? themes.dark[key] ?? "");
  const { pages = 1, loop, ...picture } = await sharp(bytes).metadata();
  expect(picture).toMatchObject({ width, height, format, hasAlpha: true });
  // A `loop` of 0 repeats forever, while the WebP files rest after 20 runs.
  if (format === "gif") expect({ moves: pages > 1, loop }).toEqual({ moves: true, loop: 0 });
  if (format === "webp") expect({ moves: pages > 1, loop }).toEqual({ moves: true, loop: 20 });
  // the low three bits of a GIF's eleventh byte contain the size of its palette
  if (colours) expect(2 ** (((bytes[10] ?? 0) & 7) + 1)).toBe(colours);
});

it("the legend of a chart has the colours of its bars", () => {
  for (const [name, fill] of Object.entries(summedFills)) {
    // The SVG is searched as text, so both colours must be spelled alike, including upper and
    // lower case.
    expect(bytesOf(themes.icons[`legend-${name}`]!).toString(), name).toContain(`fill="${fill}"`);
  }
});
