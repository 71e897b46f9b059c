// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { Route, Routes } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import { viewAgendaDetails } from "#app/actions/GovernanceActions.ts";
import { EXTERNALREQUEST_DAZORUV } from "#app/constants/quelmont.ts";
import { drawPage } from "#test/page/draw.tsx";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { AgendaDetailsPage } from "./index.ts";

// Hoisted above the imports by Vitest, so that no module under test loads the real bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

afterEach(cleanup);

/**
 * Listed in the wallet's order; the page is expected to show the reverse.
 */
const choicesList = ["abstain", "no", "yes"].map((id) => ({ id }));

/** The wallet knows the agendas "open" and "over"; the explorer knows "over" as finished, and "past". */
const draw = (name: string) => {
  // The id doubles as the name because the page looks an agenda up by the name in its route, while
  // the wallet's choices refer to it by id.
  const agenda = (id: string, status: string) => ({ id, name: id, status, description: "" });
  const page = openFakeWallet(
    { getServiceEndpoints: () => ({}) as never },
    {
      settings: { currentSettings: { allowedExternalRequests: [EXTERNALREQUEST_DAZORUV] } as never },
      grpc: {
        allAgendas: [agenda("open", "started"), agenda("over", "finished"), agenda("past", "finished")],
        getAgendasResponse: { agendasList: ["open", "over"].map((id) => ({ id, choicesList })) } as never,
        getVoteChoicesResponse: [{ agendaId: "over", choiceId: "no" }] as never,
      },
    },
  );
  // Navigates before anything is drawn, so the first render is already at the agenda's route.
  page.store.dispatch(viewAgendaDetails(name));
  // The second route catches every other path, which makes leaving the details page visible as
  // plain text.
  const routes = (
    <Routes>
      <Route path="/agenda/details/:name/*" element={<AgendaDetailsPage />} />
      <Route path="*" element="the page before" />
    </Routes>
  );
  return drawPage(routes, page);
};

// "open" has no stored vote, so "abstain" is expected as its choice, while "over" has the stored
// "no". "past" is missing from the wallet's own list and has no options; "unheard of" is in
// neither list and must still draw a page with a way back.
it.each([
  { name: "open", title: "Voting for:", options: ["yes", "no", "abstain"], chosen: "abstain", isOpen: true },
  { name: "over", title: "Voted for:", options: ["yes", "no", "abstain"], chosen: "no", isOpen: false },
  { name: "past", options: [], isOpen: false },
  { name: "unheard of", options: [], isOpen: false },
])("the agenda $name has the options $options", async ({ name, title, options, chosen, isOpen }) => {
  const { user } = draw(name);
  const radios = screen.queryAllByRole("radio") as HTMLInputElement[];
  expect(radios.map(({ value }) => value)).toEqual(options);
  // Without radios this compares undefined with the row's absent `chosen`, so the rows without
  // options need no special case.
  expect(radios.find(({ checked }) => checked)?.value).toBe(chosen);
  if (title) expect(screen.getByRole("radiogroup", { name: title })).toBeTruthy();
  // Only an agenda that is still open may offer the button; a finished one shows its choices
  // without it.
  expect(screen.queryByRole("button", { name: "Update Preference" }) !== null).toBe(isOpen);
  await user.click(screen.getByRole("button", { name: "Back" }));
  expect(screen.getByText("the page before")).toBeTruthy();
});
