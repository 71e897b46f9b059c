// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { Route, Routes } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import { drawPage } from "#test/page/draw.tsx";
import { TutorialsPage } from "./index.ts";

// Vitest moves this call above the imports, so the page already loads with the test's bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
afterEach(cleanup);

it("can be read from the first page to the last with one key", async () => {
  const routes = (
    <Routes>
      <Route path="/tutorial/*" element={<TutorialsPage />} />
    </Routes>
  );
  const { user } = drawPage(routes, { path: "/tutorial/staking" });
  // Returns the attribute's text, not a boolean, and looks the link up again on each call.
  const isFirst = () => screen.getByRole("link", { name: "Previous" }).getAttribute("aria-disabled");
  const first = document.body.textContent;
  expect(isFirst()).toBe("true");
  screen.getByRole("link", { name: "Next" }).focus();
  await user.keyboard("{Enter}");
  expect(isFirst()).toBe("false");
  expect(document.body.textContent).not.toBe(first);
  // Staking has two pages, so one Enter reaches the last. Finish must take over the focus from
  // Next.
  expect(document.activeElement).toBe(screen.getByRole("link", { name: "Finish" }));
});
