/**
 * Colours and shadows of the two themes, side by side: [light, dark].
 *
 * Every plain colour comes from the two scales below, so that all keys match. Text has a contrast of at least 4.5 on
 * its backgrounds (see themes.test.ts).
 */

// light scale: dark text on a light background
const ink = "#091440";
/**
 * Secondary text and hovered strokes, but also a ground for white labels, with about 7.4 between
 * them. It still has about 6.1 on line, so the pale buttons use it for their text.
 */
const slate = "#3D5873";
/**
 * Quiet text for paper and fog, where it has about 5.3 and 4.9. On line it would have only about
 * 4.4, below the limit of the test.
 */
const grey = "#596D81";
/**
 * About 3.0 on paper, too faint for ordinary text; here it marks the disabled input.
 */
const stone = "#8997A5";
/**
 * Visible borders, chart axes and the ground of disabled small buttons. Its counterpart in the
 * dark theme is edge, or steel for the step indicators.
 */
const mist = "#C4CCD4";
/**
 * Separators and fine borders, and the ground of pale buttons and account names. Darkening it
 * lowers the contrast of the slate and ink texts on it.
 */
const line = "#E6EAED";
/**
 * The second surface, a little darker than paper, for containers and several hovered rows.
 * background-container-opaque repeats its digits with an alpha, so change both together.
 */
const fog = "#F3F5F6";
/**
 * The page's own surface in the light theme. It equals white but is kept apart: another page
 * colour must not change the labels on coloured buttons.
 */
const paper = "#fff";
/**
 * The ground of the loader and of copied text. The same colour as snow, which serves as text in
 * the dark theme.
 */
const skyTint = "#E9F8FE";
/**
 * Ground for highlights and the coinjoin sum, on which slate has about 6.0.
 */
const blueTint = "#DCE8FF";

// dark scale: light text on a dark background
const deep = "#152042";
/**
 * Side bar, loader and governance tabs: the darkest surface of this scale. The scale gets lighter
 * from here to snow.
 */
const night = "#1B2B54";
/**
 * Containers, which are darker than the card around them, as fog is darker than paper.
 * background-container-opaque repeats these digits with the alpha E6, 230 / 255 or about 0.9.
 */
const dusk = "#1f325f";
/**
 * Between night and card, for the lower part of modals and the hovered menu tab. The dark value of
 * grey-2 repeats it.
 */
const card = "#223767";
/**
 * The counterpart of paper, and so the ground on which the test measures the longest list of
 * texts. A lighter card lowers the contrast of all light text on it.
 */
const raised = "#2A4379";
/**
 * Hovering makes a dark surface lighter, where the light theme makes it darker. Active toggles and
 * the active Lightning tab use it too.
 */
const edge = "#3A5891";
/**
 * Borders and separators, and also the ground of the back button, where snow has about 6.5.
 */
const steel = "#3C62B0";
/**
 * Ground for white labels, at about 5.9, and the colour of step indicators. As text on card it
 * would have only about 2.0, so as a text colour it stands just for the disabled input.
 */
const haze = "#9DBDE6";
/**
 * Quiet text such as labels and placeholders, about 6.0 on card. It pairs mostly with grey.
 */
const ice = "#B7DEEE";
/**
 * Descriptions and longer text, brighter than haze; it pairs with slate in some keys and with grey
 * in others.
 */
const snow = "#E9F8FE";

// both
const blue = "#2970FF";
/**
 * The pressed-looking partner of blue for links and inputs in the light theme. In the dark one,
 * links turn cyan instead.
 */
const blueHover = "#1F5DDB";
/**
 * Has about 6.8 on card but only about 1.7 on white, which is why cyan-bold has a darker blue of
 * its own in the light theme.
 */
const cyan = "#6ed3f3";
/**
 * Labels on coloured buttons, the same in both themes whatever their surfaces are.
 */
const white = "#fff";

/**
 * index.ts takes element 0 of each pair for the light theme and element 1 for the dark one, so a
 * swapped pair shows up in both. A var(...) value follows its target within the same theme: with
 * tab-text-color, changing sidebar-menu-link changes the tabs as well. Shadows cannot use the
 * constants, so they repeat them as numbers: rgba(9, 20, 64, ...) is ink, #091440, and rgba(41,
 * 112, 255, ...) is blue. The satisfies clause demands two texts for each key yet keeps the keys'
 * exact names.
 */
export const values = {
  // surfaces
  "background-back-color": [paper, card],
  "background-container": [fog, night],
  "background-container-opaque": ["#F3F5F6E6", "#1B2B54E6"],
  "background-container-hover": ["#EAEEF1", raised],
  "background-hovered": [fog, raised],
  "background-copy-color": [skyTint, raised],
  "background-address-copy-color": [fog, night],
  "loader-bg": [skyTint, deep],
  "tooltip-container": [ink, "#0C1530"],
  "txdetails-top-bg": ["#f9fafa", dusk],
  "sidebar-color": ["#f9fafa", deep],
  "onboard-toolbar-background": [paper, deep],
  "onboard-toolbar-shadow": ["rgba(9, 20, 64, 0.12)", "rgba(4, 9, 28, 0.4)"],

  // inputs, strokes and borders
  "input-color-default": [ink, snow],
  "input-color-hovered": [slate, white],
  "input-color-focused": [ink, white],
  "input-color-disabled": [stone, steel],
  "input-color-shadow": ["rgba(9, 20, 64, 0.14)", "rgba(4, 9, 28, 0.36)"],
  "input-color": ["#2970ff", "#2970ff"],
  "input-color-blue-shadow": ["rgba(41, 112, 255, 0.28)", "rgba(41, 112, 255, 0.4)"],
  "input-color-hover": [blueHover, "#1F62E6"],
  "input-placeholder-color": ["#667888", haze],
  "input-copy-hover-color": [blueTint, raised],
  "stroke-color-default": [white, white],
  "stroke-color-hovered": [slate, ice],
  "stroke-color-focused": [blue, blue],
  "select-stroke-color": [mist, edge],
  "select-border": [mist, edge],
  "combobox-outer-bottom-border": [line, edge],
  "combobox-restore-border": [mist, edge],
  "modal-stroke-color": [line, edge],
  "white-border": [line, edge],
  "short-separator-border": [line, raised],

  // text, links and buttons
  "button-text": [white, white],
  "white-button-text": [white, white],
  "title-text-and-button-background": [ink, snow],
  "title-text-and-button-background-hovered": [slate, ice],
  "title-text-and-button-background-drop-shadow": ["rgba(9, 20, 64, 0.21)", "rgba(4, 9, 28, 0.4)"],
  "account-button-hover": [line, raised],
  "link-color": ["#2970ff", blue],
  "link-hover-color": [blueHover, cyan],
  "accent-color": ["#2ed8a3", "#2ed8a3"],
  "blue-highlight-background": [blueTint, "#2F4F8F"],
  "cyan-bold": ["#0B7596", cyan],
  "header-desc-color": [grey, ice],
  "settings-desc": [grey, ice],
  "small-button-shadow": ["rgba(9, 20, 64, 0.16)", "rgba(4, 9, 28, 0.36)"],
  "small-button-bg": [blue, blue],
  "small-button-disabled-bg": [mist, edge],
  "secondary-cvui-button-bg": [slate, steel],
  "back-button-bg": [line, edge],
  "back-button-text": [slate, snow],
  "back-button-dark-text": [ink, snow],
  "info-modal-button-bg": [line, "#2F4F8F"],
  "info-modal-button-text": [slate, snow],
  "wallet-close-button-bg": [slate, steel],
  "wallet-close-button-text": [white, white],
  "launcher-link-color": ["#536076", "var(--disabled-color)"],
  "icons-shadow": ["rgba(0, 0, 0, 0.12)", "#09144036"],
  "icons-shadow-hover": ["rgba(0, 0, 0, 0.32)", "#09144036"],

  // states and votes
  "disabled-color": ["#8997a5", "#3C62B0"],
  "disabled-background-color": [line, "#2A4075"],
  "disabled-background-color-lighter": [fog, "#263C6F"],
  "disabled-background-color-dark": ["#EDF0F2", card],
  "success-text-color": ["#41be53", "#41be53"],
  "error-text-color": ["#fd714b", "#fd714b"],
  "error-red": ["#ED6D47", "#ED6D47"],
  "error-red-hover": ["red", "red"],
  "vote-yes-color": ["#41be53", "#2ed8a3"],
  "vote-no-color": ["#ed6d47", "#f2734f"],
  "vote-abstain-color": ["#596d81", "#596d81"],
  "alert-icon-bg-color": ["#feb8a5", "#feb8a5"],

  // named palette
  "accent-blue": ["#2970FF", "#2970FF"],
  "grey-2": ["#F3F5F6", "#1f325f"],
  "grey-3": ["#E6EAED", "#E6EAED"],
  "grey-5": ["#8997A5", "#3c62b0"],
  "grey-6": ["#596D81", "#B7DEEE"],
  "grey-7": ["#3D5873", "#608ace"],
  "light-green": ["#C6ECCB", "#C6ECCB"],
  "green-2": ["#2ED8A3", "#2ED8A3"],
  orange: ["#ED6D47", "#ED6D47"],
  "main-dark-blue": ["#091440", "#e9f8fe"],
  "light-blue": ["#D4F0FD", "#D4F0FD"],

  // tabs and toggles
  "tab-text": [grey, haze],
  "tab-text-active-hover": [ink, snow],
  "tabbed-page-header-bg": [paper, card],
  "tabbed-page-header-active-bg": [fog, night],
  "tabbed-page-header-text": [grey, ice],
  "menutab-hover": [fog, dusk],
  "tab-default-color": ["var(--sidebar-color)", "var(--sidebar-color)"],
  "tab-default-background": ["var(--sidebar-color)", "var(--sidebar-color)"],
  "tab-active-background": ["var(--background-back-color)", "var(--background-back-color)"],
  "tab-text-active-color": ["var(--input-color-default)", "var(--input-color-default)"],
  "tab-text-color": ["var(--sidebar-menu-link)", "var(--sidebar-menu-link)"],
  "tab-default-background-tabbedpage": ["var(--background-back-color)", "var(--background-back-color)"],
  "tab-default-border-tabbedpage": ["var(--background-back-color)", "var(--background-back-color)"],
  "tab-default-background-tabbedpage-proposals": ["var(--governance-tab-bg)", "var(--governance-tab-bg)"],
  "tab-active-background-tabbedpage-proposals": ["var(--governance-tab-bg)", "var(--governance-tab-bg)"],
  "tab-default-border-tabbedpage-proposals": ["var(--governance-tab-bg)", "var(--governance-tab-bg)"],
  "tab-active-border-tabbedpage-proposals": ["var(--grey-7)", "var(--grey-7)"],
  "tab-text-color-sidebar": ["#3D5873", "var(--tab-text-color)"],
  "text-toggle-button-active-bg": [paper, raised],
  "text-toggle-button-active-text": [ink, snow],
  "text-toggle-button-border": [line, edge],
  "text-toggle-button-bg": [fog, night],
  "text-toggle-button-inactive-text": [grey, haze],
  "text-toggle-bg": ["var(--grey-3)", night],

  // side bar, launcher and start-up
  "sidebar-bottom-light-text-color": [grey, haze],
  "sidebar-menu-link": [grey, haze],
  "linear-progress-text": [ink, snow],
  "wallet-label": [ink, snow],
  "new-wallet-label": [ink, snow],
  "selected_wallet-label": [ink, snow],
  "wallet-desc": [grey, haze],
  "getstarted-menu-color": [grey, haze],
  "tutorial-header": [ink, snow],
  "step-indicator": [mist, steel],
  "wallet-tutorial-text": [slate, ice],
  "wallet-tutorial-link": [blue, cyan],
  "wallet-tutorial-step-indicator": [mist, steel],
  "display-wallet-gradient-right": [line, edge],
  "display-wallet-gradient-selected-right": ["#6ed3f3", "#6ed3f3"],
  "seedword-number-color": [grey, ice],
  "seedword-select-border-default-text-color": [grey, haze],
  "seedword-select-border-default-border-color": [mist, edge],
  "seedword-select-border-default-hover-border-color": [blue, cyan],
  "seedword-select-border-default-hover-text-color": [slate, ice],
  "seedword-label-bg": [fog, night],
  "seedword-label-border": [line, edge],
  "seedword-label-text": ["var(--grey-5)", haze],
  "seedword-button-text": ["var(--main-dark-blue)", "var(--info-modal-button-text)"],
  "seedword-button-invalid-bg": ["#FDECE7", "#5A3A52"],
  "tavrel-logo-icon-color": ["var(--input-color-default)", "var(--input-color-default)"],

  // transactions, accounts, charts and tickets
  "tx-history-background-hover": ["#FAFBFC", raised],
  "tx-detail-text": [slate, ice],
  "tx-detail-raw-shadow": ["rgba(9, 20, 64, 0.1)", "rgba(4, 9, 28, 0.36)"],
  "transaction-account-name-bg": [line, "#2F4F8F"],
  "account-text": [ink, snow],
  "account-pubkey-text": [grey, ice],
  "account-row-hover": ["#FAFBFC", raised],
  "overview-balance-label": ["var(--grey-6)", haze],
  "chart-axis-stroke": [mist, edge],
  "chart-axis-text": [grey, haze],
  "chart-cursor-color": ["rgba(9, 20, 64, 0.06)", "rgba(233, 248, 254, 0.08)"],
  "home-content-link": ["var(--main-dark-blue)", snow],
  "filter-menu-arrow": [grey, haze],
  "filter-menu-bg-hover": [fog, raised],
  "modal-text": [slate, ice],
  "modal-bottom": [fog, dusk],
  "no-more-tickets-indicator-bg": [line, dusk],
  "send-transaction-border": ["var(--grey-3)", edge],
  "purchase-ticket-border": ["var(--grey-3)", edge],
  "stakeinfo-value": ["var(--main-dark-blue)", snow],
  "stakeinfo-border": ["var(--grey-3)", edge],
  "purchase-label": ["var(--grey-7)", ice],

  // governance
  "agenda-card-bottom-cfg": ["var(--grey-6)", haze],
  "proposal-text-markdown": [paper, "var(--background-container)"],
  "governance-tab-bg": ["var(--grey-3)", deep],
  "governance-header-balance-bg": ["var(--color-blue-lighter)", "var(--blue-highlight-background)"],
  "civara-button-bg": ["var(--accent-blue)", steel],
  "governance-nav-button-bg": ["var(--grey-3)", raised],
  "refresh-proposals": ["var(--small-button-bg)", "var(--civara-button-bg)"],
  "agenda-preference": ["var(--main-dark-blue)", "var(--grey-2)"],

  // privacy
  "coinjoin-sum-color": [blueTint, "#2F4F8F"],
  "coinjoin-sum-text-color": [slate, snow],
  "privacy-balance-color": [ink, snow],
  "privacy-balance-label-color": [grey, haze],
  "privacy-balance-mixed-label-color": ["#1B7A5C", "#2ed8a3"],
  "privacy-mixer-status-color": [slate, ice],
  "mixer-settings-label": [slate, ice],
  "mixer-settings-disabled": [grey, haze],

  // Lightning
  "ln-autopilot-switch-desc": ["var(--grey-5)", haze],
  "ln-nav-button-bg": ["var(--grey-3)", raised],
  "ln-active-tab-bg": [paper, raised],
  "ln-active-tab-color": ["var(--main-dark-blue)", snow],
  "ln-close-channel-button-bg": ["var(--grey-7)", steel],
  "ln-close-channel-button-text": [white, white],

  // hardware wallet
  "trezor-line-color": [line, edge],
  "trezor-pin-bt-border": [mist, edge],
} as const satisfies Record<string, readonly [light: string, dark: string]>;

/** Keys that only one theme has; in the other, the variable is unset. */
export const lightOnly = {
  "ease-in-out-quart": "cubic-bezier(0.77, 0, 0.175, 1)",
  "tab-active-background-sidebar": "var(--input-color-default)",
} as const;

/**
 * Spread after the dark column, so a key that is also in values would take its dark colour from
 * here. A pair in values may refer to these keys in its dark half; in the light half the test
 * reports such a reference unless the kit's defaults have the key.
 */
export const darkOnly = {
  "button-icon-color-1": cyan,
  "button-icon-color-2": snow,
} as const;

/** Older configurations have another name for the dark theme, and an edited file may contain any value. */
export const isDark = (storedTheme: unknown): boolean => String(storedTheme).includes("dark");
