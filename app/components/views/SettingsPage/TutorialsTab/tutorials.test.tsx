// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import { Docs } from "#app/i18n/docs/index.ts";
import { icons } from "#app/style/themes/index.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { tutorials } from "./helpers/index.ts";
import { TutorialsTab } from "./index.ts";
import { pictureKey } from "./tutorials/tutorialPictures.ts";

// Vitest moves this call above the imports, so the components already get the test bridge when
// they load.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
afterEach(cleanup);

it("every slide has its document and its images", () => {
  // Each check yields true or the name that was looked up, so a failure lists the names at fault
  // instead of a bare false. An entry without a thumbnail adds an empty array, which flat()
  // removes.
  const wanted = Object.values(tutorials).flatMap(({ thumbnailImage, slides }) => [
    ...slides.map(({ doc }) => Docs.en?.[doc] !== undefined || doc),
    ...[thumbnailImage ?? [], ...slides.map(({ images }) => images)]
      .flat()
      .map((name) => pictureKey(name) in icons || name),
  ]);
  expect(wanted.filter((found) => found !== true)).toEqual([]);
});

const openTab = () => {
  // returns a promise, like newer browsers
  vi.spyOn(Element.prototype, "scrollIntoView").mockImplementation(async () => {});
  // The wallet writes to this same object, so seen() reads what was really stored, not what the
  // page shows. It is undefined until the first slide is marked.
  const config = memoryConfig();
  drawPage(<TutorialsTab />, openFakeWallet({ getGlobalCfg: () => config }));
  return {
    seen: () => config.values.visited_tutorial_tabs,
    open: (name: RegExp) => userEvent.click(screen.getByRole("button", { name })),
    press: (name: string) => userEvent.click(screen.getByRole("button", { name })),
    heading: () => screen.getByRole("heading").textContent,
  };
};

it("marks a slide as seen once the user continues, and the last one when it is shown", async () => {
  const { seen, open, press, heading } = openTab();
  await open(/Hybrid PoW/);
  // On the first slide this neither moves nor stores anything.
  await press("Previous");
  expect([heading(), seen()]).toEqual(["Proof-of-Work", undefined]);
  await press("Next");
  expect([heading(), seen()]).toEqual(["Proof-of-Stake", { powPos: [0] }]);
  // Leaving slide 1 marks it, and showing slide 2, the last of three, marks that one too: [0]
  // becomes [0, 1, 2].
  await press("Next arrow");
  expect(seen()).toEqual({ powPos: [0, 1, 2] });
  // On the last slide the same button closes the tutorial, so the heading is the tab's again.
  // Opening it once more starts at the first slide.
  await press("Next");
  expect(heading()).toBe("Learn about tavrel");
  await open(/Hybrid PoW/);
  expect(heading()).toBe("Proof-of-Work");
  await open(/^Back/);
  // Its only slide is also its last, so opening it is enough to store [0].
  await open(/Consensus Code/);
  expect(seen()).toEqual({ powPos: [0, 1, 2], consensusCode: [0] });
});

it("moves the focus from a tutorial's card to its page, and back to the card", async () => {
  const { open } = openTab();
  await open(/Ticket Lifecycle/);
  // The page's wrapper has the focus after opening, so a single Tab must land on the Back button.
  await userEvent.tab();
  expect(document.activeElement?.getAttribute("aria-label")).toBe("Back");
  await userEvent.keyboard("{Enter}");
  expect(document.activeElement).toBe(screen.getByRole("button", { name: /Ticket Lifecycle/ }));
});

it("continues at the last slide that was shown", async () => {
  const { open, press, heading } = openTab();
  await open(/Hybrid PoW/);
  await press("Next");
  await press("Back");
  // The slide with index 1 is counted from one: 2 of 3. Only slide 0 has been marked as seen by
  // now, so this is the position and not the number of slides seen.
  expect(screen.getByRole("button", { name: /Hybrid PoW/ }).textContent).toContain("2/3");
  await open(/Hybrid PoW/);
  expect(heading()).toBe("Proof-of-Stake");
});
