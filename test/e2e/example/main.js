/** A small application that uses all functions of the desktop shell that Quelmont uses. */
const { mkdirSync } = require("node:fs");
const { join } = require("node:path");
const { app, BrowserWindow, dialog, ipcMain, Menu, net, powerMonitor, session, WebContentsView } = require("electron");

/** @type {string[]} */
const seen = [];
/**
 * Joins the words with spaces into one entry, so see("key", "F6") is stored as "key F6". The tests
 * look for these exact strings.
 */
const see = (/** @type {unknown[]} */ ...words) => seen.push(words.join(" "));
/**
 * Guards the window's close handler: closing is refused until "allow-closing" arrives or the
 * application begins to quit.
 */
let mayClose = false;

/**
 * The data folder follows the home, so instances with different homes don't share a lock. The path
 * has to be set before the lock is requested, because the lock lives in that folder.
 */
const data = join(app.getPath("home"), "data");
mkdirSync(data, { recursive: true });
app.setPath("userData", data);
// Leaves before the lock and the window. The slice drops the executable and the script, so only
// the caller's own arguments are printed.
if (process.argv.includes("--arguments")) {
  console.log(JSON.stringify(process.argv.slice(2)));
  process.exit(0);
}
/**
 * The result is only reported. An instance without the lock goes on and opens its window like the
 * first.
 */
const isFirst = app.requestSingleInstanceLock();
console.log(isFirst ? "first instance" : "second instance");

ipcMain.on("get", (event, name) => {
  event.returnValue = { name, isMainFrame: event.senderFrame === event.sender.mainFrame, url: event.senderFrame?.url };
});
// The page's sendSync stays blocked until returnValue is set, here 20 milliseconds later, which
// tests an answer given after the listener has returned.
ipcMain.on("get-later", (event) => setTimeout(() => Object.assign(event, { returnValue: "later" }), 20));
ipcMain.handle("double", (_event, number) => number * 2);
// A thrown error makes the page's invoke reject, whereas "error-value" below returns an Error as
// an ordinary result.
ipcMain.handle("fail", () => {
  throw new TypeError("no luck");
});
ipcMain.handle("error-value", () => Object.assign(new Error("a value"), { code: 7 }));
ipcMain.handle("seen", () => seen);
ipcMain.on("notice", (_event, text) => see("notice", text));
ipcMain.on("allow-closing", () => {
  mayClose = true;
});

// Comes before the windows are asked to close, so quitting the whole application isn't refused by
// the close handler.
app.on("before-quit", () => {
  mayClose = true;
});
// Preventing the event is what delays the shutdown; the printed line lets a test see that it
// arrived.
powerMonitor.on("shutdown", (/** @type {unknown[]} */ ...[event]) => {
  /** @type {Electron.Event} */ (event).preventDefault();
  console.log("shutdown held back");
});

app.whenReady().then(async () => {
  const window = new BrowserWindow({
    width: 900,
    height: 600,
    show: false,
    title: `Example ${app.getVersion()}`,
    webPreferences: { preload: join(__dirname, "preload.js"), sandbox: false },
  });
  // Created and loaded at the start but not attached to the window, so it stays invisible until
  // "show-view".
  const view = new WebContentsView({ webPreferences: { preload: join(__dirname, "view-preload.js"), sandbox: false } });

  session.defaultSession.webRequest.onBeforeSendHeaders(({ url, requestHeaders }, callback) => {
    // Files and addresses that contain "/allowed" pass and get an extra header. Anything else is
    // recorded and cancelled before it is sent.
    const isAllowed = url.startsWith("file://") || url.includes("/allowed");
    if (!isAllowed) see("blocked", url);
    callback(isAllowed ? { requestHeaders: { ...requestHeaders, "X-Example": "yes" } } : { cancel: true });
  });
  // Adds the policy to the main page only and keeps its other headers. Other responses pass with
  // their headers unchanged.
  session.defaultSession.webRequest.onHeadersReceived(({ url, responseHeaders }, callback) => {
    const policy = "default-src 'self'; connect-src https: http://127.0.0.1:*; ";
    const isPage = url.endsWith("index.html");
    callback({
      responseHeaders: isPage ? { ...responseHeaders, "Content-Security-Policy": [policy] } : responseHeaders,
    });
  });
  session.defaultSession.setDevicePermissionHandler(
    ({ deviceType, device }) => deviceType === "usb" && "vendorId" in device && device.vendorId === 11415,
  );
  ipcMain.handle("fetch", async (_event, url) => {
    // Turns a failed request into a value, so the page receives the error's message as text
    // instead of a rejected call.
    const response = await session.defaultSession.fetch(url).catch((/** @type {Error} */ error) => error);
    return response instanceof Error ? response.message : response.text();
  });
  ipcMain.handle("set-proxy", (_event, proxyRules) => session.defaultSession.setProxy({ proxyRules }));
  ipcMain.handle("net-fetch", async (_event, url) => (await net.fetch(url)).status);

  // Runs after a reload too, so "loaded" is recorded once per load.
  window.webContents.on("did-finish-load", () => {
    see("loaded");
    console.log("page loaded");
    if (!process.argv.includes("--hidden")) window.show();
  });
  window.webContents.on("did-start-navigation", ({ isMainFrame }) => see("navigation", isMainFrame));
  window.webContents.on("render-process-gone", (_event, { reason }) => console.log("page gone:", reason));
  window.webContents.on("preload-error", (_event, path, error) => see("preload-error", path, error.message));
  window.webContents.setWindowOpenHandler(({ url }) => {
    see("wants to open", url);
    return { action: "deny" };
  });
  // Preventing the event keeps F6 from the page; other keys return early and take their normal
  // way.
  window.webContents.on("before-input-event", (event, { key }) => {
    if (key !== "F6") return;
    see("key", key);
    event.preventDefault();
  });
  // Prints the request whether or not it is granted, so a test can notice it without running code
  // in the page.
  window.on("close", (event) => {
    console.log("asked to close");
    if (!mayClose) event.preventDefault();
  });
  window.on("resize", () => see("resize", ...window.getSize()));

  // A function rather than a single call, because "build-menu" runs it again to replace the menu
  // with an equal one.
  const showMenu = () =>
    Menu.setApplicationMenu(
      Menu.buildFromTemplate([
        {
          label: "&File",
          submenu: [
            {
              label: "&Greet",
              accelerator: "Ctrl+G",
              click: () => window.webContents.send("greeting", "hello", { from: "menu" }),
            },
            { type: "separator" },
            { label: "Reload", accelerator: "F5", click: () => window.webContents.reload() },
          ],
        },
      ]),
    );
  showMenu();
  ipcMain.handle("build-menu", showMenu);
  window.webContents.on("context-menu", (_event, { isEditable, selectionText, x, y }) => {
    // A selection of nothing but blanks counts as none, so no menu opens on plain text.
    if (!isEditable && !selectionText.trim()) return;
    const roles = /** @type {const} */ (["cut", "copy", "paste", "selectAll"]);
    Menu.buildFromTemplate(roles.map((role) => ({ role, label: role }))).popup({ window, x, y });
  });

  ipcMain.handle("ask", async () => {
    const buttons = ["Cancel", "Yes"];
    // The response is the index of the pressed button: 1 gives "Yes", while Enter on the default
    // and Escape both give 0, "Cancel".
    const { response } = await dialog.showMessageBox(window, {
      message: "Really?",
      buttons,
      defaultId: 0,
      cancelId: 0,
    });
    return buttons[response];
  });
  ipcMain.handle("open-file", () => dialog.showOpenDialog({ filters: [{ name: "JSON", extensions: ["json"] }] }));
  ipcMain.handle("save-file", () => dialog.showSaveDialog({}));

  ipcMain.on("show-view", () => {
    window.contentView.addChildView(view);
    view.setBackgroundColor("#ffffffff");
    view.setBounds({ x: 100, y: 50, width: 300, height: 200 });
    view.webContents.send("question", "Sign?");
  });
  // The page can send on this channel as well, so the sender decides. Only the view's own answer
  // removes the view and is passed on to the page.
  ipcMain.on("answer", (event, answer) => {
    if (event.sender !== view.webContents) return see("answer from a stranger");
    window.contentView.removeChildView(view);
    window.webContents.send("answered", answer);
  });
  // The call resolves after the address has loaded and the window is shown. The window gets no
  // preload script, so its page has no bridge.
  ipcMain.handle("open-window", async (_event, url) => {
    const other = new BrowserWindow({ width: 500, height: 400, show: false });
    other.on("closed", () => see("other closed"));
    await other.loadURL(url);
    other.show();
  });

  view.webContents.loadFile(join(__dirname, "view.html"));
  await window.loadFile(join(__dirname, "index.html"));
});
