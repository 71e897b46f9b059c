/** The messages between the main process, the frame documents and the pages. */

/** A rectangle in the window's content, below the menu bar. */
export type Area = { x: number; y: number; width: number; height: number };

export type MenuEntry = {
  /** The item's position, like "bar/1/4": the same when the menu is built again. */
  id: string;
  type: "normal" | "separator" | "submenu" | "checkbox" | "radio";
  label: string;
  accelerator: string;
  isEnabled: boolean;
  isChecked: boolean;
  entries: MenuEntry[];
};

export type MessageBox = {
  number: number;
  type: string;
  title: string;
  message: string;
  detail: string;
  buttons: string[];
  defaultId: number;
  cancelId: number;
};

export type FileBox = {
  number: number;
  kind: "open" | "save";
  title: string;
  button: string;
  folder: string;
  name: string;
  picksFolders: boolean;
  picksMany: boolean;
};
export type FolderList = { number: number; folder: string; entries: { name: string; isFolder: boolean }[] };

/** Commands to the document that frames a window's pages. */
export type FrameCommand =
  | { type: "title"; title: string }
  | { type: "menu"; entries: MenuEntry[]; isVisible: boolean }
  | { type: "popup"; entries: MenuEntry[]; x: number; y: number }
  | { type: "page"; id: number; url: string }
  | { type: "reveal"; isVisible: boolean }
  | { type: "view"; id: number; url: string }
  | { type: "place"; id: number; area: Area; isAttached: boolean; background: string }
  | { type: "again"; id: number }
  | { type: "focus"; id: number }
  | { type: "messageBox"; box: MessageBox }
  | { type: "fileBox"; box: FileBox }
  | { type: "folder"; list: FolderList };

/** Messages from that document. */
export type FrameNotice =
  | { type: "ready" }
  | { type: "clicked"; id: string }
  | { type: "popupClosed" }
  | { type: "resized"; width: number; height: number; contentWidth: number; contentHeight: number }
  | { type: "answered"; number: number; button: number }
  | { type: "listFolder"; number: number; folder: string }
  | { type: "chosen"; number: number; paths: string[] };

/** Messages from the shell's own script in every page, which the page's scripts can't access. */
export type PageNotice =
  | { type: "started"; url: string; depth: number }
  | { type: "loaded"; url: string; depth: number; title: string }
  | {
      type: "key";
      key: string;
      code: string;
      ctrl: boolean;
      alt: boolean;
      shift: boolean;
      meta: boolean;
      isRepeat: boolean;
    }
  | { type: "windowWanted"; url: string }
  | { type: "contextMenu"; x: number; y: number; isEditable: boolean; selection: string };

export type UsbDescription = { vendorId: number; productId: number; productName: string };

/** Calls of a page to the simulated USB device, and their results. */
export type UsbStep = { call: "find" | "claim" | "release" | "write" | "read"; packet?: number[] };
export type UsbAnswer = { device?: UsbDescription; packet?: number[]; error?: { name: string; message: string } };
