// Animated images. Those that must be GIF files are drawn frame by frame. So are those that a screen may show for hours,
// with few frames, because each costs a repaint; the others are animated SVG, which repaint sixty times a second.
import gifenc from "gifenc";
import sharp from "sharp";
import { box, disc, element, icon, lines, palette as p, path, placed, svg } from "./draw.mjs";
import { mark } from "./logos.mjs";

const { GIFEncoder, quantize, applyPalette } = gifenc;

/** @param {string} picture @param {string} [ground] */
const pixels = async (picture, ground) => {
  const image = sharp(Buffer.from(picture));
  return new Uint8ClampedArray(
    await (ground ? image.flatten({ background: ground }) : image).ensureAlpha().raw().toBuffer(),
  );
};

/** @param {string} colour @returns {number[]} */
const rgb = (colour) => [1, 3, 5].map((from) => Number.parseInt(colour.slice(from, from + 2), 16));

/**
 * A looping GIF with a transparent background. Each pixel gets the nearest colour of the palette: the given one, or the
 * 31 best colours.
 * @param {{ size: number, frames: number, delay: number, colours?: string[], ground?: string, draw: (phase: number) =>
 * string }} form
 *   `ground`: the colour behind the image, with which its soft edges are blended
 */
const gif = async ({ size, frames, delay, colours, ground, draw }) => {
  const pictures = Array.from({ length: frames }, (_, index) => svg(size, size, draw(index / frames)));
  const opaque = await Promise.all(pictures.map((picture) => pixels(picture, ground)));
  const covering = await Promise.all(pictures.map((picture) => pixels(picture)));
  const all = new Uint8ClampedArray(opaque.length * size * size * 4);
  for (const [index, frame] of opaque.entries()) all.set(frame, index * frame.length);
  const table = colours ? colours.map(rgb) : quantize(all, 31);
  const palette = [[0, 0, 0], ...table];
  const encoder = GIFEncoder();
  opaque.forEach((frame, index) => {
    const indexed = applyPalette(frame, table).map((colour, at) =>
      (covering[index]?.[at * 4 + 3] ?? 0) < (ground ? 24 : 128) ? 0 : colour + 1,
    );
    encoder.writeFrame(indexed, size, size, {
      palette: index === 0 ? palette : undefined,
      transparent: true,
      transparentIndex: 0,
      delay,
      repeat: 0,
      dispose: 2,
    });
  });
  encoder.finish();
  return Buffer.from(encoder.bytes());
};

/** How often a drawn animation runs before it rests: an open wallet that is left alone should need no CPU. */
const LOOPS = 20;

/**
 * A WebP file with four frames a second, in three times its size on the screen.
 * @param {{ width: number, height: number, frames: number, draw: (phase: number) => string }} form
 */
const webp = async ({ width, height, frames, draw }) => {
  const pictures = Array.from({ length: frames }, (_, index) =>
    sharp(Buffer.from(svg(width * 3, height * 3, draw(index / frames), `0 0 ${width} ${height}`)))
      .png()
      .toBuffer(),
  );
  return sharp(await Promise.all(pictures), { join: { animated: true } })
    .webp({ lossless: true, loop: LOOPS, delay: Array(frames).fill(250) })
    .toBuffer();
};

/** Rises from 0 to 1 until `peak`, and falls to 0 until `end`. @param {number} phase @param {number} peak @param {number} end */
const pulse = (phase, peak, end) => {
  const at = phase - Math.floor(phase);
  return eased(at < peak ? at / peak : (end - at) / (end - peak));
};

/** @typedef {{ tile: string, soft: string, glyph: string }} TileTone */
/** @type {TileTone} */
const bright = { tile: p.blue, soft: "#94B8FF", glyph: p.white };
/** @type {TileTone} */
const dim = { tile: p.edge, soft: "#7FA6D6", glyph: p.ice };

/** Easing function from 0 to 1. @param {number} t */
const eased = (t) => (1 - Math.cos(Math.PI * Math.min(1, Math.max(0, t)))) / 2;

/**
 * The animations of the start screens, on a grid of 24 units; lines use `currentColor`.
 * @type {Record<string, (phase: number) => string>}
 */
const steps = {
  "daemon-waiting": (phase) =>
    disc(12, 12, 9) +
    element("path", { d: "M12 12V6.5", transform: `rotate(${phase * 360} 12 12)` }) +
    path("M12 12h3.5"),
  "blockchain-syncing": (phase) => {
    const moved = eased((phase - 0.3) / 0.5) * 8.5;
    const block = (/** @type {number} */ x) =>
      x > -4 && x < 25 ? box(x, 9, 5.5, 6, 0.8) + path(`M${x + 5.5} 12h3`) : "";
    return [-8.5, 0, 8.5, 17, 25.5].map((x) => block(x + 0.75 - moved)).join("");
  },
  "discovering-addresses": (phase) => {
    const y = 4 + 8 * eased(phase < 0.5 ? phase * 2 : 2 - phase * 2);
    return (
      path("M3 5h10M3 10h7M3 15h8M3 20h11") +
      element("g", { transform: `translate(10 ${y})` }, `${disc(5, 5, 4)}${path("M8 8l3.5 3.5")}`)
    );
  },
  "establishing-rpc": (phase) => {
    const apart = 3.5 * eased(phase < 0.5 ? 1 - phase * 2.6 : phase * 2.6 - 1.6);
    const left = path("M1 12h3M4 7.5h3a4.5 4.5 0 0 1 0 9h-3z");
    const right = path("M23 12h-3M20 7.5h-3v9h3zM17 10h-3M17 14h-3");
    return (
      element("g", { transform: `translate(${-apart} 0)` }, left) +
      element("g", { transform: `translate(${apart} 0)` }, right)
    );
  },
  "fetching-headers": (phase) => {
    const page = (/** @type {number} */ y) => path(`M5 ${y}h14v5h-14zM8 ${y + 2.5}h5`);
    const fall = -7 + 9.5 * eased(phase / 0.6);
    return path("M5 16.5h14v5h-14zM8 19h5M5 9.5h14v5h-14zM8 12h5") + page(fall);
  },
};

/** @param {string} name @param {TileTone} tone */
const startGif = (name, { tile, soft, glyph }) =>
  gif({
    size: 60,
    frames: 20,
    delay: 70,
    colours: [tile, soft, glyph],
    draw: (phase) => {
      const scene = lines(glyph, 1.6, steps[name]?.(phase) ?? "");
      return (
        box(0, 0, 60, 60, 13, tile) +
        element("svg", { x: 10, y: 10, width: 40, height: 40, viewBox: "0 0 24 24" }, scene)
      );
    },
  });

/**
 * Ballots falling into a box.
 * @param {{ line: string, fill: string, paper: string, accent: string }} tone
 * @param {string} ground
 */
const ballots = ({ line, fill, paper, accent }, ground) =>
  gif({
    size: 256,
    frames: 30,
    delay: 50,
    ground,
    draw: (phase) => {
      const y = 26 + 104 * eased(phase / 0.7);
      const tick = lines(accent, 7, path(`M112 ${y + 36}l11 11l21 -22`));
      const ballot = element(
        "g",
        { "clip-path": "url(#slot)" },
        box(88, y, 80, 96, 8, paper) + lines(line, 5, box(88, y, 80, 96, 8)) + tick,
      );
      const nudge = phase > 0.7 ? 3 * Math.sin(((phase - 0.7) / 0.3) * Math.PI) : 0;
      const chest =
        box(52, 130 + nudge, 152, 84, 12, fill) +
        lines(line, 6, box(52, 130 + nudge, 152, 84, 12) + path(`M104 ${176 + nudge}h48`));
      return (
        element("clipPath", { id: "slot" }, box(0, 0, 256, 130 + nudge, 0)) +
        chest +
        ballot +
        lines(line, 8, path(`M78 ${130 + nudge}h100`))
      );
    },
  });

/**
 * An animated SVG with its own style, which stands still when the user prefers reduced motion.
 * @param {number} width
 * @param {number} height
 * @param {string} style
 * @param {string} content
 * @param {string} [view]
 */
const moving = (width, height, style, content, view) =>
  svg(
    width,
    height,
    `<style>${style}@media(prefers-reduced-motion:reduce){*{animation:none!important}}</style>${content}`,
    view,
  );

/** @param {string} style @param {string} content */
const startTile = (style, content) =>
  moving(
    60,
    60,
    style,
    box(0, 0, 60, 60, 13, p.blue) +
      element("svg", { x: 10, y: 10, width: 40, height: 40, viewBox: "0 0 24 24" }, lines(p.white, 1.6, content)),
  );

/** A ring of nodes that pass a message on. @typedef {{ ring: string, node: string, lit: string }} LoopTone */

/** @param {LoopTone} tone @param {(index: number) => number} lightOf How brightly each node shines. */
const loop = ({ ring, node, lit }, lightOf) => {
  const nodes = [0, 60, 120, 180, 240, 300].map((angle, index) => {
    const radians = (angle * Math.PI) / 180;
    const at = { cx: 17 + 12 * Math.cos(radians), cy: 17 + 12 * Math.sin(radians), r: 3.2 };
    const light = lightOf(index);
    return (
      element("circle", { ...at, fill: node }) +
      (light > 0 ? element("circle", { ...at, fill: lit, "fill-opacity": light }) : "")
    );
  });
  return lines(ring, 1.4, disc(17, 17, 12)) + nodes.join("");
};

/** @param {LoopTone} tone */
const loopStill = (tone) =>
  svg(
    34,
    34,
    loop(tone, () => 0),
  );

/** @param {LoopTone} tone */
const loopAnimation = (tone) =>
  webp({
    width: 34,
    height: 34,
    frames: 6,
    draw: (phase) => loop(tone, (index) => pulse(phase - index / 6, 0.15, 0.5)),
  });

/** @param {string} colour */
const runningArrows = (colour) =>
  webp({
    width: 50,
    height: 20,
    frames: 5,
    draw: (phase) => {
      const arrows = [8, 22, 36].map((x, index) =>
        element("path", { d: `M${x} 5l5 5l-5 5`, opacity: 0.25 + 0.75 * pulse(phase - index / 6, 0.25, 0.6) }),
      );
      return lines(colour, 2.2, arrows.join(""));
    },
  });

export const drawAnimations = async () => {
  const starts = await Promise.all(
    Object.keys(steps).map(async (name) => [`loader-animation-${name}`, await startGif(name, bright)]),
  );
  const lightBallots = { line: p.slate, fill: p.sky, paper: p.white, accent: p.blue };
  const darkBallots = { line: p.ice, fill: p.edge, paper: p.night, accent: p.green };
  const lightLoop = { ring: p.mist, node: p.stone, lit: p.blue };
  const darkLoop = { ring: p.edge, node: p.steel, lit: p.green };
  return {
    light: {
      "civara-loading-animation": await ballots(lightBallots, "#F3F5F6"),
      "decentralized-loop-animation": await loopAnimation(lightLoop),
      "decentralized-loop-still": loopStill(lightLoop),
      "privacy-running-arrows": await runningArrows(p.blue),
    },
    dark: {
      "loader-animation-daemon-waiting-initial": await startGif("daemon-waiting", dim),
      "civara-loading-animation": await ballots(darkBallots, p.night),
      "decentralized-loop-animation": await loopAnimation(darkLoop),
      "decentralized-loop-still": loopStill(darkLoop),
      "privacy-running-arrows": await runningArrows(p.cyan),
    },
    shared: {
      .../** @type {Record<string, Buffer>} */ (Object.fromEntries(starts)),
      "menu-animation-syncing": await gif({
        size: 22,
        frames: 12,
        delay: 80,
        colours: ["#4F86F7", "#7FA6F0"],
        draw: (phase) => placed(icon("refresh", { line: "#4F86F7" }, 2.2), 11, 11, 22, phase * 180),
      }),
      "loader-animation-finalizing-setup": startTile(
        "path{stroke-dasharray:30;animation:draw 1.8s ease-in-out infinite}@keyframes draw{0%{stroke-dashoffset:30}55%,90%{stroke-dashoffset:0}100%{stroke-dashoffset:-30}}",
        disc(12, 12, 9) + path("M8 12.5l3 3l5.5 -6"),
      ),
      "loader-animation-scanning-blocks": startTile(
        "#beam{animation:scan 1.8s ease-in-out infinite alternate}@keyframes scan{from{transform:translateX(0)}to{transform:translateX(18px)}}",
        box(2, 8, 5.5, 8, 0.8) +
          box(9.25, 8, 5.5, 8, 0.8) +
          box(16.5, 8, 5.5, 8, 0.8) +
          element("path", { id: "beam", d: "M3 3.5v17", stroke: p.cyan }),
      ),
      "new-loader": moving(
        120,
        120,
        "#logo{animation:breathe 2s ease-in-out infinite;transform-origin:16px 16px}@keyframes breathe{50%{opacity:.45;transform:scale(.92)}}",
        element("g", { id: "logo" }, mark({ ring: "#4F86F7", near: "#4F86F7", far: p.cyan })),
        "-2 -2 36 36",
      ),
      "pending-animation": await webp({
        width: 24,
        height: 6,
        frames: 6,
        draw: (phase) =>
          [3, 12, 21]
            .map((cx, index) => {
              const opacity = 0.3 + 0.7 * pulse(phase - index / 7, 0.3, 0.7);
              return element("circle", { cx, cy: 3, r: 2.5, fill: "#4F86F7", opacity });
            })
            .join(""),
      }),
      "animated-alert-icon": await webp({
        width: 10,
        height: 10,
        frames: 6,
        draw: (phase) => {
          const opacity = 1 - 0.5 * pulse(phase, 0.5, 1);
          return element(
            "g",
            { opacity },
            disc(5, 5, 5, p.orange) + lines(p.white, 1.4, path("M5 2.6v2.800M5 7.4v.01")),
          );
        },
      }),
      "tickets-loading-more-icon": moving(
        50,
        50,
        "#ring{animation:turn 1.6s linear infinite;transform-origin:25px 25px}@keyframes turn{to{transform:rotate(1turn)}}",
        lines("#8997A555", 2.5, disc(25, 25, 21)) +
          lines("#4F86F7", 2.5, element("path", { id: "ring", d: "M25 4a21 21 0 0 1 21 21" })) +
          placed(icon("ticket:3", { line: "#4F86F7", fill: p.sky }, 1.6), 25, 25, 26),
      ),
    },
  };
};
