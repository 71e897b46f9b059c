// Pebbit, the mascot that is shown while the wallet starts: a pebble with two ears.
import { box, disc, element, icon, lines, palette as p, path, placed, short, svg } from "./draw.mjs";

/** @typedef {{ body: string, shade: string, belly: string, line: string }} Coat */

/** @type {Coat} */
const coat = { body: p.cyan, shade: "#4DB9E0", belly: p.sky, line: p.ink };

/** @param {number} x @param {number} turn @param {Coat} colours */
const ear = (x, turn, { body, belly }) =>
  element(
    "g",
    { transform: `rotate(${turn} ${x} 112)` },
    box(x - 15, 44, 30, 84, 15, body) + box(x - 7, 56, 14, 50, 7, belly),
  );

/**
 * Pebbit on a grid of 256 units, with the lower edge at 214.
 * @param {{ coat?: Coat, ears?: number, blink?: boolean, gaze?: number }} [pose] how far the ears spread; where it looks
 */
export const pebbit = ({ coat: colours = coat, ears = 12, blink = false, gaze = 0 } = {}) => {
  const eye = (/** @type {number} */ x) =>
    blink
      ? lines(colours.line, 5, path(`M${x - 7} 152q7 5 14 0`))
      : disc(x, 150, 8, colours.line) + disc(x + 2.5, 147, 2.6, p.white);
  return (
    ear(102, -ears, colours) +
    ear(154, ears, colours) +
    path("M128 100c47 0 70 30 70 66c0 34 -24 48 -70 48s-70 -14 -70 -48c0 -36 23 -66 70 -66z", colours.body) +
    path("M58 168c4 26 28 34 70 34s66 -8 70 -34c-1 33 -25 46 -70 46s-69 -13 -70 -46z", colours.shade) +
    eye(102 + gaze) +
    eye(154 + gaze) +
    lines(colours.line, 4.5, path(`M${119 + gaze} 162q9 8 18 0`))
  );
};

/** @param {string} content @param {number} x @param {number} y of its foot @param {number} wide @param {number} high */
export const stretched = (content, x, y, wide, high) =>
  element(
    "g",
    {
      transform: `translate(${short(x)} ${short(y)}) scale(${wide.toFixed(3)} ${high.toFixed(3)}) translate(-128 -214)`,
    },
    content,
  );

const frames = 24;

/** A jump in 24 frames side by side. */
const bounce = () => {
  const drawn = Array.from({ length: frames }, (_, index) => {
    const phase = index / frames;
    // on the ground for the last quarter, preparing the next jump
    const flight = phase < 0.75 ? Math.sin((phase / 0.75) * Math.PI) : 0;
    const crouch = phase < 0.75 ? 0 : Math.sin(((phase - 0.75) / 0.25) * Math.PI);
    const stretch = 0.06 * Math.sin(flight * Math.PI) - 0.16 * crouch;
    const x = index * 256 + 128;
    const shadow = element("ellipse", {
      cx: x,
      cy: 226,
      rx: 62 - 26 * flight,
      ry: 8 - 3 * flight,
      fill: p.steel,
      opacity: 0.28,
    });
    const body = pebbit({ ears: 12 + 10 * flight - 6 * crouch, blink: crouch > 0.6 });
    return shadow + stretched(body, x, 224 - 34 * flight, 0.86 * (1 - stretch * 0.7), 0.86 * (1 + stretch));
  });
  return svg(frames * 256, 256, drawn.join(""));
};

/** @param {string} content */
const portrait = (content) => svg(150, 150, content, "0 0 256 256");

/** @param {{ ground: string, paper: string, line: string, accent: string }} tone */
const privacy = ({ ground, paper, line, accent }) => {
  const halo = disc(128, 128, 118, ground);
  const shield = placed(icon("shield-half:0", { line, fill: paper }, 1.7), 184, 186, 100);
  const slats = [132, 150, 168, 186, 204].map((y) => box(58, y, 140, 12, 3, paper)).join("");
  const shutters = box(48, 122, 160, 104, 10, accent) + slats;
  const slider = (/** @type {number} */ y, /** @type {number} */ at) =>
    lines(line, 5, path(`M74 ${y}H182`)) + disc(at, y, 9, accent);
  const panel = box(52, 152, 152, 78, 12, line) + box(55, 155, 146, 72, 9, paper);
  return {
    "pebbit-privacy-standard": portrait(halo + stretched(pebbit({ gaze: -2 }), 108, 212, 0.88, 0.88) + shield),
    "pebbit-privacy-disabled": portrait(halo + stretched(pebbit(), 128, 198, 0.84, 0.84) + shutters),
    "pebbit-privacy-custom": portrait(
      halo + stretched(pebbit(), 128, 188, 0.84, 0.84) + panel + slider(173, 98) + slider(191, 156) + slider(209, 118),
    ),
  };
};

/** Pebbit carries what a node has to store: almost nothing in SPV mode, or every block. */
const loads = () => {
  const block = (/** @type {number} */ x, /** @type {number} */ y) =>
    placed(icon("cube:0", { line: "#1F5DDB", fill: p.sky }, 1.5), x, y, 52);
  const pile = [block(76, 222), block(180, 222), block(128, 222), block(102, 178), block(154, 178)].join("");
  const feather = placed(icon("feather", { line: "#4F86F7" }, 1.4), 196, 150, 92);
  return {
    "enable-spv": portrait(stretched(pebbit({ gaze: 4 }), 104, 226, 0.9, 0.9) + feather),
    "disable-spv": portrait(stretched(pebbit({ ears: 16 }), 128, 166, 0.78, 0.78) + pile),
  };
};

export const drawMascot = () => ({
  light: privacy({ ground: "#EEF5FB", paper: p.white, line: p.slate, accent: p.blue }),
  dark: privacy({ ground: p.night, paper: p.snow, line: p.slate, accent: p.steel }),
  shared: { ...loads(), "pebbit-sprites-icon": bounce() },
});
