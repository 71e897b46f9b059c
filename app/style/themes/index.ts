import type { Theme } from "#app/du-do/defaultThemes.ts";
import { darkPictures, icons, lightPictures } from "./pictures.ts";
import { darkOnly, lightOnly, values } from "./values.ts";

/** The two themes of the page, which override the control kit's default themes. */

const column = (index: 0 | 1) => Object.fromEntries(Object.entries(values).map(([key, pair]) => [key, pair[index]]));

/** Sizes and fonts; the same in both themes. */
export const sharedTheme: Theme = {
  "spacing-extra-small": "0.5rem",
  "spacing-small": "1rem",
  "spacing-medium": "2rem",
  "spacing-large": "3rem",
  "sidebar-width": "296px",
  "sidebar-width-reduced": "60px",
  "font-family-monospace": "'Source Code Pro', monospace",
  "font-family-regular": "'Source Sans Pro', sans-serif",
  "font-family-regular-semi-bold": "'Source Sans Pro Semi Bold', sans-serif",
  "disabled-box-shadow-color": "rgba(0, 0, 0, 0.1)",
  "disabled-box-shadow": "0 1px 1px var(--disabled-box-shadow-color)",
};

export const lightTheme: Theme = { ...column(0), ...lightOnly, ...lightPictures };
export const darkTheme: Theme = { ...column(1), ...darkOnly, ...darkPictures };

export { icons };
