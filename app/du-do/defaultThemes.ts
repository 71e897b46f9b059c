/** A theme: a flat map from the name of a style variable (without its two hyphens) to its value. */
export type Theme = Readonly<Record<string, string>>;

export const DEFAULT_LIGHT_THEME_NAME = "light";
export const DEFAULT_DARK_THEME_NAME = "dark";

const shared = {
  "font-weight-light": "300",
  "font-weight-regular": "400",
  "font-weight-semi-bold": "600",
  "font-weight-bold": "700",
  "font-size-small": "1.3rem",
  "font-size-normal": "1.4rem",
  "font-size-regular": "1.6rem",
  "spacing-2": "1rem",
  "color-white": "#fff",
  "color-orange": "#ED6D47",
  "color-green": "#41BE53",
  // laid over the accent blue of a button, under its white text, which then has the contrast it needs
  "button-shade": "linear-gradient(#09144014, #09144014)",
};

/** What the controls need to be legible on their own; an application lays its own values over it. */
export const defaultLightTheme: Theme = {
  ...shared,
  "text-color": "#091440",
  "text-secondary-color": "#596D81",
  "text-link-color": "#1F5DDB",
  "color-gray": "#8997A5",
  "gray-7": "#3D5873",
  "color-blue-lighter": "#DCE8FF",
  "btn-disabled-background-color": "#E6EAED",
  "copyable-text-background-color": "#F3F5F6",
  "info-message-background": "#E9F8FE",
  "separator-color": "#E6EAED",
  "header-color": "#F3F5F6",
  "md-table-cell-border-color": "#C4CCD4",
  "md-table-odd-row-background": "#fff",
  "md-table-even-row-background": "#F3F5F6",
  "tab-active-color": "#2970FF",
  "tab-secondary-active-color": "#fff",
};

export const defaultDarkTheme: Theme = {
  ...shared,
  "text-color": "#E9F8FE",
  "text-secondary-color": "#B7DEEE",
  "text-link-color": "#8AB6FF",
  "color-gray": "#9DBDE6",
  "gray-7": "#B7DEEE",
  "color-blue-lighter": "#2F4F8F",
  "btn-disabled-background-color": "#2A4075",
  "copyable-text-background-color": "#1B2B54",
  "info-message-background": "#1B2B54",
  "separator-color": "#3A5891",
  "header-color": "#152042",
  "md-table-cell-border-color": "#3A5891",
  "md-table-odd-row-background": "#1B2B54",
  "md-table-even-row-background": "#223767",
  "tab-active-color": "#2970FF",
  "tab-secondary-active-color": "#223767",
};
