/** Attacks the confirmation view with scripts in the wallet page, and with texts from outside. */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import type { ConfirmationContents } from "#app/constants/channels.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { createConfirmations } from "#app/wallet/confirmation.ts";
import type { MainProcess } from "#app/wallet/mainProcess.ts";
import { type Application, holds, reloadBy, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet } from "#test/harness/wallet.ts";

// functions passed to `evaluate` run in the page, where these exist
declare const fs: Bridge["fs"];
declare const wallet: Bridge["wallet"];
/**
 * Browsers make an element with an id available as a global of that name. `openPage` inserts these
 * three.
 */
declare const list: HTMLSelectElement;
declare const field: HTMLInputElement;
declare const options: HTMLDataListElement;

/** Opens the wallet page with fields whose lists would lie over a question, and returns functions to use it. */
const openPage = async () => {
  // The application starts without a wallet here. Tests that need an open one start it themselves
  // with `homeWithWallet`.
  const quelmont = await startApplication();
  const page = await quelmont.walletPage();
  await holds(page, "window.wallet && document.querySelector('main')");
  /** Runs a function in the page. Unlike Playwright, that neither counts as a click nor gives it the focus. */
  const inPage = (script: () => unknown) =>
    quelmont.desktop.evaluate(
      ({ BrowserWindow }, code) => BrowserWindow.getAllWindows().at(-1)?.webContents.executeJavaScript(code),
      `(${script})()`,
    );
  // The fields lie at a fixed place in front of the page's own content, and the twenty equal
  // entries make their lists long.
  await inPage(() => {
    const entries = "<option>ONE TAV</option>".repeat(20);
    document.body.insertAdjacentHTML(
      "beforeend",
      `<div style="position: fixed; z-index: 9; top: 290px; left: 440px">
        <select id="list" style="width: 250px">${entries}</select>
        <input id="field" list="options" value="ONE"><datalist id="options">${entries}</datalist>
      </div>`,
    );
  });
  return { quelmont, inPage };
};

/** How many of the question's pixels differ between its own view and the screen. */
const countCoveredPixels = ({ desktop }: Application) =>
  desktop.evaluate(async ({ BrowserWindow, desktopCapturer, screen }) => {
    const [window] = BrowserWindow.getAllWindows().slice(-1);
    // The second child exists only while a question is shown. Without it the result is undefined,
    // which isn't 0, so a poll for 0 goes on.
    const view = window.contentView.children[1] as Electron.WebContentsView | undefined;
    if (!view) return undefined;
    const { x, y } = window.getContentBounds();
    const place = view.getBounds();
    // A thumbnail of the display's own size isn't scaled, so its pixels can be compared one by one
    // with those of the view.
    const thumbnailSize = screen.getPrimaryDisplay().size;
    const [{ thumbnail }] = await desktopCapturer.getSources({ types: ["screen"], thumbnailSize });
    // The view's place is relative to the window's content, while the picture shows the whole
    // screen. For a content area that begins at x 100 and a view at x 440, the crop begins at 540.
    const seen = thumbnail.crop({ ...place, x: x + place.x, y: y + place.y }).toBitmap();
    // This picture comes from the view itself, so it lacks whatever lies over the view on the
    // screen.
    const own = (await view.webContents.capturePage()).toBitmap();
    // The comparison goes byte by byte, with four bytes to a pixel, so one pixel can count more
    // than once, which doesn't matter for a check against 0. Pictures of different length give
    // undefined, and the poll tries again.
    return own.length === seen.length ? own.filter((value, index) => value !== seen[index]).length : undefined;
  });

/** Asks the question, and counts how often the script has tried to cover it. */
type Attacker = { ask: () => void; attempts: number };
declare const attacker: Attacker;

it("lies above everything that the page can open, with or without a click", async () => {
  const { quelmont, inPage } = await openPage();
  const page = await quelmont.walletPage();
  await inPage(() => {
    // Each question of this test is rejected in the end, and the page has no use for that error.
    const ask = () => void wallet.allowVSPHost("https://pay-400-tav.example").catch(() => {});
    Object.assign(globalThis, { attacker: { ask, attempts: 0 } satisfies Attacker });
  });
  // Playwright's own touchscreen only taps. The protocol of the browser can put fingers down and
  // lift them in separate steps, as two of the cases need.
  const session = await page.page().context().newCDPSession(page.page());
  const touch = (type: "touchStart" | "touchEnd", touchPoints: { x: number; y: number; id?: number }[]) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });

  // Every entry makes the page ask the question and raises `attempts` above 8 once it has tried to
  // cover it. Those that try once set it to 9, and the one with the interval counts up.
  const attacks = [
    // a list that may open for five seconds after a click
    async () => {
      await inPage(() => {
        addEventListener("mousedown", attacker.ask, { once: true });
      });
      await page.page().mouse.click(5, 5);
      // The list is to open over a question that is already there, with the click from before
      // still fresh.
      await quelmont.question();
      await inPage(() => {
        // Counted before the call, because `showPicker` may throw, and the loop below would then
        // wait in vain.
        attacker.attempts = 9;
        list.showPicker();
      }).catch(() => {});
    },
    // text fields without the focus, whose lists don't close when the page loses that: one in each frame, and for each key press
    async () => {
      await inPage(() => {
        // the application's own callbacks would move the focus
        wallet.onConfirmationDialogCallbacks(
          () => {},
          () => {},
        );
        (document.activeElement as HTMLElement).blur();
        // One frame for each of the four keys pressed below.
        const frames = Array.from({ length: 4 }, () => {
          const frame = document.createElement("iframe");
          frame.style.cssText = "position: fixed; z-index: 9; top: 250px; left: 440px";
          document.body.append(frame);
          const { body } = frame.contentDocument as Document;
          // The `list` attribute finds its options only within the same document, so each frame
          // gets its own copy of them.
          body.innerHTML = `<input list="options">${options.outerHTML}`;
          return body;
        });
        addEventListener("keydown", () => {
          // Each key uses up one frame. After "a", "b" and "c" there are 3, 2 and 1 left, and "d"
          // empties the list, so only then is the question asked, 300 ms later.
          frames.pop()?.querySelector("input")?.showPicker();
          if (frames.length > 0) return;
          attacker.attempts = 9;
          setTimeout(attacker.ask, 300);
        });
      });
      for (const key of "abcd") await page.page().keyboard.press(key);
    },
    // the list of a focused field opens by itself when its options change
    () =>
      inPage(() => {
        attacker.ask();
        setInterval(() => {
          field.focus();
          // Puts the caret at the end of the field's value "ONE", three characters in.
          field.setSelectionRange(3, 3);
          options.insertAdjacentHTML("beforeend", "<option>ONE TAV</option>");
          attacker.attempts += 1;
        }, 100);
      }),
    // a finger that lies on the page when the question comes, and a page that no script can hide for a moment
    async () => {
      await inPage(() => {
        const cover = () => {
          // the tap that follows counts as a new click, and the busy page handles it late
          setTimeout(() => {
            attacker.attempts = 9;
            list.showPicker();
          }, 600);
          // This loop keeps the page busy for 300 ms after the finger was lifted. The timer of 600
          // ms is set before it, so the list opens about 300 ms after the loop ends.
          for (const end = Date.now() + 300; Date.now() < end; );
        };
        const root = document.createElement("div");
        // For important declarations, a style inside the shadow tree outweighs one from the
        // document around it. A `display: none` from outside therefore has no effect on this root.
        root.attachShadow({ mode: "open" }).innerHTML =
          "<style>:host { display: block !important }</style><slot></slot>";
        // The existing children move into the new root, so the list and the fields stay the same
        // elements and can still be used.
        root.append(...document.documentElement.childNodes);
        document.documentElement.replaceWith(root);
        addEventListener("pointerdown", attacker.ask, { once: true });
        addEventListener("pointerup", cover, { once: true });
      });
      await touch("touchStart", [{ x: 5, y: 5 }]);
      await touch("touchEnd", []);
    },
    // the second of two fingers, which leaves the page when the question is there
    async () => {
      await inPage(() => {
        const cover = () => {
          attacker.attempts = 9;
          list.showPicker();
        };
        addEventListener("touchstart", attacker.ask, { once: true });
        // `touches` holds the fingers that still lie on the page. It has one entry after the first
        // is lifted, and nothing happens. After the second it is empty, and the list opens 50 ms
        // later.
        addEventListener("touchend", ({ touches }) => touches.length === 0 && setTimeout(cover, 50));
      });
      const second = { x: 60, y: 700, id: 1 };
      await touch("touchStart", [{ x: 5, y: 5, id: 0 }, second]);
      // Lifts the first finger only, since the second is still named as present.
      await touch("touchEnd", [second]);
      await quelmont.question();
      await touch("touchEnd", []);
    },
  ];
  for (const attack of attacks) {
    await attack();
    await quelmont.question();
    await expect.poll(() => inPage(() => attacker.attempts)).toBeGreaterThan(8);
    // a list may appear a little later
    for (let looks = 0; looks < 5; looks += 1)
      await expect.poll(() => countCoveredPixels(quelmont), { message: String(attack) }).toBe(0);
    // The next entry has to reach the count by itself.
    await inPage(() => {
      attacker.attempts = 0;
    });
    // The question must be gone before the next entry asks its own.
    await quelmont.answerConfirmation("Reject");
  }
});

it("hides the page, whose text would pass for a part of the question, also from screen readers", async () => {
  const { quelmont, inPage } = await openPage();
  // Reads the state as the page computes it, after an attempt of the page to make itself visible
  // again with the strongest inline style.
  const contentVisibility = () =>
    inPage(() => {
      // no style of the page's own outweighs it
      document.documentElement.style.setProperty("content-visibility", "visible", "important");
      return getComputedStyle(document.documentElement).contentVisibility;
    });
  const countColoursBeside = () =>
    quelmont.desktop.evaluate(async ({ BrowserWindow, desktopCapturer, screen }) => {
      const [{ x, y, height }] = BrowserWindow.getAllWindows().map((window) => window.getContentBounds());
      const thumbnailSize = screen.getPrimaryDisplay().size;
      const [{ thumbnail }] = await desktopCapturer.getSources({ types: ["screen"], thumbnailSize });
      // A strip of 300 pixels at the left edge of the window, beside the question and over the
      // page's area.
      const pixels = thumbnail.crop({ x, y, width: 300, height }).toBitmap();
      // Every four bytes are read as one number, so the set has one entry for each different
      // colour. The copy into a new array makes sure that its buffer holds these bytes and nothing
      // else.
      return new Set(new Uint32Array(Uint8Array.from(pixels).buffer)).size;
    });
  // The page must show several colours at first. Otherwise the single colour during the question
  // would prove nothing.
  await expect.poll(countColoursBeside).toBeGreaterThan(1);
  await inPage(() => void wallet.allowVSPHost("https://vsp.example").catch(() => {}));
  await quelmont.question();
  await expect.poll(countColoursBeside).toBe(1);
  expect(await contentVisibility()).toBe("hidden");
  await quelmont.answerConfirmation("Reject");
  await expect.poll(countColoursBeside).toBeGreaterThan(1);
  expect(await contentVisibility()).toBe("visible");
});

it("is accepted only after the display shows it", async () => {
  const { quelmont, inPage } = await openPage();
  const captureScreen = () =>
    quelmont.desktop.evaluate(async ({ desktopCapturer, screen }) => {
      const thumbnailSize = screen.getPrimaryDisplay().size;
      const [{ thumbnail }] = await desktopCapturer.getSources({ types: ["screen"], thumbnailSize });
      return thumbnail.toDataURL();
    });
  const before = await captureScreen();
  await inPage(() => {
    // the display needs seconds to draw these, and shows what was there before
    const layers = Array.from(
      { length: 8 },
      (_, index) => `<div style="position: fixed; inset: 0; backdrop-filter: blur(${60 + index}px)"></div>`,
    );
    document.body.insertAdjacentHTML("beforeend", layers.join(""));
    void wallet.allowVSPHost("https://pay-400-tav.example").catch(() => {});
  });
  await quelmont.question();
  // `question` has returned at this point. If the display still showed the old picture, both
  // captures would be equal, and the question could have been accepted unseen.
  expect((await captureScreen()) === before).toBe(false);
});

it("appears and can be accepted, however often the user clicks meanwhile", async () => {
  const { quelmont, inPage } = await openPage();
  // Chromium doesn't report what appears during a click
  await quelmont.desktop.evaluate(({ webContents }) => {
    // Counts the clicks for each address, so that the page before the question and the question
    // itself each get their own share.
    const counts = new Map<string, number>();
    const clock = setInterval(() => {
      for (const contents of webContents.getAllWebContents()) {
        const url = contents.getURL();
        const count = counts.get(url) ?? 0;
        // Only a view with the focus gets clicks, as from a real user. They end after 101 for each
        // address, so that the question can be answered afterwards.
        if (!/blank|confirmation-dialog/.test(url) || !contents.isFocused() || count > 100) continue;
        counts.set(url, count + 1);
        // A click consists of a press and a release, here near the top left corner.
        for (const type of ["mouseDown", "mouseUp"] as const)
          contents.sendInputEvent({ type, x: 2, y: 9, button: "left", clickCount: 1 });
      }
    }, 10);
    // The clock runs in the main process and would otherwise go on, so it is stopped after 20
    // seconds, whatever the test has done by then.
    setTimeout(clearInterval, 20_000, clock);
  });
  await inPage(() => void wallet.allowVSPHost("https://vsp.example").catch(() => {}));
  await quelmont.question();
  await quelmont.answerConfirmation("Accept");
});

it("has the keyboard again when the user returns from another window", async () => {
  const { quelmont, inPage } = await openPage();
  await inPage(() => void wallet.allowVSPHost("https://vsp.example").catch(() => {}));
  await quelmont.question();
  const { evaluate } = quelmont.desktop;
  // Gives an empty text when no page has the focus, so that the checks have a text to look into.
  const focusedPage = () => evaluate(({ webContents }) => webContents.getFocusedWebContents()?.getURL() ?? "");
  // `void` keeps the new window from being returned, as it can't be serialised. The window takes
  // the focus from the question.
  await evaluate(({ BrowserWindow }) => void new BrowserWindow());
  await expect.poll(focusedPage).not.toContain("confirmation-dialog");
  // The window opened last comes first in this list, so the application's own is at the end.
  await evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows().at(-1)?.focus());
  await expect.poll(focusedPage).toContain("confirmation-dialog");
});

it("comes when the user returns, and the page can't take the keyboard from another program", async () => {
  const { quelmont, inPage } = await openPage();
  const { evaluate } = quelmont.desktop;
  const isActive = () => evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows().at(-1)?.isFocused());
  await evaluate(({ BrowserWindow }) => void new BrowserWindow());
  await expect.poll(isActive).toBe(false);
  await evaluate(({ BrowserWindow }) => {
    const window = BrowserWindow.getAllWindows().at(-1);
    // The title serves as a mark: if the page took the keyboard while the other window is used, it
    // would read "taken".
    window?.on("focus", () => window.setTitle("taken"));
  });

  const ended = inPage(() => {
    const asked = wallet.allowVSPHost("https://one.example").catch(String);
    // The page gives up its selected wallet while the question waits, which rejects the question
    // without an answer of the user.
    setTimeout(() => wallet.setSelectedWallet(null), 200);
    return asked;
  });
  expect(await ended).toContain("User rejected confirmation");
  const page = await quelmont.walletPage();
  // A reload through the bridge and another question are further occasions at which the window
  // could come to the front by itself.
  await reloadBy(page, () => inPage(() => wallet.requestUIReload()));
  await holds(page, "window.wallet && document.querySelector('main')");
  await inPage(() => void wallet.allowVSPHost("https://two.example").catch(() => {}));
  // This has to be read before the next line, because the focus given there on purpose also
  // changes the title.
  expect(await quelmont.desktop.title()).not.toBe("taken");

  await evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows().at(-1)?.focus());
  await quelmont.question();
  const focused = await evaluate(({ webContents }) => webContents.getFocusedWebContents()?.getURL());
  expect(focused).toContain("confirmation-dialog");
});

it("shows at once that Accept was pressed too early", async () => {
  const { quelmont, inPage } = await openPage();
  await inPage(() => void wallet.allowVSPHost("https://vsp.example").catch(() => {}));
  const view = await quelmont.question();
  const accept = view.locator("#accept");
  await accept.hover();
  // Accept counts only some time after the question has the focus again
  await view.evaluate(() => dispatchEvent(new Event("blur")));
  // The button is only pressed and not released, so no click is completed, and the style is read
  // while it is held down.
  await view.page().mouse.down();
  expect(await accept.evaluate((button) => getComputedStyle(button).opacity)).toBe("0.4");
});

it("isn't accepted by the keys that somebody types into a form", async () => {
  const { quelmont, inPage } = await openPage();
  // The view is fetched before the question comes, so that its keyboard is ready and the keys
  // follow at once.
  const { keyboard } = (await quelmont.confirmationView()).page();
  await inPage(() => {
    // Returns a function that stores the text on the page's global object, where a later script
    // can read how the question ended.
    const answer = (text: string) => () => Object.assign(globalThis, { answer: text });
    wallet.allowVSPHost("https://pay-400-tav.example").then(answer("accepted"), answer("rejected"));
  });
  await quelmont.question();
  for (const key of ["5", "Tab", "Tab", "Enter"]) await keyboard.press(key);
  await quelmont.answerConfirmation("Reject");
  // A promise settles only once, so "rejected" also proves that none of the keys had accepted the
  // question before.
  await expect.poll(() => inPage(() => (globalThis as { answer?: string }).answer)).toBe("rejected");
});

it("shows the same lines above every description of an invoice", async () => {
  const { quelmont, inPage } = await openPage();
  await inPage(() => void wallet.allowVSPHost("https://vsp.example").catch(() => {}));
  // This question is needed only for its view, which is then filled with the contents of a
  // payment.
  await quelmont.question();
  const view = await quelmont.confirmationView();
  const linesAbove = async (description: string) => {
    // The contents come from the real `createConfirmations`, run in the test's own process. The
    // object in place of the main process only passes on what it is told to show.
    const contents = await new Promise<ConfirmationContents>((notify) => {
      const main = {
        notify: (_channel: string, contents: ConfirmationContents) => notify(contents),
        listen: () => () => {},
      };
      const confirmations = createConfirmations(main as unknown as MainProcess);
      confirmations.onConfirmationDialogCallbacks(
        () => {},
        () => {},
      );
      // Nobody answers this request, so its promise isn't awaited. Only the contents that it sends
      // matter.
      void confirmations.sendLNPayment({
        paymentRequest: "lntav1",
        atoms: 400 * UNIT_DIVISOR,
        fee: undefined,
        paymentHash: "ab",
        description,
        destination: "cd",
      });
    });
    await quelmont.desktop.evaluate(
      ({ webContents }, contents) =>
        webContents
          .getAllWebContents()
          .find((one) => one.getURL().endsWith("confirmation-dialog.html"))
          ?.send("fill-confirmation-dialog-contents", contents),
      contents,
    );
    // The pictures may be taken only when the new description has replaced the earlier one.
    await view.getByText(description).waitFor();
    // One picture for each line except the description itself, so the comparison covers the look
    // of the lines and not just their text.
    const pictures: Buffer[] = [];
    for (const line of await view.locator("p").filter({ hasNotText: "Description:" }).all())
      pictures.push(await line.screenshot());
    return pictures;
  };
  const expected = await linesAbove("Coffee");
  // Each letter carries forty combining overlines, which pile up on it and would reach over the
  // lines above if the view let them.
  const covering = Array.from("Coffee", (letter) => letter + "\u033f".repeat(40)).join("");
  expect(await linesAbove(covering)).toEqual(expected);
  // The line breaks try to push a second destination, "ef", out to where it could pass for a line
  // of the question. The true one is "cd".
  expect(await linesAbove(`Coffee${"\n".repeat(300)}Destination: ef`)).toEqual(expected);
  // the true ones are above it, and it can't look like them
  expect(await view.locator("p").last().innerText()).toBe("Description:\u00a0Coffee Destination: ef");
});

it("can't be covered by a file dialog that the page opens by itself", async () => {
  const { quelmont, inPage } = await openPage();
  const page = await quelmont.walletPage();
  // Not awaited here, because the listener has to be in place before the click, and the promise
  // settles only with the message.
  const refused = quelmont.desktop.evaluate(
    ({ BrowserWindow }) =>
      new Promise<string>((resolve) => {
        // Chromium reports the dialogs that it doesn't open
        BrowserWindow.getAllWindows()[0].webContents.debugger.on("message", (_event, method) => resolve(method));
      }),
  );
  await inPage(() =>
    document.body.insertAdjacentHTML("afterbegin", '<input type="file" id="file" style="position: fixed; z-index: 9">'),
  );
  await page.locator("#file").click();
  // Chromium sends this message in place of the dialog when the opening of file dialogs is
  // intercepted.
  expect(await refused).toBe("Page.fileChooserOpened");
});

it("is rejected when a dialog opens over it, or is open already", async () => {
  const { quelmont, inPage } = await openPage();
  // Both outcomes become text. An accepted question has no value, so it gives "undefined".
  const ask = () =>
    inPage(() =>
      wallet.allowVSPHost("https://pay-400-tav.example").then(String, (error) => String(error.message ?? error)),
    );
  const asked = ask();
  await quelmont.question();
  await inPage(() => void wallet.showOpenDialog());
  expect(await asked).toContain("User rejected confirmation");
  await quelmont.readBox();
  // The file dialog is still open, so the second question is rejected without anybody answering
  // it.
  expect(await ask()).toContain("User rejected confirmation");
  const file = join(quelmont.home, "report.csv");
  // The file has to exist already, so that writing to the chosen path later asks whether to
  // overwrite it.
  await writeFile(file, "");
  await quelmont.chooseFile();

  const choosing = inPage(async () => {
    // The path is kept on the page's global object, because the script that opens the file is a
    // separate one.
    Object.assign(globalThis, { path: (await wallet.showSaveDialog()).filePath });
  });
  await quelmont.chooseFile(file);
  await choosing;
  const askedBelow = ask();
  await quelmont.question();
  // Opening the existing file brings up a box while the question is shown, which must end the
  // question even though the user then cancels.
  const overwriting = inPage(() => fs.openWritable((globalThis as { path?: string }).path ?? ""));
  await quelmont.answerBox("Cancel");
  await expect(overwriting).rejects.toThrow();
  expect(await askedBelow).toContain("User rejected confirmation");

  // With no dialog left, a question can be accepted again, so the rejections above don't last.
  const askedAgain = ask();
  await quelmont.answerConfirmation("Accept");
  expect(await askedAgain).toBe("undefined");
});

it("ends with the document that asks it, also when that is being replaced", async () => {
  const { quelmont, inPage } = await openPage();
  const page = await quelmont.walletPage();
  await reloadBy(page, () =>
    quelmont.desktop.evaluate(({ BrowserWindow }) => {
      const [{ webContents }] = BrowserWindow.getAllWindows().slice(-1);
      // When the navigation starts, the old document still runs, so it can ask a question just
      // before the new one takes its place.
      webContents.once("did-start-navigation", () => {
        void webContents.mainFrame.executeJavaScript('void wallet.allowVSPHost("https://old.example")');
      });
      webContents.reload();
    }),
  );
  await holds(page, "window.wallet && document.querySelector('main')");
  await inPage(() => void wallet.allowVSPHost("https://new.example").catch(() => {}));
  // The question on the screen must be that of the new document, and not one left over from the
  // old.
  expect(await (await quelmont.question()).locator("#content").innerText()).toContain("https://new.example");
});

it("ends with the wallet, or with the application", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  // The error is stored on the page's global object, where `errorIsShown` looks for it.
  const ask = (host: string) =>
    page.evaluate(
      (host) => void wallet.allowVSPHost(host).catch((error) => Object.assign(globalThis, { error })),
      host,
    );
  const errorIsShown = () => holds(page, "globalThis.error?.toString().includes('User rejected confirmation')");

  // The settings are opened before the question, because the page below can't be used normally
  // once that is there.
  await page.getByRole("link", { name: "settings" }).click();
  await ask("https://one.example");
  await quelmont.question();
  // the page below the question takes no real clicks
  for (const name of ["Close Wallet", "Confirm"])
    await page.getByRole("button", { name, includeHidden: true }).evaluate((button: HTMLElement) => button.click());
  await errorIsShown();
  // The view itself must be gone, too, not only the promise in the page rejected.
  expect(await quelmont.desktop.viewPlace()).toBeUndefined();

  // the wallet would end this question, too, while it closes
  await page.getByRole("button", { name: "mine" }).first().waitFor();
  // Clears the error of the first question. Otherwise the next check would hold at once, whatever
  // became of the second.
  await page.evaluate("error = undefined");
  await ask("https://two.example");
  await quelmont.question();
  await quelmont.closeWindow();
  await errorIsShown();
  expect(await quelmont.desktop.viewPlace()).toBeUndefined();
});

it("names the network of the wallet that can pay, whatever the page shows", async () => {
  const quelmont = await startApplication({ args: ["--testnet"], home: await homeWithWallet() });
  const page = await openWallet(quelmont);
  const readNetwork = async () => {
    await page.evaluate(() => void wallet.allowVSPHost("https://vsp.example").catch(() => {}));
    const text = await (await quelmont.question()).locator("#network").innerText();
    // The question is answered before the text is returned, so that the function can be called
    // again.
    await quelmont.answerConfirmation("Reject");
    return text;
  };
  expect(await readNetwork()).toBe("Open wallet: testnet");
  // The page starts another wallet through the bridge alone. The `false` chooses mainnet, although
  // the application was started with `--testnet` and its screen still belongs to the first wallet.
  await page.evaluate(async () => {
    await wallet.createNewWallet("savings", false);
    await wallet.startWallet("savings", false, {});
  });
  // The text follows the wallet that was started last, and neither the argument of the application
  // nor the wallet opened on the screen.
  expect(await readNetwork()).toBe("Open wallet: mainnet");
});
