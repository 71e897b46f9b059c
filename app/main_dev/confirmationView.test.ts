/*
 * Puts questions to `overlayConfirmation` with simulated views and a real page blocker, then reads
 * the messages sent to the view and to the window's page. `ask` opens a question, and `reply` or
 * `end` settles it. `takeSent` also empties the record, so a later check sees only newer messages.
 * The clock is real, so a test awaits `ask` before it expects the question in the view.
 */
import { beforeEach, expect, it } from "vitest";
import type { Network } from "#app/constants/quelmont.ts";
import { TestView, TestWindow } from "#test/mainProcess/testWindows.ts";
import { getConfirmBrowserViewBounds, overlayConfirmation } from "./confirmationView.ts";
import { createPageBlocker } from "./pageBlocker.ts";

// The view is centred: a width of 540 in 1192 leaves 326 at each side, and a height of 300 in 790
// leaves 245 above. Without a height, 380 is used. A view that is too high keeps a margin of 10:
// 600 becomes 580 in a window of 600.
it.each([
  { window: [1192, 790], height: 300, bounds: [326, 245, 540, 300] },
  { window: [1192, 790], height: undefined, bounds: [326, 205, 540, 380] },
  { window: [530, 790], height: 380, bounds: [0, 205, 530, 380] },
  { window: [520, 790], height: 380, bounds: [10, 205, 500, 380] },
  { window: [350, 299], height: 600, bounds: [10, 10, 330, 279] },
  { window: [1192, 600], height: 600, bounds: [326, 10, 540, 580] },
])(
  "in a window of $window places a view of height $height at $bounds",
  ({ window: [width, height], height: wanted, bounds }) => {
    const { x, y, ...size } = getConfirmBrowserViewBounds({ width, height }, wanted);
    expect([x, y, size.width, size.height]).toEqual(bounds);
  },
);

const question = { id: "first", title: "Sign Transaction", content: ["1 TAV"], theme: "dark" };
/**
 * Shares the title and theme with `question`, so that answers can be told apart only by the id.
 */
const next = { ...question, id: "next", content: ["500 TAV"] };
let window: TestWindow;
let view: TestView;
let cover: TestView;
/**
 * Read through a function, so that a test can change the network while a question is open.
 */
let network: Network | undefined;
let confirmation: ReturnType<typeof overlayConfirmation>;

/**
 * The blocker and the confirmation must share one window and one cover, since the blocker acts on
 * the page below them.
 */
const overlay = ({ asView }: TestView) => {
  const blocker = createPageBlocker(window.asWindow, cover.asView);
  return overlayConfirmation(window.asWindow, asView, cover.asView, blocker, () => network);
};

beforeEach(() => {
  window = new TestWindow();
  view = new TestView();
  cover = new TestView();
  network = "testnet";
  confirmation = overlay(view);
  // Without this event the view counts as still loading, and questions would be held back.
  view.contents.emit("did-finish-load");
});

it("shows a confirmation over the window, and accepts its answer once", async () => {
  await confirmation.ask(question);
  expect(view.contents.takeSent()).toEqual([
    ["fill-confirmation-dialog-contents", { ...question, followsManyClicks: false, network }],
    ["change-confirmation-dialog-height"],
  ]);
  // The order is the stacking order: the cover lies over the page, and the view over the cover.
  expect([...window.views]).toEqual([cover, view]);
  expect(view.contents.hasFocus).toBe(true);

  confirmation.reply("first", true);
  // The first reply has closed the question, so the repeated one must send nothing.
  confirmation.reply("first", true);
  expect(window.contents.takeSent()).toEqual([["confirmation-webframe-reply", "first", true]]);
  expect(window.views.size).toBe(0);
});

it("rejects a confirmation whose wallet closes, and takes a late answer to it for no other one", async () => {
  await confirmation.ask(question);
  confirmation.end();
  // Nothing is open any more, so the second call must not send another rejection.
  confirmation.end();
  expect(window.contents.takeSent()).toEqual([["confirmation-webframe-reply", "first", false]]);
  await confirmation.ask(next);
  // The id belongs to the question that has ended, so `next` stays open and can still be accepted.
  confirmation.reply("first", true);
  expect(window.contents.takeSent()).toEqual([]);
  confirmation.reply("next", true);
  expect(window.contents.takeSent()).toEqual([["confirmation-webframe-reply", "next", true]]);
});

it("names the open wallet's network, and rejects a confirmation when that has changed", async () => {
  network = "mainnet";
  await confirmation.ask(question);
  expect(view.contents.takeSent()[0][1]).toMatchObject({ network: "mainnet" });
  network = "testnet";
  // The user agreed to a question that named the main network, so the acceptance is turned into a
  // rejection.
  confirmation.reply("first", true);
  expect(window.contents.takeSent()).toEqual([["confirmation-webframe-reply", "first", false]]);
});

it("says that the user has already accepted a payment to an address, whose failure the page could make up", async () => {
  const payment = (payee: string) => ({ payees: [payee], warning: ["already accepted"] });
  const shown = async (payee: string, isAccepted: boolean) => {
    // Drops what earlier questions sent, so that the first message taken below belongs to this
    // one.
    view.contents.takeSent();
    await confirmation.ask({ ...question, payment: payment(payee) });
    const [[, { content }]] = view.contents.takeSent() as [string, { content: string[] }][];
    confirmation.reply("first", isAccepted);
    return content;
  };
  // A refused payment isn't remembered, so the second question for the shop has no warning either.
  // Its acceptance is remembered per payee: the friend's question stays plain, and only the shop's
  // next one starts with the warning.
  expect(await shown("shop", false)).toEqual(["1 TAV"]);
  expect(await shown("shop", true)).toEqual(["1 TAV"]);
  expect(await shown("friend", true)).toEqual(["1 TAV"]);
  expect(await shown("shop", true)).toEqual(["already accepted", "1 TAV"]);
});

it("rejects a confirmation that is requested while another one is open", async () => {
  await confirmation.ask(question);
  view.contents.takeSent();
  await confirmation.ask(next);
  expect(view.contents.takeSent()).toEqual([]);
  // The new question is answered at once with false, while the first keeps its place on the
  // screen.
  expect(window.contents.takeSent()).toEqual([["confirmation-webframe-reply", "next", false]]);
  expect(window.views.size).toBe(2);
});

it("shows a confirmation that was requested while the view was loading", async () => {
  const slow = new TestView();
  // This view has not reported that it loaded, so the question must be kept until it does.
  await overlay(slow).ask(question);
  expect(slow.contents.takeSent()).toEqual([]);
  slow.contents.emit("did-finish-load");
  expect(slow.contents.takeSent()[0]).toEqual([
    "fill-confirmation-dialog-contents",
    { ...question, followsManyClicks: false, network },
  ]);
});

it("shows the confirmation again after the view has crashed", async () => {
  await confirmation.ask(question);
  view.contents.emit("render-process-gone");
  view.contents.takeSent();
  // The reloaded view has lost its contents, so the open question must be sent again without a new
  // `ask`.
  view.contents.emit("did-finish-load");
  expect(view.contents.takeSent()[0]).toEqual([
    "fill-confirmation-dialog-contents",
    { ...question, followsManyClicks: false, network },
  ]);
});

it("ends a confirmation with the document that requested it", async () => {
  await confirmation.ask(question);
  window.contents.emit("did-navigate");
  expect(window.views.size).toBe(0);
  confirmation.reply("first", true);
  // The document that asked is gone, so not even a rejection may go to its successor.
  expect(window.contents.sent).toEqual([]);
});

it("keeps the buttons visible in a low window", async () => {
  window.size = [1192, 600];
  // The content is 60 lower than the window. The view has to end at its lower edge, 5 + 535 = 540,
  // or the buttons would be cut off.
  window.contentSize = [1192, 540];
  await confirmation.ask(question);
  confirmation.place(590);
  expect(view.bounds).toMatchObject({ y: 5, height: 535 });
});

it("covers the whole page, also when the window is maximised", async () => {
  await confirmation.ask(question);
  // Electron reports the window's new size before its content grows
  window.size = [1600, 981];
  window.emit("resize");
  window.contentSize = [1600, 954];
  // The resize event still saw the old content size, so the cover must follow this later event as
  // well.
  window.contentView.emit("bounds-changed");
  expect(cover.bounds).toEqual({ x: 0, y: 0, width: 1600, height: 954 });
});

it("gives the page neither keys nor the focus while a question is open, and shows nothing before the page is quiet", async () => {
  const press = () => {
    // `preventDefault` changes the same object that is read afterwards, so the result tells
    // whether the key was kept from the page.
    const event = { isStopped: false, preventDefault: () => Object.assign(event, { isStopped: true }) };
    window.contents.emit("before-input-event", event);
    return event.isStopped;
  };
  // A placeholder until the promise below hands over its `resolve`; calling it then lets the
  // pending script finish.
  let quieten = (_canOpenPickers: boolean) => {};
  const canOpenPickers = new Promise<boolean>((resolve) => (quieten = resolve));
  window.contents.executeJavaScriptInIsolatedWorld = () => canOpenPickers;
  const asked = confirmation.ask(question);
  // The cover must be there before the page is quiet, but the question must not.
  expect([...window.views]).toEqual([cover]);
  expect([press(), view.contents.takeSent()]).toEqual([true, []]);
  quieten(false);
  await asked;
  view.contents.hasFocus = false;
  view.contents.takeSent();
  // The focus goes to the view instead of the page when the window gets it back.
  window.emit("focus");
  expect([[...window.views], view.contents.hasFocus]).toEqual([[cover, view], true]);
  // the user has clicked elsewhere, and must read it again
  expect(view.contents.takeSent()).toEqual([["fill-confirmation-dialog-contents", expect.anything()]]);
  confirmation.reply("first", false);
  // Once the question is settled, keys must reach the page again.
  expect([window.views.size, press()]).toEqual([0, false]);
});

it("waits until no mouse button is held, since the page has chosen the pointer's picture until then", async () => {
  const pointer = (type: string, ...modifiers: string[]) =>
    window.contents.emit("input-event", {}, { type, modifiers });
  pointer("mouseDown", "leftbuttondown");
  const asked = confirmation.ask(question);
  pointer("mouseMove", "leftButtonDown");
  // the pauses between two looks
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(view.contents.takeSent()).toEqual([]);
  // The event still names the button among its modifiers, but has to count as its release.
  pointer("mouseUp", "leftbuttondown");
  await asked;
  expect(view.contents.takeSent()).not.toEqual([]);
});

it("counts the taps on the empty window before a question", async () => {
  const tap = (contents: TestView["contents"]) => {
    for (const type of ["touchStart", "touchEnd"]) contents.emit("input-event", {}, { type });
  };
  tap(window.contents);
  // Taps the cover while `ask` still waits for the page, so taps that land there before the
  // question appears must count, too.
  window.contents.executeJavaScriptInIsolatedWorld = async () => {
    tap(cover.contents);
    return false;
  };
  await confirmation.ask(question);
  expect(view.contents.takeSent()[0]).toEqual([
    "fill-confirmation-dialog-contents",
    { ...question, followsManyClicks: true, network },
  ]);
});

it("rejects a question when the page can't be kept quiet", async () => {
  window.contents.executeJavaScriptInIsolatedWorld = () => Promise.reject(new Error("gone"));
  await confirmation.ask(question);
  expect(window.contents.takeSent()).toEqual([["confirmation-webframe-reply", "first", false]]);
  // The cover must go as well, or the page would stay blocked with no question to answer.
  expect([window.views.size, view.contents.takeSent()]).toEqual([0, []]);
});
