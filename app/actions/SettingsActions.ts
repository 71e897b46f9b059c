/** The settings, and the choices of the first run that are stored with them. */
export * from "./settings/savedSettings.ts";
