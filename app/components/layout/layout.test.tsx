// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { push } from "#app/store/index.ts";
import { drawPage } from "#test/page/draw.tsx";
import { BlurableContainer, type PageTab, TabbedPage } from "./index.ts";

// Vitest hoists this call above the imports, so the components already load with an empty wallet.
vi.mock("#app/bridge.ts", () => ({ wallet: {} }));

// Unmounts what a test has drawn; otherwise the queries of the next test could find two pages.
afterEach(cleanup);

/**
 * The path follows from the name: "Sources" gets /settings/sources. Fields in `more` replace these
 * defaults.
 */
const tab = (name: string, more: Partial<PageTab> = {}): PageTab => ({
  label: name,
  path: `/settings/${name.toLowerCase()}`,
  content: <p>About {name}</p>,
  header: () => <span>Above {name}</span>,
  ...more,
});

/**
 * Trezor is disabled, so the visible indexes are General 0, Sources 1 and Logs 2.
 */
const tabs = [tab("General"), tab("Trezor", { disabled: true }), tab("Sources"), tab("Logs")];
const draw = (path: string) => drawPage(<TabbedPage tabs={tabs} header={<h1>Settings</h1>} />, { path });

/**
 * Each query throws unless exactly one element matches, so this also proves that no second tab's
 * content or header is rendered.
 */
const active = () => ({
  tab: screen.getByRole("tab", { selected: true }).textContent,
  shown: screen.getByText(/^About/).textContent,
  header: screen.getByText(/^Above/).textContent,
});
const of = (name: string) => ({ tab: name, shown: `About ${name}`, header: `Above ${name}` });

// No visible tab has the path /settings or /settings/trezor, so both cases keep the initial index
// 0, General.
it.each([
  { path: "/settings", name: "General" },
  { path: "/settings/sources", name: "Sources" },
  { path: "/settings/trezor", name: "General" },
])("opened at $path, the page shows $name", ({ path, name }) => {
  draw(path);
  expect(active()).toEqual(of(name));
});

it("choosing a tab navigates, and navigating changes the tab", async () => {
  const { user, history, store } = draw("/settings");
  await user.click(screen.getByRole("tab", { name: "Sources" }));
  await user.click(screen.getByRole("tab", { name: "Logs" }));
  expect([history.location.pathname, active()]).toEqual(["/settings/logs", of("Logs")]);
  // Goes back from /settings/logs to /settings/sources, which matches index 1 again.
  act(() => history.go(-1));
  expect(active()).toEqual(of("Sources"));
  // a route below the page without its own tab
  act(() => void store.dispatch(push("/settings/sources/some/detail")));
  // No tab's path equals the detail route, so the last selected index, 1, remains.
  expect(active()).toEqual(of("Sources"));
});

const Named = ({ name }: { name?: string }) => <p>{name}</p>;

it("passes its properties to a tab's content, which may be an element or a component", () => {
  // The element already has the name "own", which cloneElement replaces with "given"; the
  // component gets "given" through createElement.
  const pages = [<Named key="element" name="own" />, Named].map((content) => (
    <TabbedPage
      key={typeof content}
      tabs={[{ label: "Tab", content, key: "only", props: { name: "given" } }]}
      header={<h1>Page</h1>}
    />
  ));
  drawPage(pages);
  expect(screen.getAllByText("given")).toHaveLength(2);
});

it("the page is inert while a dialog is open", () => {
  const { store } = drawPage(
    <BlurableContainer>
      <button type="button">Send</button>
    </BlurableContainer>,
  );
  const container = screen.getByRole("button").parentElement!;
  const isAway = () => [container.hasAttribute("inert"), container.className.includes("blur")];
  act(() => void store.dispatch({ type: "MODAL_SHOWN" }));
  expect(isAway()).toEqual([true, true]);
  act(() => void store.dispatch({ type: "MODAL_HIDDEN" }));
  expect(isAway()).toEqual([false, false]);
});
