import type { Theme } from "#app/du-do/defaultThemes.ts";
import { addresses } from "../pictures/index.ts";
import { type PictureKey, sharedPictureKeys, themedPictureKeys } from "./keys.ts";

/**
 * The pictures as theme values: each key's value is the address of a picture that scripts/pictures.mjs draws. A picture
 * is named by its key and lies in `light`, `dark` or, when both themes show it, in `shared`.
 */

/** Keys that show the picture of another key. */
const sameAs: Partial<Record<PictureKey, PictureKey>> = {
  "header-dex": "menu-dex",
  "proposals-refresh-icon": "menu-mixer-icon",
  "arrow-right-key-blue-icon": "arrow-right-blue-icon",
  "agenda-indicator-pending": "indicator-pending-icon",
  // each theme may still have a picture of its own for these two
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
/** Pictures that both themes share. */
export const icons = drawn("shared", sharedPictureKeys);
