// Flags of the languages, 20 by 13.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { box, element, icon, palette as p, placed, svg } from "./draw.mjs";

const require = createRequire(import.meta.url);

/**
 * The country of each language key; Arabic is spoken in many countries, so it has the letter ain on a neutral
 * background.
 */
const countries = {
  au: "au",
  de: "de",
  en: "us",
  fr: "fr",
  gb: "gb",
  hk: "hk",
  it: "it",
  ja: "jp",
  pl: "pl",
  ptbr: "br",
  zh: "cn",
};

/** @param {string} country @returns {string} its flag, 640 by 480 */
const flagOf = (country) => readFileSync(require.resolve(`flag-icons/flags/4x3/${country}.svg`), "utf8");

/** @param {string} content @param {string} view */
const framed = (content, view) =>
  svg(
    20,
    13,
    element("clipPath", { id: "frame" }, box(0, 0, 20, 13, 2)) +
      element(
        "g",
        { "clip-path": "url(#frame)" },
        element("svg", { width: 20, height: 13, viewBox: view, preserveAspectRatio: "xMidYMid slice" }, content),
      ) +
      element("rect", {
        x: 0.25,
        y: 0.25,
        width: 19.5,
        height: 12.5,
        rx: 1.8,
        fill: "none",
        stroke: "#09144033",
        "stroke-width": 0.5,
      }),
  );

// the civil flag without the coat of arms, whose file would be larger than all other images together
const spain = box(0, 0, 640, 480, 0, "#AA151B") + box(0, 120, 640, 240, 0, "#F1BF00");
const arabic = box(0, 0, 20, 13, 0, "#1B7A5C") + placed(icon("ain", { line: p.white }, 2.2), 10, 6.6, 13);

export const drawFlags = () => {
  const flags = Object.entries(countries).map(([key, country]) => [
    `flag-${key}`,
    framed(flagOf(country), "0 0 640 480"),
  ]);
  return {
    light: {},
    dark: {},
    shared: {
      ...Object.fromEntries(flags),
      "flag-es": framed(spain, "0 0 640 480"),
      "flag-ar": framed(arabic, "0 0 20 13"),
    },
  };
};
