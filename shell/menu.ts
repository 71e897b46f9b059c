/** Menus: stored here, shown by the window's frame document. */
import type { BaseWindow, Menu, MenuItem, MenuItemConstructorOptions, PopupOptions } from "electron";
import type { Frame } from "./frame.ts";
import type { MenuEntry, PageNotice } from "./messages.ts";

type Template = MenuItemConstructorOptions | MenuItem;
type Key = Extract<PageNotice, { type: "key" }>;
/** The members of a window that menu items use. */
export type MenuWindow = {
  frame: Frame;
  editing: Record<"cut" | "copy" | "paste" | "selectAll" | "undo" | "redo", () => void> | undefined;
};

/**
 * Keeps the template entry as it was given and reads it again at each call; only a submenu given
 * as an array is built into a menu of its own.
 */
class ShellMenuItem {
  readonly options: Template;
  readonly submenu: ShellMenu | undefined;

  constructor(options: Template) {
    this.options = options;
    const { submenu } = options;
    if (Array.isArray(submenu)) this.submenu = ShellMenu.buildFromTemplate(submenu);
  }

  /**
   * The item's id becomes the place of its submenu, so the first child of "bar/1" gets the id
   * "bar/1/0".
   */
  entry(id: string): MenuEntry {
    const { label, type, accelerator, enabled, checked, role } = this.options;
    return {
      id,
      type: this.submenu ? "submenu" : ((type as MenuEntry["type"]) ?? "normal"),
      label: label ?? role ?? "",
      accelerator: accelerator ?? "",
      isEnabled: enabled !== false,
      isChecked: checked === true,
      entries: this.submenu?.entries(id) ?? [],
    };
  }

  /**
   * The item's own handler takes precedence over its role. A role has an effect only if the window
   * offers an editing function of that name; otherwise the click does nothing.
   */
  click(window: MenuWindow): void {
    const { click, role } = this.options;
    const edit = window.editing?.[role as keyof MenuWindow["editing"]] as (() => void) | undefined;
    if (click) click(this as unknown as MenuItem, window as unknown as BaseWindow, {});
    else edit?.();
  }
}

const modifiers: Record<string, "ctrl" | "alt" | "shift" | "meta"> = {
  ctrl: "ctrl",
  control: "ctrl",
  cmdorctrl: process.platform === "darwin" ? "meta" : "ctrl",
  commandorcontrol: process.platform === "darwin" ? "meta" : "ctrl",
  command: "meta",
  cmd: "meta",
  super: "meta",
  alt: "alt",
  option: "alt",
  shift: "shift",
};

/**
 * The modifiers must match exactly: on Linux, "CmdOrCtrl+Shift+I" gives the key "i" and holds ctrl
 * and shift, so the press is refused if alt or meta is down too.
 */
const matches = (accelerator: string, pressed: Key): boolean => {
  const parts = accelerator.toLowerCase().split("+");
  const key = parts.at(-1);
  const held = new Set(parts.slice(0, -1).map((part) => modifiers[part]));
  const isSame = (["ctrl", "alt", "shift", "meta"] as const).every((name) => held.has(name) === pressed[name]);
  // The physical key counts as well, because the typed character depends on the layout and the
  // modifiers: the code "KeyI" in lower case equals "key" plus "i".
  return isSame && (pressed.key.toLowerCase() === key || pressed.code.toLowerCase() === `key${key}`);
};

export class ShellMenu implements Pick<Menu, "popup"> {
  static #application: ShellMenu | null = null;
  static #changed: (() => void)[] = [];
  readonly #items: ShellMenuItem[] = [];

  static buildFromTemplate(template: Template[]): ShellMenu {
    const menu = new ShellMenu();
    // Hidden items are dropped before positions are assigned, so ids count only the items that are
    // kept.
    for (const options of template) if (options.visible !== false) menu.#items.push(new ShellMenuItem(options));
    return menu;
  }

  /**
   * The menu is stored before the listeners run, so one that asks for the application menu gets
   * the new one, or null.
   */
  static setApplicationMenu(menu: ShellMenu | null): void {
    ShellMenu.#application = menu;
    for (const listener of ShellMenu.#changed) listener();
  }

  static getApplicationMenu = (): ShellMenu | null => ShellMenu.#application;

  static onApplicationMenu(listener: () => void): void {
    ShellMenu.#changed.push(listener);
  }

  entries = (place = "bar"): MenuEntry[] => this.#items.map((item, index) => item.entry(`${place}/${index}`));

  all = (): ShellMenuItem[] => this.#items.flatMap((item) => [item, ...(item.submenu?.all() ?? [])]);

  /** Runs the clicked item, if it belongs to this menu. */
  click(id: string, window: MenuWindow, place = "bar"): void {
    // Walks the positions just as `entries` numbered them: "bar/1/4" is found by the submenu at 1,
    // which searches with the place "bar/1". An id from another place matches nothing.
    for (const [index, item] of this.#items.entries()) {
      if (id === `${place}/${index}`) item.click(window);
      else item.submenu?.click(id, window, `${place}/${index}`);
    }
  }

  /** Runs the item with this keyboard shortcut, if there is one. */
  press(key: Key, window: MenuWindow): void {
    // The first match in menu order decides, parents before their children. If it is disabled,
    // nothing runs, even if a later item has the same shortcut.
    const item = this.all().find(({ options }) => options.accelerator && matches(options.accelerator, key));
    if (item && item.options.enabled !== false) item.click(window);
  }

  popup({ window, x = 0, y = 0, callback }: PopupOptions = {}): void {
    if (!window) throw new Error("A menu needs the window it is shown over.");
    const owner = window as unknown as MenuWindow;
    owner.frame.tell({ type: "popup", entries: this.entries("popup"), x, y });
    // The place "popup" keeps these ids apart from those of the menu bar, whose clicks arrive as
    // the same notice.
    const clicked = ({ id }: { id: string }) => this.click(id, owner, "popup");
    owner.frame.on("clicked", clicked);
    // For a plain item the frame sends "clicked" before "popupClosed", so the listener is still
    // there for the choice and is removed afterwards.
    owner.frame.once("popupClosed", () => {
      owner.frame.off("clicked", clicked);
      callback?.();
    });
  }
}
