import type { Theme } from "#app/du-do/defaultThemes.ts";

export const lightPictures: Theme = {};
export const darkPictures: Theme = {};
export const icons: Theme = {};
