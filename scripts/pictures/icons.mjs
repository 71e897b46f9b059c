// The single icons: the drawing and the colours for each key. States and themes differ only in colour.
import { disc, element, icon, palette as p, placed, svg } from "./draw.mjs";

/** @import { Tone } from "./draw.mjs" */
/** @typedef {{ size?: number, width?: number, view?: string, height?: number }} Form */

/** Colours by theme. */
const tones = {
  // icons with a soft fill, for pages in the menu
  place: { light: { line: p.slate, fill: p.sky }, dark: { line: p.ice, fill: p.edge } },
  // icons without a fill, for actions
  plain: { light: { line: p.grey }, dark: { line: p.haze } },
  faint: { light: { line: p.stone, fill: p.line }, dark: { line: p.steel, fill: p.raised } },
  active: { light: { line: p.blue, fill: p.sky }, dark: { line: p.cyan, fill: p.edge } },
  good: { light: { line: "#17916B", fill: p.mint }, dark: { line: p.green, fill: "#24566F" } },
  strong: { light: { line: p.ink, fill: p.sky }, dark: { line: p.snow, fill: p.edge } },
};

/** Colours for both light and dark backgrounds. */
const steady = {
  blue: { line: "#4F86F7", fill: p.sky },
  grey: { line: p.stone, fill: p.line },
  white: { line: p.white },
  green: { line: p.green, fill: p.mint },
  orange: { line: p.orange, fill: p.rose },
  // dark lines on a pastel background, for marks on a disc
  onSky: { line: "#1F5DDB", fill: p.sky },
  onMint: { line: "#17694E", fill: p.mint },
  onRose: { line: "#B23A17", fill: p.rose },
  onStone: { line: p.slate, fill: p.line },
};

/** @template T @param {Record<string, T>} among @param {string} name @returns {T} */
const toned = (among, name) => {
  // Both colour tables go through this lookup, so T is a pair of light and dark tones when `among`
  // is `tones`, and a single tone when it is `steady`. The names of the two tables are separate:
  // "place" is known only to `tones` and "onSky" only to `steady`, so an entry moved from one icon
  // table to another usually needs a new tone name as well.
  const tone = among[name];
  // The icon tables hold tone names as plain strings, so the type checker accepts a mistyped one.
  // The throw stops `drawIcons` before it returns anything, instead of letting an undefined tone
  // travel on into the drawing. The message gives the tone's name but not the key of the icon that
  // asked for it.
  if (!tone) throw new Error(`there is no tone ${name}`);
  return tone;
};

/** @param {string} spec @param {Tone} tone @param {Form} form */
const drawn = (spec, tone, { size = 24, width = 1.75, view = "0 0 24 24", height = size }) =>
  svg(size, height, icon(spec, tone, width), view);

/** An icon on a disc. @param {string} spec @param {Tone} tone @param {number} [size] */
const badge = (spec, tone, size = 24) =>
  svg(size, size, disc(12, 12, 12, tone.fill) + placed(icon(spec, { line: tone.line }, 2.4), 12, 12, 15), "0 0 24 24");

/** A ticket with the icon of its status. @param {string} mark @param {Tone} tone @param {boolean} [dashed] */
const ticket = (mark, tone, dashed) => {
  // The paper takes both colours of the tone, so a fill of "none", as `solidTicket` passes for a
  // dashed ticket, leaves just the outline on whatever background the image is shown on.
  const paper = icon("ticket-blank:0", tone, 1.5);
  // The dash pattern sits on a group around the paper because SVG children inherit it from their
  // parent. The status mark is added outside this group and so keeps unbroken lines. When `dashed`
  // is left out it is undefined, which counts as false and gives the plain paper.
  const outline = dashed ? element("g", { "stroke-dasharray": "2.6 2.6" }, paper) : paper;
  // The mark comes after the outline because SVG paints in document order, and a filled paper
  // would otherwise cover it. It gets the line colour as its fill too, so that filled parts of a
  // mark have the same colour as its strokes. For a solid voted ticket the tone is white lines on
  // #23A982, which gives a white check on green. The point 12, 12 is the middle of the 24 by 24
  // view.
  return svg(24, 24, outline + placed(icon(mark, { line: tone.line, fill: tone.line }, 2.8), 12, 12, 11), "0 0 24 24");
};

/**
 * A ticket with the icon of its status, in one solid colour.
 * @param {string} mark
 * @param {string} colour
 * @param {boolean} [dashed]
 */
const solidTicket = (mark, colour, dashed) =>
  ticket(mark, { line: dashed ? colour : p.white, fill: dashed ? "none" : colour }, dashed);

/** The icon of an empty list. @param {string} spec @param {Tone} tone */
const emptiness = (spec, tone) =>
  svg(
    80,
    80,
    element("circle", {
      cx: 40,
      cy: 40,
      r: 37,
      fill: "none",
      stroke: tone.line,
      "stroke-width": 1.5,
      "stroke-dasharray": "4 6",
      "stroke-linecap": "round",
      opacity: 0.7,
    }) + placed(icon(spec, tone, 1.2), 40, 40, 42),
  );

/**
 * View boxes (left, top, width, height) that cut the 24 unit grid down to the arrow, so that the
 * small images have no wide empty border. Their proportions must match the size given in the form:
 * 7 by 14 fits 5 by 10, and 14 by 7 fits 10 by 5, both at a scale of about 0.71. With another
 * ratio the browser would add empty space on two sides. Opposite directions mirror each other
 * around the middle at 12: left covers 8 to 15 and right covers 9 to 16.
 */
const chevron = { left: "8 5 7 14", right: "9 5 7 14", up: "5 8 14 7", down: "5 9 14 7" };

/** @type {Record<string, [spec: string, tone: string, form?: Form]>} */
const themedIcons = {
  "menu-settings": ["settings:0", "place"],
  "menu-accounts": ["cards-stacked:1", "place"],
  "menu-governance": ["ballot:1", "place"],
  "menu-transactions": ["arrows-left-right", "place"],
  "menu-overview": ["layout-dashboard:0,2", "place"],
  "menu-privacy": ["shield:0", "place"],
  "menu-tickets": ["ticket:3", "place"],
  "menu-ln": ["bolt:0", "place"],
  "menu-trezor": ["key-device:0", "place"],
  "menu-dex": ["coins-swap:0,1", "place"],
  "menu-hamburger": ["menu-2", "place"],
  "menu-arrow": ["chevron-left", "place", { size: 12, width: 2.5 }],
  "menu-arrow-up": ["chevron-up", "place", { size: 12, width: 3 }],
  "menu-mixer-icon": ["refresh", "plain"],
  "menu-spvon-icon": ["link", "good"],
  "menu-spvoff-icon": ["link-off", "faint"],
  "menu-block-synced-icon": ["block-refreshed:2", "place"],
  "menu-cancel-rescan-icon": ["circle-x:0", "faint"],
  "tab-icon-balance": ["coins", "plain"],
  "tab-icon-transactions": ["arrows-left-right", "plain"],
  "tab-icon-tickets": ["ticket", "plain"],

  "create-wallet-icon": ["wallet+plus", "active"],
  "wallet-gray-icon": ["wallet", "faint"],
  blockchain: ["chain:0,1,2", "active"],
  "blockchain-default": ["chain:0,1", "place"],
  "blockchain-initial": ["chain:0", "faint"],
  "onboarding-checkcircle": ["circle-check:0", "good", { width: 2.2 }],
  "wallet-tutorial-check-circle": ["circle-check:0", "active"],
  "x-grey": ["x", "plain", { size: 12, width: 2.5, view: "4 4 16 16" }],
  "help-getstared": ["help:0", "place"],

  "header-transactions": ["arrows-left-right", "place", { size: 30, width: 1.5 }],
  "header-governance": ["ballot:1", "place", { size: 30, width: 1.5 }],
  "header-tickets": ["ticket:3", "place", { size: 30, width: 1.5 }],
  "header-accounts": ["cards-stacked:1", "place", { size: 30, width: 1.5 }],
  "header-lightning": ["bolt:0", "place", { size: 30, width: 1.5 }],
  "header-security": ["shield:0", "place", { size: 30, width: 1.5 }],
  "header-trezor": ["key-device:0", "place", { size: 30, width: 1.5 }],

  "help-docs": ["book-2:0", "active", { size: 35, width: 1.4 }],
  "help-github": ["git-branch:0,1,2", "active", { size: 35, width: 1.4 }],
  "help-forum": ["bubbles:0,1", "active", { size: 35, width: 1.4 }],
  "help-stakepools": ["tickets-pool:0", "active", { size: 35, width: 1.4 }],
  "help-matrix": ["chat-grid:0", "active", { size: 35, width: 1.4 }],
  "help-blockchain-explorer": ["blocks-lens:0", "active", { size: 35, width: 1.4 }],
  "help-constitution": ["script:0", "active", { size: 35, width: 1.4 }],
  "help-star": ["star:0", "active", { size: 35, width: 1.4 }],
  "help-external-default": ["external-link", "faint", { size: 16, width: 2 }],
  "help-external-hover": ["external-link", "active", { size: 16, width: 2 }],
  "help-expand-default": ["maximize", "faint", { size: 16, width: 2 }],
  "help-expand-hover": ["maximize", "active", { size: 16, width: 2 }],

  "agenda-close-icon": ["x", "strong", { size: 16, width: 2 }],
  "agenda-card-kebab": ["dots-vertical:0,1,2", "plain"],

  "tickets-info-icon": ["info-circle:0", "place", { size: 20 }],
  "tickets-cogs-opened-icon": ["settings", "plain", { size: 20 }],
  "stakepool-stats-icon": ["chart-donut", "plain", { size: 20 }],
  "stakepool-stats-active-icon": ["chart-donut:0", "place", { size: 20 }],
  "vote-time-stats-icon": ["clock", "plain", { size: 20 }],
  "vote-time-stats-active-icon": ["clock:0", "place", { size: 20 }],
  "stakerewards-stats-icon": ["chart-bar", "plain", { size: 20 }],
  "stakerewards-stats-active-icon": ["chart-bar:0,1,2", "place", { size: 20 }],
  "ticket-reward-icon": ["coin-peak:0", "good", { size: 20 }],
  "time-lock-icon": ["clock+lock:0", "plain", { size: 20 }],

  "arrow-right-gray-icon": ["chevron-right", "faint", { size: 5, height: 10, width: 2.2, view: chevron.right }],
  "send-self-default": ["user+arrow-right", "plain", { size: 20 }],
  "send-self-hover": ["user+arrow-right", "active", { size: 20 }],
  "send-all-default": ["wallet+arrow-right", "plain", { size: 20 }],
  "send-all-hover": ["wallet+arrow-right", "active", { size: 20 }],
  "search-icon": ["search", "plain", { size: 16, width: 2 }],
  "sort-by-icon": ["sort-descending", "plain", { size: 20 }],
  "contextbutton-eye-default-icon": ["eye", "plain", { size: 20, width: 1.9 }],
  "tx-details-arrow-left": ["arrow-long-right", "faint", { size: 43, height: 24, width: 2, view: "0 0 43 24" }],
  "select-arrow-up": ["caret-up:0", "plain", { size: 10 }],
  "info-icon": ["info-circle", "plain", { size: 20 }],
  eye: ["eye", "place", { size: 20 }],
  "eye-disabled": ["eye-off", "faint", { size: 20 }],
  "right-arrow": ["arrow-right", "place", { size: 16, width: 2 }],
  password: ["key", "plain", { size: 20 }],

  "accounts-default": ["card:0", "place", { size: 20 }],
  "accounts-imported": ["card:0+key", "place", { size: 20 }],
  "backup-icon": ["device-floppy:0+arrow-down", "place", { size: 20 }],
  "mixed-account-icon": ["card-whole:0", "good", { size: 20 }],
  "unmixed-account-icon": ["card-half:0", "place", { size: 20 }],

  "ln-wallet-creation-warning-arrow": ["chevron-left", "plain", { size: 30, width: 1.5 }],
  "ln-confirmed-balance-icon": ["coin-peak:0+check", "good", { size: 20 }],
  "ln-unconfirmed-balance-icon": ["coin-peak:0+clock", "place", { size: 20 }],
  "ln-total-account-balance-icon": ["coin-peak:0+sum", "place", { size: 20 }],
  "ln-open-channels-icon": ["pipe:0,1", "good", { size: 20 }],
  "ln-capacity-icon": ["gauge:0", "place", { size: 20 }],
  "ln-nodes-icon": ["topology-star-3", "place", { size: 20 }],
  "ln-channels-icon": ["pipe:0,1", "place", { size: 20 }],
  "ln-network-capacity-icon": ["world:0", "place", { size: 20 }],
};

/** Icons that are the same in both themes. @type {Record<string, [spec: string, tone: string, form?: Form]>} */
const steadyIcons = {
  "blue-checkmark": ["check", "blue", { size: 10, height: 7, width: 3, view: "3 5.5 18 13" }],
  "lightning-icon": ["bolt:0", "blue", { size: 20 }],
  "ln-invoice-icon": ["file-invoice:1", "blue", { size: 20 }],
  "ln-nodes-eye-icon": ["eye:0", "blue", { size: 20 }],
  "lock-checkmark": ["lock:0+check", "blue", { size: 30 }],
  "lookup-icon": ["search", "blue", { size: 16, width: 2.2 }],
  "plus-icon": ["plus", "white", { size: 10, width: 3 }],
  "tz-wipe-device": ["key-device-bare:0+eraser", "blue", { size: 40, width: 1.3 }],
  "tz-recover-device": ["key-device-bare:0+arrow-back-up", "blue", { size: 40, width: 1.3 }],
  "tz-init-device": ["key-device-bare:0+sparkles", "blue", { size: 40, width: 1.3 }],
  "tz-backup-device": ["key-device-bare:0+device-floppy", "blue", { size: 40, width: 1.3 }],
  "tz-create-bt": ["key-device:0", "blue", { size: 40, width: 1.3 }],

  "ticket-small-icon": ["ticket:3", "blue", { size: 16, width: 2 }],
  "tickets-minus-icon": ["minus", "white", { width: 2.5 }],
  "tickets-plus-icon": ["plus", "white", { width: 2.5 }],
  "tickets-cogs-closed-icon": ["settings:0", "grey", { size: 20 }],
  "ticket-lifecycle-icon": ["rotate-clockwise-2+ticket", "blue", { size: 20 }],
  "what-is-staking-icon": ["ticket+help", "blue", { size: 20 }],

  "agenda-card-kebab-disabled": ["dots-vertical", "grey"],
  "agenda-card-kebab-hover": ["dots-vertical:0,1,2", "blue"],
  "agenda-indicator-finished": ["circle-check:0", "onMint", { size: 16 }],
  "agenda-stripe": ["line-dashed", "grey", { size: 24 }],

  "arrow-down-key-blue-icon": ["chevron-down", "blue", { size: 10, height: 5, width: 2.2, view: chevron.down }],
  "arrow-down-mid-blue-icon": ["chevron-down", "grey", { size: 10, height: 5, width: 2.2, view: chevron.down }],
  "arrow-right-blue-icon": ["chevron-right", "blue", { size: 5, height: 10, width: 2.2, view: chevron.right }],
  "arrow-left-white": ["chevron-left", "white", { size: 12, width: 3 }],
  "checkmark-blue-icon": ["check", "blue", { size: 16, width: 2.5 }],
  "checkmark-grey-icon": ["check", "grey", { size: 15, width: 2.5 }],
  "checkmark-context-icon": ["check", "green", { size: 12, width: 3 }],
  "contextbutton-eye-disabled-icon": ["eye", "grey", { size: 20, width: 1.5 }],
  "search-icon-hover": ["search", "blue", { size: 18, width: 2 }],
  "close-wallet-icon": ["door-exit", "white", { size: 13, width: 2.2 }],

  "account-rename-icon": ["pencil", "blue", { size: 20 }],
  "hide-account-icon": ["eye-off", "blue", { size: 16 }],
  "show-account-icon": ["eye", "blue", { size: 16 }],
  "show-pubkey-icon": ["key", "blue", { size: 16, width: 2 }],
  "hide-pubkey-icon": ["key-off", "blue", { size: 16, width: 2 }],
  "generate-addr-icon": ["file-plus:1", "blue", { size: 20 }],
  "watch-only-icon": ["binoculars", "blue", { size: 20 }],

  "bell-notification-icon": ["bell", "white", { size: 14, width: 2.2 }],
  "indicator-confirmed-icon": ["check", "green", { size: 10, width: 3.5 }],
  "indicator-invalid-icon": ["x", "grey", { size: 14, width: 2.5 }],
  "indicator-pending-icon": ["clock", "blue", { size: 10, width: 2.5 }],
  "password-inactive-icon": ["key", "grey", { size: 20 }],
  "rebroadcast-transaction-icon": ["repeat", "blue", { size: 20 }],
  "send-all-disabled": ["wallet+arrow-right", "grey", { size: 20 }],

  "launcher-wallet-delete": ["trash", "grey", { size: 21 }],
  "launcher-wallet-delete-hover": ["trash:3", "orange", { size: 21 }],
  "restore-wallet-icon": ["wallet+arrow-back-up", "green", { size: 30, width: 1.6 }],
  "buy-tavrel-icon": ["coin-bag:0", "blue", { size: 20 }],
  "chat-bubbles": ["bubbles:0,1", "blue", { size: 30, width: 1.5 }],
};

/** Icons on a disc. @type {Record<string, [spec: string, tone: string, size: number]>} */
const discIcons = {
  "minus-big-icon": ["minus", "onRose", 30],
  "minus-small-icon": ["minus", "onRose", 20],
  "plus-big-icon": ["plus", "onMint", 30],
  "plus-small-icon": ["plus", "onMint", 20],
  "mixed-transaction-icon": ["arrows-shuffle", "onSky", 20],
  "ticketfee-transaction-icon": ["percentage", "onStone", 20],
  "info-warning-icon": ["alert-triangle", "onRose", 30],
  "notification-success-icon": ["check", "onMint", 22],
  "notification-error-icon": ["x", "onRose", 22],
  "warning-input-icon": ["exclamation-mark", "onRose", 16],
};

/** @type {Record<string, { mark: string, tone: string, solid: string }>} */
const ticketStates = {
  unmined: { mark: "dots", tone: "onStone", solid: p.stone },
  immature: { mark: "seedling", tone: "onMint", solid: "#5BA58E" },
  live: { mark: "dot:0", tone: "onSky", solid: "#4F86F7" },
  voted: { mark: "check", tone: "onMint", solid: "#23A982" },
  missed: { mark: "gap", tone: "onRose", solid: p.orange },
  expired: { mark: "hourglass", tone: "onStone", solid: p.grey },
  revoked: { mark: "arrow-back-up", tone: "onRose", solid: "#B8674F" },
};

/** The dots in the legend of a chart. */
const legends = {
  available: "#2971ff",
  locked: "#0c1e3e",
  sent: "#fd704a",
  received: "#41bf53",
  active: "#2971ff",
  voted: "#2ed7a2",
};

/** @typedef {Record<"light" | "dark" | "shared", Record<string, string>>} Pictures */

/** @returns {Pictures} */
export const drawIcons = () => {
  /** @type {Pictures} */
  const pictures = { light: {}, dark: {}, shared: {} };
  // An entry without a form gets an empty object here, and `drawn` then fills in each missing
  // value by itself: size 24, width 1.75, the full 24 unit view, and a height equal to the size.
  // "menu-arrow" gives only size 12 and width 2.5, so it becomes 12 by 12 and still shows the full
  // view, at half scale.
  for (const [key, [spec, tone, form = {}]] of Object.entries(themedIcons)) {
    // The const cast keeps the two strings as literal types. Without it `theme` would be a plain
    // string, and the type checker would not accept it as a key of `pictures` or of a tone pair.
    for (const theme of /** @type {const} */ (["light", "dark"])) {
      // The spec and the form are the same for both themes and only the tone changes, so each key
      // of this table ends up in both `light` and `dark` with the same shape and size. For
      // "menu-spvon-icon" the tone "good" gives #17916B lines in light and `p.green` lines in
      // dark.
      pictures[theme][key] = drawn(spec, toned(tones, tone)[theme], form);
    }
  }
  // From here on the loops all write into `shared`. A key that occurs in two of these tables would
  // be replaced by the later loop without an error, so keys must be unique across all of them,
  // including the names built from ticket states and legends.
  for (const [key, [spec, tone, form = {}]] of Object.entries(steadyIcons)) {
    // A steady tone is passed on whole, since it has no light and dark halves to choose from.
    pictures.shared[key] = drawn(spec, toned(steady, tone), form);
  }
  // A disc needs a tone with both colours: `badge` paints the disc with the fill and gives the
  // icon only the line colour. "white" has no fill and therefore does not suit this table. The
  // disc has radius 12 in a 24 unit view, so it touches the edges of the image at any size; at
  // size 30 it is 30 pixels across.
  for (const [key, [spec, tone, size]] of Object.entries(discIcons)) {
    pictures.shared[key] = badge(spec, toned(steady, tone), size);
  }
  // Each state gives two pictures under related names, such as `ticket-live-icon` in a pastel tone
  // and `ticket-live` in the solid colour. The state's key becomes part of both names, so renaming
  // a state renames its pictures too.
  for (const [state, { mark, tone, solid }] of Object.entries(ticketStates)) {
    // The dashes depend on the key itself and not on a field of the entry, so a renamed "unmined"
    // would silently get an unbroken outline and a filled solid ticket.
    const dashed = state === "unmined";
    // Outline and mark share the line colour of the steady tone, and its pastel fill colours the
    // paper.
    pictures.shared[`ticket-${state}-icon`] = ticket(mark, toned(steady, tone), dashed);
    // The solid colour is a colour value and not a tone name, so it skips `toned`. For a dashed
    // ticket it colours the lines and the paper stays unfilled; for the others it fills the paper
    // and the lines are white.
    pictures.shared[`ticket-${state}`] = solidTicket(mark, solid, dashed);
  }
  // `available` and `active` have the same colour but remain separate entries, because each name
  // produces its own key.
  for (const [name, colour] of Object.entries(legends)) {
    // Centre and radius are half of the 7 unit side, so the dot exactly fills its image. A new
    // size has to change all of these numbers together.
    pictures.shared[`legend-${name}`] = svg(7, 7, disc(3.5, 3.5, 3.5, colour));
  }
  // The pictures set by hand follow the spreads, so they would win over a table entry with the
  // same key. They are here because they do not fit the tables: the "self-transaction-icon" is a
  // disc whose tone changes with the theme, while `discIcons` holds only steady ones, and the
  // empty list drawings use `emptiness` with a tone that has no fill. "dummy-icon" is an image of
  // 20 by 20 with no content, so its key still yields a valid picture that takes up space but
  // shows nothing.
  return {
    light: {
      ...pictures.light,
      "sidebar-balance-icon": drawn("coins", tones.place.light, {}),
      "self-transaction-icon": badge("repeat", steady.onStone, 20),
      "no-tx-icon": emptiness("arrows-left-right", { line: p.stone }),
    },
    dark: {
      ...pictures.dark,
      "self-transaction-icon": badge("repeat", { line: p.snow, fill: p.edge }, 20),
      "no-tx-icon": emptiness("arrows-left-right", { line: p.steel }),
    },
    shared: {
      ...pictures.shared,
      "ticket-voted-grey-icon": ticket("check", { line: p.stone, fill: "none" }),
      "no-tickets-icon": emptiness("ticket", { line: p.stone }),
      "stats-disabled-icon": emptiness("chart-bar", { line: p.stone }),
      "dummy-icon": svg(20, 20, ""),
    },
  };
};
