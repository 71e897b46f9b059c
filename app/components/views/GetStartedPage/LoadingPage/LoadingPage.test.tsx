// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { drawPage } from "#test/page/draw.tsx";
import { LoadingPage } from "./LoadingPage.tsx";

// Vitest hoists this call above the imports, so the page's modules already receive the empty
// wallet when they load.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

afterEach(cleanup);

it("opens a tutorial with a click, but not with the second click of a double click on the wallet before it", () => {
  const show = vi.fn();
  drawPage(<LoadingPage onShowOnboardingTutorial={show} />);
  const card = screen.getByText("What is Lightning Network?");
  // The detail of a click event is its click count, so 2 plays the second click of a double click.
  fireEvent.click(card, { detail: 2 });
  expect(show).not.toHaveBeenCalled();
  fireEvent.click(card, { detail: 1 });
  expect(show).toHaveBeenCalledOnce();
});
