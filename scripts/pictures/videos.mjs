// The four looping videos beside the first texts for a new user. They rarely change and need ffmpeg, so they are
// committed. To create them: node scripts/pictures/videos.mjs
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdir } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import sharp from "sharp";
import { box, disc, element, lines, palette as p, path } from "./draw.mjs";
import { pebbit, stretched } from "./mascot.mjs";
import { at, card, line, night, on } from "./scenes.mjs";

const folder = fileURLToPath(new URL("../../app/style/videos", import.meta.url));
const width = 720;
const height = 1008;
const rate = 25;
const middle = { x: width / 2, y: height / 2 - 40 };

const wave = (/** @type {number} */ phase) => Math.sin(phase * 2 * Math.PI);
/**
 * Returns 1 within `flat` of `centre`, falling to 0 further away.
 * @param {number} value
 * @param {number} centre
 * @param {number} flat
 * @param {number} slope
 */
const near = (value, centre, flat, slope) => Math.min(1, Math.max(0, 1 - (Math.abs(value - centre) - flat) / slope));
const shown = (/** @type {number} */ opacity, /** @type {string} */ content) =>
  opacity <= 0 ? "" : element("g", { opacity }, content);

/** The block chain: each new block is checked and added. @param {number} phase */
const blocks = (phase) => {
  const step = 250;
  const drawn = [-3, -2, -1, 0, 1, 2, 3].map((index) => {
    const y = middle.y + (index - phase) * step + step / 2;
    const lit = near(y, middle.y, 30, 70);
    return (
      line(middle.x, y + 82, middle.x, y + step - 82) +
      at("cube:0", middle.x, y, 170, on.blue, 5) +
      shown(lit, at("cube:0", middle.x, y, 170, on.green, 5) + card("check", middle.x + 130, y + 50, 76, on.green))
    );
  });
  return drawn.join("");
};

/** The wallet and the seed words that restore it. @param {number} phase */
const seed = (phase) => {
  const words = Array.from({ length: 8 }, (_, index) => {
    const [x, y] = [middle.x - 150 + (index % 2) * 165, middle.y + 30 + Math.floor(index / 2) * 66];
    const visible = near(phase, 0.52 + index * 0.02, 0.4 - index * 0.035, 0.05);
    const long = [96, 70, 84, 104, 76, 98, 66, 88][index] ?? 80;
    return (
      box(x, y, 135, 46, 10, p.raised) +
      shown(visible, disc(x + 20, y + 23, 5, p.green) + box(x + 34, y + 18, long * 0.85, 10, 5, p.ice))
    );
  });
  return (
    disc(middle.x, middle.y - 150, 128, "#24396B") +
    at("wallet", middle.x, middle.y - 150 + 5 * wave(phase), 170, on.cyan, 6) +
    card("key", middle.x + 118, middle.y - 84 + 5 * wave(phase), 84, on.green) +
    words.join("")
  );
};

/** Five tickets vote on a block, one after the other. @param {number} phase */
const votes = (phase) => {
  const tickets = Array.from({ length: 5 }, (_, index) => {
    const angle = ((index * 72 - 90) * Math.PI) / 180;
    const [x, y] = [middle.x + Math.cos(angle) * 215, middle.y + Math.sin(angle) * 215];
    const voted = near(phase, 0.54 + index * 0.04, 0.36 - index * 0.04, 0.05);
    return (
      line(x, y, middle.x, middle.y) +
      shown(voted, lines(p.green, 4, path(`M${x} ${y}L${middle.x} ${middle.y}`))) +
      card("ticket:3", x, y, 112, on.faint) +
      shown(voted, card("ticket:3", x, y, 112, on.green))
    );
  });
  const accepted = near(phase, 0.74, 0.14, 0.06);
  return (
    tickets.join("") +
    card("cube:0", middle.x, middle.y, 170, on.blue) +
    shown(accepted, card("cube:0", middle.x, middle.y, 170, on.green))
  );
};

/** How to keep a wallet safe. @param {number} phase */
const safety = (phase) => {
  const hop = Math.max(0, wave(phase * 2));
  const things = [
    { spec: "lock:0", x: -190, y: -190, tone: on.cyan },
    { spec: "device-floppy:0", x: 190, y: -190, tone: on.green },
    { spec: "eye-off", x: -215, y: 60, tone: on.orange },
    { spec: "key", x: 215, y: 60, tone: on.snow },
  ].map(({ spec, x, y, tone }, index) =>
    card(spec, middle.x + x, middle.y + y + 9 * wave(phase + index / 4), 116, tone),
  );
  return (
    disc(middle.x, middle.y - 10, 165, "#24396B") +
    things.join("") +
    stretched(
      pebbit({ ears: 12 + 6 * hop, blink: near(phase, 0.8, 0.015, 0.01) > 0.5 }),
      middle.x,
      middle.y + 120 - 26 * hop,
      1.25,
      1.25 + 0.04 * hop,
    ) +
    at("shield-half:0", middle.x + 78, middle.y + 96 - 20 * hop, 118, { line: p.slate, fill: p.snow }, 7)
  );
};

/** @param {string} name @param {number} seconds @param {(phase: number) => string} draw */
const film = async (name, seconds, draw) => {
  const format = ["-f", "rawvideo", "-pix_fmt", "rgb24", "-s", `${width}x${height}`, "-r", String(rate), "-i", "-"];
  const coding = [
    "-c:v",
    "libx264",
    "-preset",
    "veryslow",
    "-crf",
    "24",
    "-pix_fmt",
    "yuv420p",
    "-movflags",
    "+faststart",
  ];
  const encoder = spawn("ffmpeg", ["-y", "-loglevel", "error", ...format, ...coding, join(folder, `${name}.mp4`)], {
    stdio: ["pipe", "inherit", "inherit"],
  });
  const done = once(encoder, "close");
  const frames = seconds * rate;
  for (let frame = 0; frame < frames; frame++) {
    const picture = Buffer.from(night(width, height, draw(frame / frames), 0));
    const pixels = await sharp(picture).flatten().removeAlpha().raw().toBuffer();
    if (!encoder.stdin.write(pixels)) await once(encoder.stdin, "drain");
  }
  encoder.stdin.end();
  const [code] = await done;
  if (code !== 0) throw new Error(`ffmpeg could not make ${name} (${code})`);
};

await mkdir(folder, { recursive: true });
await film("onboard01", 4, blocks);
await film("onboard02", 7, seed);
await film("onboard03", 7, votes);
await film("onboard04", 6, safety);
