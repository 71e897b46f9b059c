import type { Theme } from "#app/du-do/defaultThemes.ts";
import { addresses } from "../pictures/index.ts";
import { type PictureKey, sharedPictureKeys, themedPictureKeys } from "./keys.ts";

/**
 * The images as theme values: each key's value is the URL of an image that scripts/pictures.mjs draws. An image's file
 * is named after its key, in the folder `light`, `dark` or, if both themes share it, `shared`.
 */

/** Keys that use the image of another key. */
const sameAs: Partial<Record<PictureKey, PictureKey>> = {
  "header-dex": "menu-dex",
  "proposals-refresh-icon": "menu-mixer-icon",
  "arrow-right-key-blue-icon": "arrow-right-blue-icon",
  "agenda-indicator-pending": "indicator-pending-icon",
  // in these two cases a theme can still have its own image
  "sidebar-balance-icon": "tab-icon-balance",
  "loader-animation-daemon-waiting-initial": "loader-animation-daemon-waiting",
};

const addressOf = (folder: "light" | "dark" | "shared", key: PictureKey): string => {
  const address = addresses[`${folder}/${key}`] ?? addresses[`shared/${key}`];
  if (address) return address;
  const other = sameAs[key];
  if (!other) throw new Error(`scripts/pictures.mjs draws no picture ${key}`);
  return addressOf(folder, other);
};

const drawn = (folder: "light" | "dark" | "shared", keys: readonly PictureKey[]): Theme =>
  Object.fromEntries(keys.map((key) => [key, `url('${addressOf(folder, key)}')`]));

export const lightPictures = drawn("light", themedPictureKeys);
export const darkPictures = drawn("dark", themedPictureKeys);
/** Images that both themes share. */
export const icons = drawn("shared", sharedPictureKeys);
