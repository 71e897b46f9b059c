/** Tests the desktop shell's windows, and how they and the application close. */
import { once } from "node:events";
import { writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { holds, launchApplication } from "../harness/application.ts";
import { clickOverPage } from "../harness/waiting.ts";
import { seen, settings, start } from "./example/start.ts";

/**
 * Checks both conditions because activeElement still names the input while another frame or window
 * has the keyboard. Only hasFocus tells whether keystrokes arrive here.
 */
const isTyping = 'document.hasFocus() && document.activeElement.matches("input")';

/** Focuses the page's input field; resolves when the field has lost the focus, or after a timeout. */
const askForKeyboard = (page: Frame) =>
  page.evaluate(`new Promise((left) => {
    const field = document.querySelector("input");
    field.addEventListener("blur", () => left());
    setTimeout(left, 10_000);
    field.focus();
  })`);

it("shows menus that work with mouse and keyboard", async () => {
  const { example, page } = await start();
  // The click runs in the main process, which sends "greeting" with its arguments. The page's
  // script pushes them as one array, so the menu click makes the length 1 and Control+g, the same
  // item's accelerator, makes it 2.
  await example.chooseMenu("File", "Greet");
  await holds(page, "greetings.length === 1");
  await page.getByLabel("Field").press("Control+g");
  await holds(page, "greetings.length === 2");
  expect(await page.evaluate("greetings[1]")).toEqual(["hello", { from: "menu" }]);

  // The example intercepts F6 in the main process before the page gets it and records "key F6",
  // which is what the poll looks for.
  await page.getByLabel("Field").press("F6");
  await expect.poll(() => seen(page)).toContain("key F6");

  // The field is emptied after the copy, so the text that appears in it later can only come from
  // the clipboard.
  await page.evaluate('bridge.copy("from the clipboard")');
  await page.getByLabel("Field").fill("");
  await page.getByLabel("Field").click({ button: "right" });
  const shell = await example.shellFrame();
  await example.chooseMenu("paste");
  await expect.poll(() => page.getByLabel("Field").inputValue()).toBe("from the clipboard");

  // The example's context menu handler returns early for a target that is neither editable nor
  // part of a selection, so no menu with a paste item may appear.
  await page.getByText("Plain text").click({ button: "right" });
  expect(await shell.getByRole("menuitem", { name: "paste" }).count()).toBe(0);
});

it("restores the focus to the previous input field after a menu was closed or used", async () => {
  const { example, page } = await start();
  const { keyboard } = await example.shellFrame();
  const field = page.getByLabel("Field");
  await field.fill("");
  // One round dismisses the menu with Escape and the other uses it with Enter. Each adds one "a"
  // once the focus is back, so "aa" proves that both rounds returned the keyboard to the field.
  for (const key of ["Escape", "Enter"]) {
    await example.chooseMenu("File");
    // The key may be pressed only after the page has lost the focus; otherwise it could still land
    // in the field instead of the menu.
    await holds(page, "!document.hasFocus()");
    await keyboard.press(key);
    await holds(page, isTyping);
    await keyboard.type("a");
  }
  await expect.poll(() => field.inputValue()).toBe("aa");
});

it("keeps the focus in an open menu, and then moves it to the page that requested it", async () => {
  const { example, page } = await start();
  const shell = await example.shellFrame();
  await example.chooseMenu("File");
  await shell.keyboard.press("ArrowDown");
  // The page grabs the focus while the menu is open. The call resolves when the field loses it
  // again, so the next check sees the state after the menu has taken the keyboard back, still on
  // the item that ArrowDown reached.
  await askForKeyboard(page);
  expect(await shell.evaluate("document.activeElement.textContent")).toContain("Reload");
  await shell.keyboard.press("Escape");
  await shell.getByRole("menu").waitFor({ state: "detached" });
  // The field was not focused before the menu opened. It gets the focus now because the page asked
  // for it in the meantime.
  await holds(page, isTyping);
});

it("keeps a menu open when the application builds the same one again", async () => {
  const { example, page } = await start();
  const shell = await example.shellFrame();
  await example.chooseMenu("File");
  // This runs the example's showMenu again, which sets a new menu made from the same template. The
  // open one must survive that, so "Greet" can then be chosen without opening "File" first.
  await page.evaluate('bridge.invoke("build-menu")');
  expect(await shell.getByRole("menu").count()).toBe(1);
  await example.chooseMenu("Greet");
  await holds(page, "greetings.length === 1");
});

// With no text, Enter alone presses the message box's default button, index 0, which gives
// "Cancel". In the save dialog the typed path comes back as filePath.
it.each([
  { box: "ask", text: "", answer: "Cancel" },
  { box: "save-file", text: "/tmp/typed.csv", answer: { canceled: false, filePath: "/tmp/typed.csv" } },
])("keeps typed text from reaching the page behind the box of $box", async ({ box, text, answer }) => {
  const { example, page } = await start();
  const shell = await example.shellFrame();
  // The box answers only after it is closed, so void keeps evaluate from waiting for it. The
  // answer is stored on window, where the test polls for it.
  await page.evaluate(`void bridge.invoke("${box}").then((answer) => { window.answered = answer })`);
  await shell.getByRole("dialog").waitFor();
  await askForKeyboard(page);
  await shell.keyboard.type(text);
  await shell.keyboard.press("Enter");
  await expect.poll(() => page.evaluate("window.answered")).toEqual(answer);
  // "some text" is what the field holds from the start. A single character that slipped through to
  // the page would change it.
  expect(await page.getByLabel("Field").inputValue()).toBe("some text");
  await holds(page, isTyping);
});

it("shows message boxes and file dialogs", async () => {
  const { example, page } = await start();
  const ask = () => page.evaluate('bridge.invoke("ask")');
  // The question and its answer must run side by side, because the invoke resolves only when a
  // button is pressed. Awaiting ask() first would hang.
  const [yes, text] = await Promise.all([ask(), example.answerBox("Yes")]);
  expect([yes, text]).toEqual(["Yes", expect.stringContaining("Really?")]);
  const escaped = ask();
  const shell = await example.shellFrame();
  // Escape yields the box's cancelId, 0, which the example turns into the label buttons[0],
  // "Cancel".
  await shell.getByRole("dialog").press("Escape");
  expect(await escaped).toBe("Cancel");

  // Two files with different extensions show that the filter works: the example asks for json
  // only, so texts.json is listed and other.txt is not.
  await writeFile(join(example.home, "texts.json"), "{}");
  await writeFile(join(example.home, "other.txt"), "");
  const opened = page.evaluate('bridge.invoke("open-file")');
  const files = shell.getByRole("dialog").getByLabel("Files");
  await files.selectOption("texts.json");
  expect(await files.innerText()).not.toContain("other.txt");
  await clickOverPage(shell.getByRole("button", { name: "Open" }));
  expect(await opened).toEqual({ canceled: false, filePaths: [join(example.home, "texts.json")] });

  const saved = page.evaluate('bridge.invoke("save-file")');
  await example.chooseFile("/tmp/new file.csv");
  expect(await saved).toEqual({ canceled: false, filePath: "/tmp/new file.csv" });
  const cancelled = page.evaluate('bridge.invoke("save-file")');
  // Without a path the dialog is cancelled, and the result then carries an empty filePath besides
  // the canceled flag.
  await example.chooseFile();
  expect(await cancelled).toEqual({ canceled: true, filePath: "" });
});

it("places a view over the page, which the page can't access", async () => {
  const { example, page } = await start();
  const view = await example.page(/view\.html/);
  // The width is discarded: evaluating it makes sure that the view's frame runs scripts before its
  // element is asked whether it is visible. The frame exists from the start, hidden until
  // "show-view".
  const isShown = () =>
    view
      .evaluate("innerWidth")
      .then(() => view.frameElement())
      .then((frame) => frame.isVisible());
  expect(await isShown()).toBe(false);
  // The listener is registered before the view is shown, so the later answer can't be missed.
  await page.evaluate('bridge.on("answered", (answer) => { window.answered = answer }); bridge.send("show-view")');
  await view.getByText("Sign?").waitFor();
  const place = await view.frameElement();
  // These are the bounds that the example passes to setBounds, measured on the frame element in
  // the shell. The y value is left out of the comparison.
  await expect.poll(() => place.boundingBox()).toMatchObject({ x: 100, width: 300, height: 200 });

  // Counts the frames, out of the parent and its children, whose document the page can read.
  // Access to a foreign origin throws and counts as false, and the page itself is skipped. The
  // result [2, 0] means that the page and the view are both there, but nothing is readable.
  const reachable = `[parent, ...Array.from({ length: parent.length }, (_, at) => parent[at])]
    .filter((other) => { try { return other !== window && other.document; } catch { return false; } }).length`;
  expect(await page.evaluate(`[parent.length, ${reachable}]`)).toEqual([2, 0]);
  // The page sends the answer that only the view may give. The example compares the sender,
  // records a stranger and leaves the view open, so the real click afterwards still works.
  await page.evaluate('bridge.send("answer", true)');
  expect(await seen(page)).toContain("answer from a stranger");
  await clickOverPage(view.getByRole("button", { name: "Accept" }));
  await holds(page, "window.answered === true");
  await expect.poll(isShown).toBe(false);
});

it("tells the application that the system is shutting down, and delays the shutdown", async () => {
  const { example } = await start();
  // fakes of the login manager's two programs
  const install = async (name: string, script: string) => {
    // The mode makes the script executable; without it the fake could not be started as a program.
    await writeFile(join(example.home, "bin", name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  };
  // Drops the leading arguments that start with "--" and runs the rest as a command. For example,
  // "--a --b sleep 5" becomes "sleep 5", so the fake lives as long as the command it wraps.
  await install("systemd-inhibit", 'while case "$1" in --*) ;; *) false ;; esac; do shift; done; "$@"');
  // Prints one signal that announces a shutdown, then sleeps so that it stays alive like a monitor
  // that goes on listening.
  await install(
    "gdbus",
    'echo "/org/freedesktop/login1: org.freedesktop.login1.Manager.PrepareForShutdown (true,)"; sleep 60',
  );
  // The fakes lie in this home, so the new instance has to share it. It doesn't get the lock, but
  // the example carries on without it and still listens for the shutdown.
  const next = await launchApplication({ ...settings, home: example.home });
  await expect.poll(next.output).toContain("shutdown held back");
  await next.stop();
});

it("keeps Chromium from storing typed text: it would offer to save a passphrase", async () => {
  const { example, page } = await start();
  // This internal page prints the preferences in force as JSON in its body, so the test reads what
  // Chromium really uses rather than what was configured.
  await page.evaluate('bridge.invoke("open-window", "chrome://prefs-internals/")');
  const inForce = JSON.parse(await (await example.page(/prefs-internals/)).evaluate("document.body.textContent"));
  expect(inForce.credentials_enable_service.value).toBe(false);
  expect(inForce.autofill.profile_enabled.value).toBe(false);
  expect(inForce.autofill.credit_card_enabled.value).toBe(false);
});

it("shows an external page in a window of its own", async () => {
  const { example, page } = await start();
  const server = createServer((_request, response) => {
    response.writeHead(200, { "Content-Type": "text/html" }).end("<title>Market</title><h1>Market</h1>");
  }).listen(0, "127.0.0.1");
  // Port 0 lets the system pick a free port, which address() can tell only once the server is
  // listening.
  await once(server, "listening");
  onTestFinished(() => void server.close());
  // The path matters: the example cancels requests that are neither for files nor contain
  // "/allowed".
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/allowed`;
  await page.evaluate(`bridge.invoke("open-window", "${url}")`);
  const other = (await example.page(/\/allowed$/)).page();
  expect(await other.innerText("h1")).toBe("Market");
  // The new window has no preload script, so bridge is "undefined". The second half is "object",
  // which typeof also gives for null.
  expect(await other.evaluate("typeof bridge + typeof opener")).toBe("undefinedobject");
  await other.close();
  await expect.poll(() => seen(page)).toContain("other closed");
});

it.each([
  { window: "a window", args: [] },
  { window: "a window that was never shown or touched", args: ["--hidden"] },
])("asks the application before the user closes $window, and leaves no process or file behind", async ({ args }) => {
  const { example, page } = await start(...args);
  // The first attempt is refused because the example's mayClose is still false. After
  // "allow-closing" the second one goes through, and the process ends by itself with code 0 and no
  // signal.
  await example.closeWindow();
  // checks the output instead of the page, because evaluating code would count as user interaction
  await expect.poll(example.output).toContain("asked to close");
  await page.evaluate('bridge.send("allow-closing")');
  await example.closeWindow();
  expect(await example.exited).toEqual({ code: 0, signal: null });
  await example.checkNothingLeft();
});

it("leaves no process or file behind when the main process is killed", async () => {
  const { example } = await start();
  // SIGKILL can't be caught, so the main process has no chance to clean up; its helpers and files
  // have to disappear without its doing.
  example.process.kill("SIGKILL");
  await example.exited;
  await example.checkNothingLeft();
});

it("gives the lock to one instance, and to the next one after a crash", async () => {
  const { example } = await start();
  const { home } = example;
  expect(example.output()).toContain("first instance");
  // The lock belongs to the data folder, which the example derives from the home. Sharing the home
  // is what makes the instances compete.
  const second = await launchApplication({ ...settings, home });
  await expect.poll(second.output).toContain("second instance");
  // The example doesn't quit when it fails to get the lock, so the test has to stop this instance
  // itself.
  await second.stop();
  example.process.kill("SIGKILL");
  await example.exited;
  const third = await launchApplication({ ...settings, home });
  await expect.poll(third.output).toContain("first instance");
});

it("passes on the command line unchanged", async () => {
  // The switch "--arguments" makes the example print its arguments as JSON and exit with 0 before
  // it opens a window. The path with a space would show up as two entries if it were split on the
  // way.
  const { exited, output } = await launchApplication({
    ...settings,
    args: ["--arguments", "--custombinpath=/a b", "--testnet"],
  });
  expect((await exited).code).toBe(0);
  await expect.poll(output).toContain('["--arguments","--custombinpath=/a b","--testnet"]');
});
