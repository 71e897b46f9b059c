/**
 * Lets a test use the application's window, menu, message boxes and file dialogs, which Playwright can't reach.
 * `desktop.ts` makes Electron load this module before the application, and sends it one command in each connection.
 */
const electron = require("electron");
const { createServer } = require("node:net");
const { setTimeout } = require("node:timers/promises");
const { runInThisContext } = require("node:vm");

const { BrowserWindow, dialog, Menu } = electron;

/**
 * A message box or a file dialog that waits for an answer: the number of the pressed button, or a path.
 * @typedef {{ text: string, buttons: string[], answer: (button: number, path?: string) => void }} Box
 */

/**
 * Waits as long as a reader: earlier answers don't count, or need a confirmation, nor does the time in which this process is
 * frozen. @param {number} seconds
 */
const read = async (seconds) => {
  for (let steps = 0; steps < 10 * seconds; steps++) await setTimeout(100);
};

/** @type {Box[]} the oldest first */
const boxes = [];

/** @param {Electron.MessageBoxOptions} options @param {Box["answer"]} answer */
const showBox = ({ title, message, detail, buttons = [] }, answer) =>
  boxes.push({
    text: [title, message, detail].filter(Boolean).join("\n"),
    buttons: buttons.length > 0 ? buttons : ["OK"],
    answer,
  });

/** @param {unknown[]} given  the parent window may come first */
const showMessageBox = (...given) =>
  new Promise((resolve) => {
    const options = /** @type {Electron.MessageBoxOptions} */ (given.at(-1));
    showBox(options, (response) => resolve({ response, checkboxChecked: false }));
  });

/** Its text is the suggested path. @param {unknown[]} given */
const showFileDialog = (...given) =>
  new Promise((resolve) => {
    const { defaultPath = "" } = /** @type {Electron.SaveDialogOptions} */ (given.at(-1));
    showBox({ message: defaultPath, buttons: ["Cancel", "Open"] }, (_button, path) =>
      resolve({ canceled: path === undefined, filePath: path ?? "", filePaths: path === undefined ? [] : [path] }),
    );
  });

Object.assign(dialog, {
  showMessageBox,
  showOpenDialog: showFileDialog,
  showSaveDialog: showFileDialog,
  /** @param {string} title @param {string} message */
  showErrorBox: (title, message) => showBox({ title, message }, () => {}),
});

/** The wallet window is the oldest one. */
const findWindow = () =>
  BrowserWindow.getAllWindows()
    .filter((window) => window.isVisible())
    .sort((one, other) => one.id - other.id)[0];

/** The title without the mark of its access key. @param {Electron.MenuItem} item */
const titleOf = ({ label }) => label.replace("&", "");

/** @param {Electron.View} view */
const urlOf = (view) => /** @type {Electron.WebContentsView} */ (view).webContents?.getURL() ?? "";

const commands = {
  title: () => findWindow()?.getTitle(),
  /** @param {{ width: number, height: number }} size */
  resize: ({ width, height }) => {
    findWindow()?.setFullScreen(false);
    findWindow()?.setSize(width, height);
  },
  // commands that may end the process are answered first
  close: () => void setImmediate(() => findWindow()?.close()),
  /** Returns the item's title, or nothing while there is no such item. @param {(string | number)[]} path */
  chooseMenu: (path) => {
    const window = findWindow();
    let items = Menu.getApplicationMenu()?.items ?? [];
    /** @type {Electron.MenuItem | undefined} */
    let item;
    for (const part of path) {
      item = typeof part === "number" ? items[part] : items.find((one) => titleOf(one) === part);
      items = item?.submenu?.items ?? [];
    }
    if (!window || !item?.enabled || !item.visible) return undefined;
    const { click } = item;
    setImmediate(() => click({}, window, window.webContents));
    return titleOf(item);
  },
  focus: () => findWindow()?.focus(),
  process: () => process.pid,
  box: () => boxes[0] && { text: boxes[0].text, buttons: boxes[0].buttons },
  /** @param {{ button: number, path?: string }} answer */
  answerBox: async ({ button, path }) => {
    const { answer } = /** @type {Box} */ (boxes.shift());
    await read(path === undefined ? 1 : 3.5);
    setImmediate(answer, button, path);
  },
  /** @param {{ code: string, argument: unknown }} work */
  evaluate: ({ code, argument }) => runInThisContext(`(${code})`)(electron, argument),
  /** The place of the confirmation view in the window, while it is shown. */
  viewPlace: () =>
    findWindow()
      ?.contentView.children.find((view) => urlOf(view).endsWith("confirmation-dialog.html"))
      ?.getBounds(),
};

createServer({ allowHalfOpen: true }, (socket) => {
  let request = "";
  socket.on("data", (part) => (request += part));
  socket.on("end", async () => {
    const { command, argument } = JSON.parse(request);
    const work = commands[/** @type {keyof typeof commands} */ (command)];
    const outcome = await Promise.resolve(argument)
      .then(work)
      .then(
        (answer) => ({ answer }),
        (error) => ({ error: String(error) }),
      );
    socket.end(JSON.stringify(outcome));
  });
})
  .listen(process.env.QUELMONT_DESKTOP)
  .unref();
