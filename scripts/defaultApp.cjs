// Starts an application like Electron's own default application, which the copy from the npm registry lacks:
// `electron [-r MODULE] FOLDER …`
const { app } = require("electron");
const { readFileSync } = require("node:fs");
const Module = require("node:module");
const { join, resolve } = require("node:path");

const args = process.argv.slice(1);
/** @type {string[]} */
const modules = [];
while (args[0]?.startsWith("-")) {
  const option = args.shift();
  if (option === "-r" || option === "--require") modules.push(resolve(args.shift() ?? ""));
}
const folder = resolve(args[0] ?? ".");
const { name, productName = name, version, main } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));

// Electron's declarations omit what only its own default application calls
const application = /** @type {any} */ (app);
Object.defineProperty(process, "defaultApp", { value: true, enumerable: true });
application.setVersion(version);
application.name = productName;
application.setDesktopName(`${productName}.desktop`);
application.setPath("userData", join(app.getPath("appData"), productName));
application.setAppPath(folder);
const loader = /** @type {any} */ (Module);
loader._preloadModules(modules);
loader._load(join(folder, main), module, true);
