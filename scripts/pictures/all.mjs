// All images by folder: `light` and `dark` for one theme, `shared` for both.
import sharp from "sharp";
import { drawAnimations } from "./animations.mjs";
import { icon, svg } from "./draw.mjs";
import { drawFlags } from "./flags.mjs";
import { drawIcons } from "./icons.mjs";
import { appIcon, drawLogos, exchangeIcon } from "./logos.mjs";
import { drawMascot } from "./mascot.mjs";
import { drawScenes } from "./scenes.mjs";

/** @param {string} picture */
const png = (picture) => sharp(Buffer.from(picture)).png({ compressionLevel: 9 }).toBuffer();

export const drawAll = async () => {
  const sets = [drawIcons(), drawLogos(), drawMascot(), drawScenes(), drawFlags(), await drawAnimations()];
  /** @param {"light" | "dark" | "shared"} folder @returns {Record<string, string | Buffer>} */
  const merged = (folder) => Object.assign({}, ...sets.map((set) => set[folder]));
  return {
    light: merged("light"),
    dark: merged("dark"),
    shared: {
      ...merged("shared"),
      qrcode: await png(svg(108, 108, icon("qrcode", { line: "#4F86F7" }, 1.75), "2 2 20 20")),
      "tavrel-macos-1024-logo": await png(appIcon(1024)),
    },
  };
};

// larger icons would delay the windows
export const drawWindowIcons = async () => ({
  "icon.png": await png(appIcon(256)),
  "ruzazi.png": await png(exchangeIcon(256)),
});
