// Drawing functions for all images: the palette, icons on a grid of 24 units, and the SVG file around them.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";

/** @typedef {{ line: string, fill?: string }} Tone colours of an icon's lines and of its filled parts */
/** @typedef {[tag: string, attributes: Record<string, string>][]} Parts */

export const palette = {
  ink: "#091440",
  slate: "#3D5873",
  grey: "#596D81",
  stone: "#8997A5",
  mist: "#C4CCD4",
  line: "#E6EAED",
  deep: "#152042",
  night: "#1B2B54",
  card: "#223767",
  raised: "#2A4379",
  edge: "#3A5891",
  steel: "#608ACE",
  haze: "#9DBDE6",
  ice: "#B7DEEE",
  snow: "#E9F8FE",
  white: "#FFFFFF",
  blue: "#2970FF",
  cyan: "#6ED3F3",
  sky: "#D4F0FD",
  green: "#2ED8A3",
  mint: "#C6ECCB",
  orange: "#ED6D47",
  rose: "#FEDDD3",
};

/** @param {number} value */
export const short = (value) => Number(value.toFixed(2));

/** @param {string} tag @param {Record<string, string | number | undefined>} attributes @param {string} [content] */
export const element = (tag, attributes, content) => {
  const text = Object.entries(attributes)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => ` ${name}="${typeof value === "number" ? short(value) : value}"`)
    .join("");
  return content === undefined ? `<${tag}${text}/>` : `<${tag}${text}>${content}</${tag}>`;
};

/**
 * Lines with round ends and no fill, like those of the icon set.
 * @param {string} colour
 * @param {number} width
 * @param {string} content
 */
export const lines = (colour, width, content) =>
  element(
    "g",
    { fill: "none", stroke: colour, "stroke-width": width, "stroke-linecap": "round", "stroke-linejoin": "round" },
    content,
  );

/** @param {string} d @param {string} [fill] */
export const path = (d, fill) => element("path", { d, fill });

/** @param {number} cx @param {number} cy @param {number} r @param {string} [fill] */
export const disc = (cx, cy, r, fill) => element("circle", { cx, cy, r, fill });

/** @param {number} x @param {number} y @param {number} width @param {number} height @param {number} rx @param {string} [fill] */
export const box = (x, y, width, height, rx, fill) => element("rect", { x, y, width, height, rx, fill });

/**
 * Places a drawing from the 24-unit grid with its centre at a position.
 * @param {string} content
 * @param {number} x
 * @param {number} y
 * @param {number} size
 * @param {number} [turn]
 */
export const placed = (content, x, y, size, turn) => {
  const rotation = turn ? ` rotate(${turn} 12 12)` : "";
  const transform = `translate(${short(x - size / 2)} ${short(y - size / 2)}) scale(${short(size / 24)})${rotation}`;
  return element("g", { transform }, content);
};

/** @param {number} width @param {number} height @param {string} content @param {string} [viewBox] */
export const svg = (width, height, content, viewBox = `0 0 ${width} ${height}`) =>
  element("svg", { xmlns: "http://www.w3.org/2000/svg", width, height, viewBox }, content);

/** @param {string[]} shapes @returns {Parts} */
const own = (...shapes) => shapes.map((d) => ["path", { d }]);

/** Icons that the icon set lacks, in the same style. @type {Record<string, Parts>} */
const ownGlyphs = {
  ballot: own(
    "M8 11v-7a1 1 0 0 1 1 -1h6a1 1 0 0 1 1 1v7",
    "M5 11h14a1 1 0 0 1 1 1v7a2 2 0 0 1 -2 2h-12a2 2 0 0 1 -2 -2v-7a1 1 0 0 1 1 -1",
    "M10.3 6.6l1.2 1.2l2.2 -2.3",
    "M8 15h8",
  ),
  "cards-stacked": own(
    "M7 8v-1a2 2 0 0 1 2 -2h10a2 2 0 0 1 2 2v7a2 2 0 0 1 -2 2h-1",
    "M5 8h11a2 2 0 0 1 2 2v7a2 2 0 0 1 -2 2h-11a2 2 0 0 1 -2 -2v-7a2 2 0 0 1 2 -2",
    "M3 12h15",
  ),
  "coins-swap": own(
    "M3.5 8a4.5 4.5 0 1 0 9 0a4.5 4.5 0 1 0 -9 0",
    "M11.5 16a4.5 4.5 0 1 0 9 0a4.5 4.5 0 1 0 -9 0",
    "M16 4.5h1.5a2 2 0 0 1 2 2v1.5m-2 -1.5l2 2l2 -2",
    "M8 19.5h-1.5a2 2 0 0 1 -2 -2v-1.5m2 1.5l-2 -2l-2 2",
  ),
  /** the coin: a disc with a mountain */
  "coin-peak": own("M3 12a9 9 0 1 0 18 0a9 9 0 1 0 -18 0", "M6.8 15l3.7 -6l2.7 4.2l1.3 -1.8l2.7 3.6"),
  /** a hardware wallet: a small screen and one round button */
  "key-device": own(
    "M9 2h6a3 3 0 0 1 3 3v14a3 3 0 0 1 -3 3h-6a3 3 0 0 1 -3 -3v-14a3 3 0 0 1 3 -3",
    "M9 6h6v5h-6v-5",
    "M10.5 16a1.5 1.5 0 1 0 3 0a1.5 1.5 0 1 0 -3 0",
  ),
  "key-device-bare": own(
    "M9 2h6a3 3 0 0 1 3 3v14a3 3 0 0 1 -3 3h-6a3 3 0 0 1 -3 -3v-14a3 3 0 0 1 3 -3",
    "M9 6h6v4h-6v-4",
  ),
  chain: own("M2 9h5v6h-5v-6", "M9.5 9h5v6h-5v-6", "M17 9h5v6h-5v-6", "M7 12h2.5m5 0h2.5"),
  "block-refreshed": own(
    "M20 11a8.1 8.1 0 0 0 -15.5 -2m-.5 -4v4h4",
    "M4 13a8.1 8.1 0 0 0 15.5 2m.5 4v-4h-4",
    "M9.5 9.5h5v5h-5v-5",
  ),
  "tickets-pool": own(
    "M6 4h12a1 1 0 0 1 1 1v2a1.5 1.5 0 0 0 0 3v2a1 1 0 0 1 -1 1h-12a1 1 0 0 1 -1 -1v-2a1.5 1.5 0 0 0 0 -3v-2a1 1 0 0 1 1 -1",
    "M3 17c3 -1.6 6 -1.6 9 0s6 1.6 9 0",
    "M3 21c3 -1.6 6 -1.6 9 0s6 1.6 9 0",
    "M14.5 4v9",
  ),
  "chat-grid": own(
    "M8 19l-4 3v-15a3 3 0 0 1 3 -3h10a3 3 0 0 1 3 3v9a3 3 0 0 1 -3 3h-9",
    "M9 9.5h.01m5.990 0h.01m-6.010 4h.01m5.990 0h.01m-3.010 -4h.01m-.01 4h.01",
  ),
  bubbles: own(
    "M12 3h7a2 2 0 0 1 2 2v9l-3 -2.5h-6a2 2 0 0 1 -2 -2v-4.5a2 2 0 0 1 2 -2",
    "M5 10h7a2 2 0 0 1 2 2v4.5a2 2 0 0 1 -2 2h-6l-3 2.5v-9a2 2 0 0 1 2 -2",
  ),
  /** the Arabic letter ain */
  ain: own(
    "M15.5 5.2c-1.8 -1.7 -5.5 -1.3 -5.5 1.500c0 2 2.2 2.7 5 2.300c-4.6 .6 -7.5 2.9 -7.5 6.200c0 3.6 3.6 4.9 9 3.3",
  ),
  "blocks-lens": own(
    "M3 10.5a7.5 7.5 0 1 0 15 0a7.5 7.5 0 1 0 -15 0",
    "M21 21l-5 -5",
    "M7 10.5l3.5 -2l3.5 2v3l-3.5 2l-3.5 -2v-3",
    "M7 10.5l3.5 2l3.5 -2m-3.5 2v3",
  ),
  card: own("M3 8a3 3 0 0 1 3 -3h12a3 3 0 0 1 3 3v8a3 3 0 0 1 -3 3h-12a3 3 0 0 1 -3 -3v-8", "M3 10h18"),
  "card-whole": own(
    "M3 8a3 3 0 0 1 3 -3h12a3 3 0 0 1 3 3v8a3 3 0 0 1 -3 3h-12a3 3 0 0 1 -3 -3v-8",
    "M8.5 12a3.5 3.5 0 1 0 7 0a3.5 3.5 0 1 0 -7 0",
  ),
  "card-half": own(
    "M3 8a3 3 0 0 1 3 -3h12a3 3 0 0 1 3 3v8a3 3 0 0 1 -3 3h-12a3 3 0 0 1 -3 -3v-8",
    "M12 8.5a3.5 3.5 0 0 0 0 7v-7",
    "M12 8.5a3.5 3.5 0 0 1 0 7",
  ),
  /** an open channel, as a piece of pipe */
  pipe: own(
    "M3 7h3v10h-3a1 1 0 0 1 -1 -1v-8a1 1 0 0 1 1 -1",
    "M21 7h-3v10h3a1 1 0 0 0 1 -1v-8a1 1 0 0 0 -1 -1",
    "M6 9h12m-12 6h12",
    "M9.5 12h.01m2.490 0h.01m2.490 0h.01",
  ),
  "ticket-blank": own(
    "M5 5h14a2 2 0 0 1 2 2v3a2 2 0 0 0 0 4v3a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-3a2 2 0 0 0 0 -4v-3a2 2 0 0 1 2 -2",
  ),
  dot: own("M9 12a3 3 0 1 0 6 0a3 3 0 1 0 -6 0"),
  gap: own("M4 12h3m10 0h3"),
  "arrow-long-right": own("M2 12h39", "M34 5l7 7l-7 7"),
  "coin-bag": own(
    "M9 7h6l3 4.5a7.5 7.5 0 0 1 1.5 4.5a5 5 0 0 1 -5 5h-5a5 5 0 0 1 -5 -5a7.5 7.5 0 0 1 1.5 -4.5l3 -4.5",
    "M9 7l-2 -4h10l-2 4",
    "M8.5 17l2.5 -4l1.7 2.6l.8 -1.1l1.5 2.5",
  ),
};

const iconSet = createRequire(import.meta.url).resolve("@tabler/icons/tabler-nodes-outline.json");
/** @type {Record<string, Parts>} */
const glyphs = { ...JSON.parse(readFileSync(iconSet, "utf8")), ...ownGlyphs };

/** @param {string} spec @param {Tone} tone @param {number} width */
const single = (spec, tone, width) => {
  const [name = "", numbers = ""] = spec.split(":");
  const parts = glyphs[name];
  if (!parts) throw new Error(`there is no icon ${name}`);
  const filled = numbers.split(",");
  const drawn = parts.map(([tag, attributes], index) =>
    element(tag, { ...attributes, fill: filled.includes(String(index)) ? tone.fill : undefined }),
  );
  return lines(tone.line, width, drawn.join(""));
};

/**
 * An icon on its 24-unit grid. `ticket:3` is the icon `ticket` with its part 3 filled; `wallet+plus` has a small `plus`
 * in the lower right corner, with a gap around it.
 * @param {string} spec
 * @param {Tone} tone
 * @param {number} [width] of its lines
 */
export const icon = (spec, tone, width = 1.75) => {
  const [base = "", badge] = spec.split("+");
  if (!badge) return single(base, tone, width);
  const cut = element("mask", { id: "cut" }, box(0, 0, 24, 24, 0, "#fff") + disc(18, 18, 7, "#000"));
  const under = element("g", { mask: "url(#cut)" }, single(base, tone, width));
  return cut + under + placed(single(badge, tone, width * 1.8), 18, 18, 12.5);
};
