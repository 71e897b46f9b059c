// The smallest application: one empty window. Closing the window doesn't end it.
const { app, BrowserWindow } = require("electron");

app.on("window-all-closed", () => {});
app.whenReady().then(() => new BrowserWindow().loadFile("empty.html"));
