// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { Route, Routes } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import { renderRoutes, startRoutes } from "#app/containers/screens.tsx";
import { configureStore, createPageHistory, initialState } from "#app/store/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";

// Vitest hoists this call above the imports, so the screens already get the test bridge when they
// load.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
afterEach(cleanup);

// replaces the following screens, which have their own tests
const { "initial/*": _, ...questions } = startRoutes;

/** Simulates the first launch, with these questions already answered. */
const launch = (answered: Record<string, boolean> = {}, locale = "de") => {
  // The answers start out as stored settings: with set_language false, the run begins at the
  // privacy question.
  const config = memoryConfig({ locale, ...answered });
  const wallet = {
    getCLIOptions: () => ({ rpcPresent: false }),
    getCustomTranslationMessages: () => undefined,
    getHeightSynced: () => undefined,
    getGlobalCfg: () => config,
    reloadAllowedExternalRequests: async () => true as const,
    changeMenuLocale: () => true as const,
    getAllVSPs: async () => [],
  };
  putBridge({ wallet });
  // The store and the page share this history, so a navigation from an action changes the screen,
  // and path() can read it.
  const history = createPageHistory("/getstarted");
  const store = configureStore(initialState(wallet), history);
  drawPage(
    <Routes>
      <Route path="/getstarted/*" element={<Routes>{renderRoutes(questions)}</Routes>} />
    </Routes>,
    { store, history },
  );
  // stored shows later writes too, and path is a function because the location changes as the test
  // goes on.
  return { stored: config.values, path: () => history.location.pathname };
};

/**
 * getByRole throws if there is no such button, so each press also checks that the expected screen
 * is shown.
 */
const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));

it("asks for language, privacy and mode, shows the introduction, and never asks again", async () => {
  const { stored, path } = launch();
  expect(screen.getByText("Deutsch")).toBeTruthy();
  await press("Continue");
  await press(/^Standard/);
  await press(/^Enable SPV/);
  // The tutorial may appear some time after the click, so this waits for it; press alone would
  // look only once.
  await screen.findByRole("button", { name: "step-3" });
  await press("step-3");
  // The names count from 0: step-3 is the last of four steps, the only one with Finish.
  expect(screen.getByRole("button", { name: "Finish" })).toBeTruthy();
  await press("step-1");
  // From step 1, two clicks lead to step 3, and the third finishes the tutorial.
  await press("Next");
  await press("Next");
  await press("Next");
  expect(path()).toBe("/getstarted/initial");
  // Further settings are allowed here. The four flags at the end must be false, or a question
  // would come up again at the next launch.
  expect(stored).toMatchObject({
    locale: "de",
    spv_mode: true,
    allowed_external_requests: [
      "EXTERNALREQUEST_NETWORK_STATUS",
      "EXTERNALREQUEST_STAKEPOOL_LISTING",
      "EXTERNALREQUEST_UPDATE_CHECK",
      "EXTERNALREQUEST_DAZORUV",
    ],
    set_language: false,
    show_privacy: false,
    show_spvchoice: false,
    show_tutorial: false,
  });
});

it("keeps the selected services when the user views the other privacy options", async () => {
  const { stored, path } = launch({ set_language: false });
  await press(/^Customize/);
  await userEvent.click(screen.getByRole("checkbox", { name: /Civara/ }));
  // Leaves the custom choice without accepting it.
  await press("Cancel");
  await press(/^Customize/);
  // Neither the tick nor Cancel may store anything; only Accept does.
  expect(stored.allowed_external_requests).toBeUndefined();
  await press("Accept");
  // The box was ticked only before Cancel, so this entry proves that the tick survived.
  expect(stored.allowed_external_requests).toEqual(["EXTERNALREQUEST_CIVARA"]);
  expect(path()).toBe("/getstarted/spvchoice");
});

it("allows no external requests when that is chosen", async () => {
  const { stored } = launch({ set_language: false });
  await press(/^No Outbound/);
  // An empty list is a stored answer, unlike undefined, which is what an unanswered question
  // leaves.
  expect(stored.allowed_external_requests).toEqual([]);
});
