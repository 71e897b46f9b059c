// The application's logo (a Q that contains a mountain), the coin's logo (the mountain alone), and the word marks.
import { box, disc, element, icon, lines, palette as p, path, placed, svg } from "./draw.mjs";

/** @typedef {{ ring: string, near: string, far: string }} MarkTone */

const nearPeak = "M2 23l9.8 -14.2a1.5 1.5 0 0 1 2.5 0l9.8 14.2z";
const farPeak = "M13 23l7.8 -10.4a1.5 1.5 0 0 1 2.4 0l7.8 10.4z";

/** The application's logo on a grid of 32 units. @param {MarkTone} tone */
export const mark = ({ ring, near, far }) =>
  element("clipPath", { id: "ring" }, disc(16, 15, 11)) +
  element("g", { "clip-path": "url(#ring)" }, path(farPeak, far) + path(nearPeak, near)) +
  lines(ring, 3, disc(16, 15, 12.2) + path("M22.5 22.5l6 6"));

/** The coin's logo on 32 by 17 units. @param {string} near @param {string} far */
const peaks = (near, far) => element("g", { transform: "translate(0 -7)" }, path(farPeak, far) + path(nearPeak, near));

/**
 * Letters drawn as lines of constant width: the path on a base line at 0 (small letters are 10 high) and the distance
 * to the next letter.
 * @type {Record<string, [d: string, advance: number]>}
 */
const letters = {
  q: ["M10 -5a5 5 0 1 1 -10 0a5 5 0 1 1 10 0M10 -10V4.6", 10],
  u: ["M0 -10V-4.3a4.3 4.3 0 0 0 8.6 0V-10M8.6 -4.3V0", 8.6],
  e: ["M.2 -5H9.8A4.9 5 0 1 0 8.3 -1.5", 9.8],
  l: ["M0 -15V0", 0],
  m: ["M0 -10V0M0 -6a4 4 0 0 1 8 0V0M8 -6a4 4 0 0 1 8 0V0", 16],
  o: ["M10 -5a5 5 0 1 1 -10 0a5 5 0 1 1 10 0", 10],
  n: ["M0 -10V0M0 -5.7a4.3 4.3 0 0 1 8.6 0V0", 8.6],
  t: ["M2.4 -14V-2.6a2.6 2.6 0 0 0 2.6 2.6h.8M0 -10H5.8", 5.8],
  s: [
    "M7 -8.3C6.2 -9.4 5 -10 3.7 -10C1.8 -10 .5 -9 .5 -7.5C.5 -5.8 2 -5.4 3.7 -5.1C5.6 -4.7 7.2 -4.2 7.2 -2.6C7.2 -1 5.7 0 3.7 0C2.1 0 .8 -.7 0 -1.9",
    7.2,
  ],
};

/** @param {string} text @param {number} x @param {number} y base line @param {number} scale @param {string} colour @param {number} width */
const word = (text, x, y, scale, colour, width) => {
  let at = 0;
  const drawn = Array.from(text, (letter) => {
    const [d, advance] = letters[letter] ?? ["", 0];
    const placed = element("path", { d, transform: `translate(${at.toFixed(1)} 0)` });
    at += advance + 3.9;
    return placed;
  });
  return element("g", { transform: `translate(${x} ${y}) scale(${scale})` }, lines(colour, width, drawn.join("")));
};

/** @param {MarkTone} tone @param {string} ink @param {number} [rise] */
const wordMark = (tone, ink, rise = 0) =>
  element("g", { transform: "scale(1.03)" }, mark(tone)) + word("quelmont", 43, 22.5 - rise, 1.25, ink, 2.1);

const light = { ring: p.ink, near: p.blue, far: p.cyan };
const dark = { ring: p.snow, near: p.blue, far: p.cyan };

/** @param {MarkTone} tone @param {string} ink @param {string} tag */
const testMark = (tone, ink, tag) => wordMark(tone, ink, 3.5) + word("testnet", 131, 31.5, 0.52, tag, 2.9);

/** @param {number} size @param {string} top @param {string} bottom @param {string} content */
const tile = (size, top, bottom, content) =>
  svg(
    size,
    size,
    `<linearGradient id="ground" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>` +
      box(0, 0, 64, 64, 14, "url(#ground)") +
      content,
    "0 0 64 64",
  );

/** The application's icon with a background. @param {number} size */
export const appIcon = (size) =>
  tile(size, p.card, p.ink, element("g", { transform: "translate(11 12) scale(1.32)" }, mark(dark)));

/** The icon of the exchange's window. @param {number} size */
export const exchangeIcon = (size) =>
  tile(
    size,
    "#1E6F7A",
    "#12405A",
    placed(icon("coins-swap:0,1", { line: p.snow, fill: "#2ED8A366" }, 1.5), 32, 32, 44),
  );

/** The logo in the middle of a QR code, with a light background in both themes. @param {number} size */
const codeMark = (size) =>
  svg(
    size,
    size,
    box(0, 0, 60, 60, 12, p.white) + element("g", { transform: "translate(8 8) scale(1.4)" }, mark(light)),
    "0 0 60 60",
  );

export const drawLogos = () => ({
  light: {
    "mainnet-logo": svg(173, 33, wordMark(light, p.ink)),
    "launcher-logo": svg(176, 33, wordMark(light, p.ink)),
    "testnet-logo": svg(173, 33, testMark({ ...light, near: p.orange, far: "#F7B29C" }, p.ink, "#C4451D")),
    "small-logo": svg(30, 30, mark(light), "1 0 30 30"),
  },
  dark: {
    "mainnet-logo": svg(173, 33, wordMark(dark, p.snow)),
    "launcher-logo": svg(176, 33, wordMark(dark, p.snow)),
    "testnet-logo": svg(173, 33, testMark({ ...dark, near: p.orange, far: "#F7B29C" }, p.snow, "#F7B29C")),
    "small-logo": svg(30, 30, mark(dark), "1 0 30 30"),
  },
  shared: {
    "qr-icon": codeMark(60),
    "tavrel-logo": svg(15, 13, peaks("#4F86F7", p.cyan), "0 -2 32 20"),
  },
});
