// @vitest-environment happy-dom
import { render } from "@testing-library/react";
import type { ReactNode } from "react";
import { expect, it, vi } from "vitest";
import { kidCheck, showCheck } from "./index.ts";

const Dialog = vi.fn((_: { children?: ReactNode }) => <p>content</p>);

it("shows a dialog unless `show` is false, and does not render it when hidden", () => {
  const Checked = showCheck(Dialog);
  expect(render(<Checked />).container.textContent).toBe("content");
  // The first render has called the mock, so its calls are cleared. Otherwise the last check would
  // fail even if the hidden dialog was not rendered.
  Dialog.mockClear();
  expect(render(<Checked show={false} />).container.textContent).toBe("");
  expect(Dialog).not.toHaveBeenCalled();
});

it("a component that needs children renders nothing without them", () => {
  const Checked = kidCheck(Dialog);
  expect(render(<Checked />).container.textContent).toBe("");
  // `Dialog` ignores its children, so "content" rather than "kid" shows that the component itself
  // was rendered.
  expect(render(<Checked>kid</Checked>).container.textContent).toBe("content");
});
