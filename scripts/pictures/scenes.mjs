// The large images: slides and thumbnails of the tutorials, and release notes. All have the same dark background with
// mountains and are composed of the icons, so both themes can use them.
import { box, disc, element, icon, lines, palette as p, path, placed, svg } from "./draw.mjs";

/** @import { Tone } from "./draw.mjs" */

/** Colours for the dark background. */
export const on = {
  snow: { line: p.snow, fill: "#35538F" },
  cyan: { line: p.cyan, fill: "#265C8C" },
  green: { line: p.green, fill: "#1E5C6E" },
  blue: { line: "#7FABFF", fill: "#2A4FA8" },
  orange: { line: "#FF9878", fill: "#5C3B55" },
  faint: { line: p.steel, fill: "#263D70" },
};

/** An icon whose lines are `px` wide whatever its size. @param {string} spec @param {number} x @param {number} y @param {number} size @param {Tone} [tone] @param {number} [px] */
export const at = (spec, x, y, size, tone = on.snow, px = 4.5) =>
  placed(icon(spec, tone, (px * 24) / size), x, y, size);

/** An icon on a card. @param {string} spec @param {number} x @param {number} y @param {number} size @param {Tone} [tone] */
export const card = (spec, x, y, size, tone = on.snow) =>
  box(x - size / 2, y - size / 2, size, size, size * 0.18, p.raised) +
  at(spec, x, y, size * 0.62, tone, Math.max(3, size / 32));

/** @param {number} x1 @param {number} y1 @param {number} x2 @param {number} y2 @param {string} [colour] */
export const line = (x1, y1, x2, y2, colour = p.steel) => lines(colour, 4, path(`M${x1} ${y1}L${x2} ${y2}`));

/** @param {number} x1 @param {number} x2 @param {number} y @param {string} [colour] */
const arrow = (x1, x2, y, colour = p.steel) =>
  lines(
    colour,
    4,
    path(`M${x1} ${y}H${x2}m${x1 < x2 ? -11 : 11} -10l${x1 < x2 ? 11 : -11} 10l${x1 < x2 ? -11 : 11} 10`),
  );

/**
 * Digits and a per cent sign of height `size`, centred.
 * @param {string} text
 * @param {number} x
 * @param {number} y
 * @param {number} size
 * @param {string} [colour]
 * @param {number} [px]
 */
const figures = (text, x, y, size, colour = p.snow, px = 5) => {
  const unit = size / 16;
  const widths = Array.from(text, (sign) => (sign === "%" ? 17 : 11.5) * unit);
  let left = x - widths.reduce((sum, width) => sum + width, 0) / 2;
  return Array.from(text, (sign, index) => {
    const width = widths[index] ?? 0;
    const drawn = at(
      sign === "%" ? "percentage" : `number-${sign}`,
      left + width / 2,
      y,
      unit * 24,
      { line: colour },
      px,
    );
    left += width;
    return drawn;
  }).join("");
};

/** Blocks in a row, linked. @param {number} count @param {number} y @param {number} size @param {number} [middle] @param {number} [lit] */
const chain = (count, y, size, middle = 290, lit = -1) => {
  const step = size * 1.5;
  const first = middle - ((count - 1) * step) / 2;
  const blocks = Array.from({ length: count }, (_, index) =>
    at("cube:0", first + index * step, y, size, index === lit ? on.green : on.blue, 4),
  );
  return line(first, y, first + (count - 1) * step, y) + blocks.join("");
};

/**
 * A ring that is filled to a share, with the number in it.
 * @param {number} x
 * @param {number} y
 * @param {number} r
 * @param {number} share
 * @param {string} text
 * @param {string} colour
 */
const dial = (x, y, r, share, text, colour) => {
  const length = 2 * Math.PI * r;
  const ring = (/** @type {string} */ stroke, /** @type {string | undefined} */ dashes) =>
    element("circle", {
      cx: x,
      cy: y,
      r,
      fill: "none",
      stroke,
      "stroke-width": 14,
      "stroke-linecap": "round",
      "stroke-dasharray": dashes,
      transform: `rotate(-90 ${x} ${y})`,
    });
  return (
    ring(p.raised, undefined) +
    ring(colour, `${(length * share).toFixed(1)} ${length.toFixed(1)}`) +
    figures(text, x, y, r * 0.5)
  );
};

/** A pair of scales, tilted by some degrees. @param {number} tilt @param {string} left @param {string} right */
const scales = (tilt, left, right) => {
  const drop = Math.sin((tilt * Math.PI) / 180) * 130;
  const pan = (
    /** @type {number} */ x,
    /** @type {number} */ y,
    /** @type {string} */ load,
    /** @type {Tone} */ tone,
  ) =>
    lines(p.haze, 3, path(`M${x} ${y}l-46 92h92z`)) +
    card(load, x, y + 56, 64, tone) +
    lines(p.snow, 6, path(`M${x - 56} ${y + 94}h112`));
  return (
    lines(p.snow, 7, path("M290 92V318M232 318H348")) +
    lines(p.snow, 7, path(`M160 ${110 - drop}L420 ${110 + drop}`)) +
    disc(290, 110, 11, p.cyan) +
    pan(160, 110 - drop, left, on.orange) +
    pan(420, 110 + drop, right, on.green)
  );
};

/** Tickets in a tank whose level may differ from the target line. @param {number} level */
const pool = (level) =>
  box(170, 110, 240, 190, 18, p.raised) +
  box(170, 300 - level, 240, level, 18, "#2A5FA8") +
  [220, 290, 360].map((x, i) => at("ticket:3", x, 300 - level + 34 + (i % 2) * 8, 54, on.cyan, 3)).join("") +
  (level > 100 ? [250, 330].map((x) => at("ticket:3", x, 274, 50, on.blue, 3)).join("") : "") +
  element("path", {
    d: "M150 190H430",
    stroke: p.green,
    "stroke-width": 4,
    "stroke-dasharray": "10 9",
    "stroke-linecap": "round",
  });

/** A road that runs up to the mountains. @param {string} d @param {string} [colour] */
const road = (d, colour = p.edge) =>
  element("path", {
    d,
    fill: "none",
    stroke: colour,
    "stroke-width": 46,
    "stroke-linecap": "round",
    "stroke-linejoin": "round",
  }) +
  element("path", {
    d,
    fill: "none",
    stroke: p.ice,
    "stroke-width": 4,
    "stroke-dasharray": "16 16",
    "stroke-linecap": "round",
  });

/** A calendar page with a number. @param {string} text @param {Tone} [tone] */
const calendar = (text, tone = on.snow) =>
  at("calendar:0", 290, 186, 250, tone, 6) + figures(text, 290, 218, 58, tone.line, 7);

/** Two icons with an arrow from one to the other. @param {string} from @param {string} to @param {Tone} [toTone] */
const turning = (from, to, toTone = on.green) =>
  card(from, 172, 190, 140, on.cyan) + arrow(262, 318, 190) + card(to, 408, 190, 140, toTone);

/**
 * One large icon, with an optional small one beside it.
 * @param {string} spec
 * @param {Tone} [tone]
 * @param {string} [beside]
 * @param {Tone} [besideTone]
 */
const hero = (spec, tone = on.snow, beside = "", besideTone = on.green) =>
  disc(290, 186, 126, "#24396B") +
  at(spec, 290, 186, 160, tone, 6) +
  (beside ? card(beside, 398, 262, 84, besideTone) : "");

const five = [-90, -18, 54, 126, 198].map((degrees) => (degrees * Math.PI) / 180);
const ring = (/** @type {(x: number, y: number, index: number) => string} */ draw) =>
  five.map((angle, index) => draw(290 + Math.cos(angle) * 126, 192 + Math.sin(angle) * 118, index)).join("");

/** Slides of 580 by 400; those that follow each other on one slide share their layout. @type {Record<string, string>} */
const slides = {
  "tavrelIntro-slide1":
    road("M290 400C290 300 290 270 210 210C160 172 150 140 150 96") +
    road("M290 400C290 300 290 270 370 210C420 172 430 140 430 96") +
    at("direction-sign:0", 290, 130, 90, on.cyan, 4.5),
  "tavrelIntro-slide2-1": scales(-9, "pick", "ticket:3"),
  "tavrelIntro-slide2-2": scales(0, "pick", "ticket:3"),

  "ln-slide1":
    card("list-numbers", 172, 190, 150, on.cyan) +
    at("plus", 290, 190, 54, on.snow, 6) +
    card("device-floppy:0", 408, 190, 150, on.green),
  "ln-slide2":
    chain(4, 296, 74) +
    lines(p.cyan, 4, path("M124 250C170 120 240 110 290 110S410 120 456 250")) +
    card("bolt:0", 290, 122, 104, on.cyan) +
    disc(124, 250, 9, p.cyan) +
    disc(456, 250, 9, p.cyan),
  "ln-slide3": hero("clock:0", on.cyan, "plug-connected", on.green),
  "ln-slide4": hero("tower:0", on.snow, "eye:0", on.cyan),
  "ln-slide5":
    box(190, 158, 200, 64, 0, "#2A5FA8") +
    lines(p.cyan, 5, path("M190 158H390M190 222H390")) +
    [240, 290, 340].map((x) => at("coin-peak:0", x, 190, 44, on.snow, 3)).join("") +
    card("key", 130, 190, 120, on.green) +
    card("key", 450, 190, 120, on.orange),
  "ln-slide6": hero("lock-open:0", on.orange, "wallet", on.cyan),

  "consensusCode-slide1-1":
    card("file-code:1", 290, 186, 210, on.snow) + at("search:0", 386, 262, 120, { line: p.cyan, fill: "#6ED3F333" }, 7),
  "consensusCode-slide1-2": at("settings:0", 246, 196, 190, on.snow, 6) + at("settings:0", 384, 122, 110, on.cyan, 5),

  "powPos-slide1": hero("pick", on.orange, "cube:0", on.blue),
  "powPos-slide2": hero("coins", on.green, "ticket:3", on.cyan),
  "powPos-slide3":
    card("pick", 176, 190, 150, on.orange) +
    at("link", 290, 190, 76, on.snow, 6) +
    card("coins", 404, 190, 150, on.green),

  "tickets-slide1": turning("coins", "ticket:3", on.green),
  "tickets-slide2-1": hero("cube:0", on.blue, "check", on.green),
  "tickets-slide2-2": hero("ballot:1", on.cyan, "check", on.green),
  "tickets-slide3-1": hero("ticket:3", on.cyan, "coin-peak:0", on.faint),
  "tickets-slide3-2": hero("ticket:3", on.cyan, "coin-peak:0", on.green),

  "staking-slide1": chain(3, 190, 112, 290, 1) + card("check", 290, 292, 70, on.green),
  "staking-slide2": hero("book-2:0", on.snow, "pencil:0", on.cyan),
  "staking-slide3-1": hero("treasure-chest:0", on.cyan, "coin-peak:0", on.green),
  "staking-slide3-2":
    card("file-text:1", 150, 190, 120, on.faint) +
    card("file-text:1", 290, 176, 150, on.cyan) +
    card("file-text:1", 430, 190, 120, on.faint),
  "staking-slide4-1": hero("file-invoice:1", on.snow, "coin-peak:0", on.green),
  "staking-slide4-2": hero("file-invoice:1", on.snow, "ballot:1", on.cyan),

  "blocks-slide1":
    box(150, 170, 280, 150, 22, p.raised) +
    [
      ["square:0", 205, on.cyan],
      ["circle:0", 290, on.green],
      ["triangle:1", 375, on.orange],
    ]
      .map(([spec, x, tone]) => at(String(spec), Number(x), 244, 60, /** @type {Tone} */ (tone), 4))
      .join("") +
    at("square:0", 205, 84, 56, on.cyan, 4) +
    at("chevron-down", 205, 140, 34, on.snow, 4),
  "blocks-slide2":
    at("package:0", 290, 216, 190, on.faint, 6) +
    [
      [210, 96],
      [290, 70],
      [370, 96],
    ]
      .map(([x, y]) => at("arrows-left-right", x ?? 0, y ?? 0, 46, on.cyan, 4))
      .join(""),
  "blocks-slide3":
    ring((x, y) => line(x, y, 290, 192)) +
    card("cube:0", 290, 192, 104, on.blue) +
    ring((x, y, i) => card("ticket:3", x, y, 70, i < 3 ? on.green : on.orange)),
  "blocks-slide4": scales(0, "cube:0", "coin-peak:0"),
  "blocks-slide5":
    chain(4, 250, 82) +
    lines(p.orange, 4, path("M228 220C250 150 300 120 350 120")) +
    card("ban", 392, 118, 84, on.orange),

  "consensusVoting-slide1":
    road("M290 400V110") +
    lines(p.orange, 5, path("M290 300C290 240 400 250 420 170")) +
    card("ban", 424, 132, 80, on.orange) +
    card("check", 290, 92, 80, on.green),
  "consensusVoting-slide2": dial(176, 190, 86, 0.75, "75%", p.green) + dial(404, 190, 86, 0.1, "10%", p.cyan),
  "consensusVoting-slide3": turning("file-text:1", "code", on.green),
  "consensusVoting-slide4":
    figures("95%", 290, 146, 74) + box(110, 222, 360, 30, 15, p.raised) + box(110, 222, 342, 30, 15, p.green),
  "consensusVoting-slide5": calendar("4", on.cyan),
  "consensusVoting-slide6":
    card("check", 134, 190, 124, on.green) +
    card("x", 290, 190, 124, on.orange) +
    card("repeat", 446, 190, 124, on.cyan),
  "consensusVoting-slide7":
    road("M150 400C190 300 400 300 380 210C366 160 290 170 290 110") + card("flag:0", 290, 84, 84, on.green),

  "lifecycle-slide1-1": turning("ticket:3", "coin-peak:0", on.faint),
  "lifecycle-slide1-2": turning("ticket:3", "coin-peak:0", on.green),
  "lifecycle-slide2":
    line(80, 190, 500, 190) +
    [
      ["dots", on.faint],
      ["seedling", on.cyan],
      ["ticket:3", on.blue],
      ["check", on.green],
      ["coin-peak:0", on.green],
    ]
      .map(([spec, tone], i) => card(String(spec), 80 + i * 105, 190, 78, /** @type {Tone} */ (tone)))
      .join(""),
  "lifecycle-slide3-1": calendar("256", on.cyan),
  "lifecycle-slide3-2": calendar("256", on.cyan) + card("seedling", 404, 280, 84, on.green),
  "lifecycle-slide4-1": pool(80),
  "lifecycle-slide4-2": pool(140),
  "lifecycle-slide5-1": hero("speakerphone", on.cyan, "ticket:3", on.faint),
  "lifecycle-slide5-2": hero("ballot:1", on.cyan, "ticket:3", on.green),
  "lifecycle-slide5-3": hero("coins", on.cyan, "arrow-back-up", on.green),
  "lifecycle-slide5-4": hero("coins", on.green, "plus", on.green),
  "lifecycle-slide6-1": hero("ticket-off", on.orange, "clock:0", on.faint),
  "lifecycle-slide6-2": hero("hourglass:2", on.faint, "calendar-x", on.orange),
  "lifecycle-slide6-3": hero("wallet", on.cyan, "arrow-back-up", on.green),

  "identity-slide1": hero("vault:0", on.snow, "key", on.cyan),
  "identity-slide2": hero("file-text:1", on.snow, "signature", on.cyan),
  "identity-slide3": hero("receipt:0", on.snow, "signature", on.green),
  "identity-slide4": hero("calendar:0", on.cyan, "user", on.snow),
};

const thumbs = {
  tavrelIntro: ["direction-sign:0", on.cyan],
  ln: ["bolt:0", on.cyan],
  consensusCode: ["code", on.snow],
  powPos: ["pick", on.orange],
  tickets: ["ticket:3", on.cyan],
  staking: ["ballot:1", on.green],
  blocks: ["cube:0", on.blue],
  consensusVoting: ["scale:3,4", on.snow],
  lifecycle: ["rotate-clockwise-2", on.green],
};

/** @param {number} width @param {number} height @param {string} content @param {number} [corner] */
export const night = (width, height, content, corner = 14) => {
  const ground = `<linearGradient id="night" x2="0" y2="1"><stop stop-color="${p.deep}"/><stop offset="1" stop-color="#213564"/></linearGradient>`;
  const range = (/** @type {number} */ base, /** @type {string} */ colour, /** @type {number[]} */ heights) => {
    const step = width / (heights.length - 1);
    const ridge = heights
      .map((share, index) => `L${Math.round(index * step)} ${Math.round(height * (base - share))}`)
      .join("");
    return path(`M0 ${height}${ridge}L${width} ${height}z`, colour);
  };
  const frame = element("clipPath", { id: "frame" }, box(0, 0, width, height, corner));
  const far = range(0.86, "#1E3160", [0.02, 0.16, 0.07, 0.24, 0.1, 0.2, 0.04, 0.12]);
  const near = range(0.95, "#1A2A55", [0.12, 0.03, 0.14, 0.05, 0.09, 0.02, 0.13]);
  const scene = box(0, 0, width, height, 0, "url(#night)") + far + near + content;
  return svg(width, height, ground + frame + element("g", { "clip-path": "url(#frame)" }, scene));
};

/** A window of the application. @param {number} x @param {number} y @param {number} width @param {number} height */
const window = (x, y, width, height) =>
  box(x, y, width, height, 9, p.raised) +
  lines(p.steel, 3, path(`M${x + 12} ${y + 14}h14M${x + 12} ${y + 30}h${width - 24}`));

/** Release notes, 590 by 295. @type {Record<string, string>} */
const releases = {
  v130: card("feather", 205, 140, 130, on.cyan) + card("ballot:1", 385, 140, 130, on.green),
  v140: card("key-device:0", 205, 140, 130, on.cyan) + card("moon:0", 385, 140, 130, on.snow),
  v150:
    at("bolt:0", 150, 140, 130, on.cyan, 5) +
    window(250, 84, 132, 110) +
    window(398, 104, 78, 90) +
    window(492, 124, 42, 70),
  v160:
    card("coin-peak:0", 170, 140, 110, on.cyan) +
    at("arrows-shuffle", 295, 140, 90, on.snow, 5) +
    card("coin-peak:0", 420, 140, 110, on.green),
  v170: card("shield-check:1", 205, 140, 130, on.green) + card("coins-swap:0,1", 385, 140, 130, on.cyan),
  v180: card("treasure-chest:0", 205, 140, 130, on.cyan) + card("ballot:1", 385, 140, 130, on.orange),
  v211: chain(4, 190, 80, 295, 2) + card("ballot:1", 355, 88, 84, on.green),
};

/** Square slides of the older tutorials. @type {Record<string, string>} */
const squares = {
  "staking-01-icon":
    at("ticket:3", 170, 84, 110, on.green, 5) +
    at("chevron-down", 170, 156, 40, on.snow, 5) +
    at("archive:0,1", 170, 236, 150, on.cyan, 5.5),
  "lifecycle-01":
    card("coins", 82, 160, 108, on.cyan) + arrow(150, 190, 160) + card("ticket:3", 258, 160, 108, on.green),
  "lifecycle-02":
    [71, 137, 203, 269].map((x) => at("ticket:3", x, 104, 58, x === 269 ? on.green : on.faint, 3.5)).join("") +
    line(269, 134, 269, 178, p.green) +
    card("cube:0", 258, 226, 94, on.blue),
  "lifecycle-03":
    card("ticket:3", 170, 84, 96, on.cyan) +
    line(170, 134, 92, 206) +
    line(170, 134, 248, 206) +
    card("check", 92, 238, 92, on.green) +
    card("hourglass", 248, 238, 92, on.faint),
  "lifecycle-04":
    [0, 1, 2, 3, 4].map((i) => at("ticket:3", 52 + i * 59, 110, 54, on.green, 3.5)).join("") +
    line(52, 146, 170, 204) +
    line(288, 146, 170, 204) +
    line(170, 146, 170, 204) +
    card("cube:0", 170, 236, 100, on.blue),
  "lifecycle-05": card("arrow-back-up", 100, 160, 112, on.cyan) + card("coin-peak:0", 240, 160, 112, on.green),
  "lifecycle-06": disc(170, 160, 108, "#24396B") + at("heart-handshake:0", 170, 160, 150, on.green, 5.5),
};

export const drawScenes = () => {
  /** @type {Record<string, string>} */
  const shared = {};
  for (const [name, content] of Object.entries(slides)) shared[`tutorial-${name}`] = night(580, 400, content);
  for (const [name, [spec, tone]] of Object.entries(thumbs)) {
    shared[`tutorial-${name}-thumb`] = night(92, 92, at(String(spec), 46, 44, 52, /** @type {Tone} */ (tone), 3), 12);
  }
  for (const [name, content] of Object.entries(releases)) shared[`release-image-${name}`] = night(590, 295, content);
  for (const [name, content] of Object.entries(squares)) shared[name] = night(340, 340, content);
  return { light: {}, dark: {}, shared };
};
