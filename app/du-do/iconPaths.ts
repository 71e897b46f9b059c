/*
 * Turns SVG sources, imported as text through `?raw`, into lists of path data under the names that
 * the application uses for icons. The conversion runs once, when the module is loaded, and one
 * drawing made here is added to the result. Only a `<path>` whose first attribute is `d` is read;
 * other shapes are dropped silently.
 */
import alert from "@tabler/icons/outline/alert-triangle.svg?raw";
import binoculars from "@tabler/icons/outline/binoculars.svg?raw";
import bolt from "@tabler/icons/outline/bolt.svg?raw";
import check from "@tabler/icons/outline/check.svg?raw";
import chevronDown from "@tabler/icons/outline/chevron-down.svg?raw";
import chevronLeft from "@tabler/icons/outline/chevron-left.svg?raw";
import chevronRight from "@tabler/icons/outline/chevron-right.svg?raw";
import clock from "@tabler/icons/outline/clock.svg?raw";
import copy from "@tabler/icons/outline/copy.svg?raw";
import card from "@tabler/icons/outline/credit-card.svg?raw";
import remote from "@tabler/icons/outline/device-remote.svg?raw";
import usb from "@tabler/icons/outline/device-usb.svg?raw";
import dots from "@tabler/icons/outline/dots.svg?raw";
import info from "@tabler/icons/outline/info-circle.svg?raw";
import minus from "@tabler/icons/outline/minus.svg?raw";
import pencil from "@tabler/icons/outline/pencil.svg?raw";
import plus from "@tabler/icons/outline/plus.svg?raw";
import qr from "@tabler/icons/outline/qrcode.svg?raw";
import question from "@tabler/icons/outline/question-mark.svg?raw";
import refresh from "@tabler/icons/outline/refresh.svg?raw";
import restore from "@tabler/icons/outline/restore.svg?raw";
import search from "@tabler/icons/outline/search.svg?raw";
import shield from "@tabler/icons/outline/shield.svg?raw";
import trash from "@tabler/icons/outline/trash.svg?raw";
import wallet from "@tabler/icons/outline/wallet.svg?raw";
import cross from "@tabler/icons/outline/x.svg?raw";

/** The lines of a drawing on a grid of 24 units; the first path is only its empty square. */
const linesOf = (svg: string) => Array.from(svg.matchAll(/<path d="([^"]+)"/g), ([, line]) => line as string);

/** The drawing of each icon type. Several types may share one, because a type names a purpose. */
const drawings = {
  accounts: card,
  alert,
  cancel: cross,
  check,
  chevronDown,
  chevronLeft,
  chevronRight,
  clock,
  copyToClipboard: copy,
  create: plus,
  delete: trash,
  edit: pencil,
  info,
  ledger: usb,
  ln: bolt,
  minus,
  pending: dots,
  plus,
  privacy: shield,
  qr,
  questionmark: question,
  refresh,
  restore,
  search,
  searchBlock: search,
  trezor: remote,
  wallet,
  watchOnly: binoculars,
};

/**
 * Two outlines on the same base line, y = 18.5. The first is closed and spans x from 1.5 to 18.1.
 * The second starts on its right slope, at 13.4, comes down at 23 and runs back to 20, left open
 * so that the peaks seem to overlap.
 */
const mountains = ["M1.5 18.5l7.3 -10.6a1.2 1.2 0 0 1 2 0l7.3 10.6z", "M13.4 11.6l2.2 -3a1.2 1.2 0 0 1 2 0l5.4 9.9h-3"];

/**
 * Follows the keys of `drawings`, so a new entry there is a valid type at once.
 */
export type IconType = keyof typeof drawings | "tavrelLogo";

/**
 * `Object.fromEntries` loses the key names, hence the cast. The compiler therefore can't notice a
 * drawing without lines: it would be an empty list.
 */
export const iconPaths: Record<IconType, readonly string[]> = {
  ...(Object.fromEntries(Object.entries(drawings).map(([type, svg]) => [type, linesOf(svg)])) as Record<
    keyof typeof drawings,
    string[]
  >),
  tavrelLogo: mountains,
};
