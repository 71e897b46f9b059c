// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { type ReactNode, useState } from "react";
import { afterEach, expect, it, vi } from "vitest";
import type { Network } from "#app/constants/quelmont.ts";
import { drawPage } from "#test/page/draw.tsx";
import { testState } from "#test/page/testState.ts";
import { ButtonsToolbar } from "./ButtonsToolbar/index.ts";
import { DetailsTable } from "./DetailsTable/index.ts";
import { ExternalLink } from "./ExternalLink/index.ts";
import { FormattedRelative } from "./FormattedRelative/index.ts";
import { VerticalAccordion } from "./VericalAccordion/index.ts";

const openExternalURL = vi.hoisted(() => vi.fn());
vi.mock("#app/bridge.ts", () => ({ wallet: { openExternalURL } }));

// Unmounts before the real clock returns, so that a component can still clear timers it set on the
// fake one. The mock is reset because tests compare its whole list of calls.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  openExternalURL.mockReset();
});

/**
 * Draws with the settings of the test state, in which only the network is replaced.
 */
const draw = (element: ReactNode, network: Network = "mainnet") => {
  const { currentSettings } = testState().settings;
  return drawPage(element, { state: { settings: { currentSettings: { ...currentSettings, network } } } });
};

// Leaving out `isValid` counts as valid, whereas null blocks the button just as false does.
// Loading blocks it even if the input is valid.
it.each([
  { props: {}, submits: 1 },
  { props: { isValid: true }, submits: 1 },
  { props: { isValid: false }, submits: 0 },
  { props: { isValid: null }, submits: 0 },
  { props: { isValid: true, loading: true }, submits: 0 },
])("a dialog with $props can be submitted $submits times", async ({ props, submits }) => {
  const onSubmit = vi.fn();
  draw(<ButtonsToolbar {...props} onSubmit={onSubmit} />);
  await userEvent.click(screen.getByRole("button", { name: /Continue/ }));
  expect(onSubmit).toHaveBeenCalledTimes(submits);
});

const main = "https://main.example";
const test = "https://test.example";

// `as const` keeps the network names as literal types, which `draw` requires; otherwise they would
// widen to string. The second case has no address for testnet and therefore falls back to `href`.
it.each([
  { network: "testnet", page: { href: main, hrefTestNet: test }, opened: test },
  { network: "testnet", page: { href: main }, opened: main },
  { network: "mainnet", page: { href: main, hrefTestNet: test }, opened: main },
] as const)("a link with $page opens $opened on $network", async ({ network, page, opened }) => {
  draw(<ExternalLink {...page}>Explore</ExternalLink>, network);
  await userEvent.click(screen.getByRole("link"));
  expect(openExternalURL.mock.calls).toEqual([[opened]]);
});

const second = 1000;
const day = 86_400 * second;

// Units are cut off, not rounded: 125 s ahead becomes 115 s after ten seconds, which is still "in
// 1 minute", and 20 days are "2 weeks". The second case crosses a unit, from 55 s to 65 s.
it.each([
  { away: -30 * second, text: "30 seconds ago", later: "40 seconds ago" },
  { away: -55 * second, text: "55 seconds ago", later: "1 minute ago" },
  { away: 125 * second, text: "in 2 minutes", later: "in 1 minute" },
  { away: -day, text: "yesterday", later: "yesterday" },
  { away: -20 * day, text: "2 weeks ago", later: "2 weeks ago" },
])("a time $away ms away is shown as $text, and ten seconds later as $later", ({ away, text, later }) => {
  // Has to come before `Date.now()` is read, as the fake timers also replace the date: the value
  // and the component then share one clock that stands still between the steps.
  vi.useFakeTimers();
  const { container } = draw(<FormattedRelative value={new Date(Date.now() + away)} updateInterval={1000} />);
  expect(container.textContent).toBe(text);
  // `act` applies the state updates set off by the timers before the text is read.
  act(() => void vi.advanceTimersByTime(10 * second));
  expect(container.textContent).toBe(later);
});

it("a relative time is right a minute after the computer was asleep for days", () => {
  vi.useFakeTimers();
  const { container } = draw(<FormattedRelative value={new Date(Date.now() - 3 * day)} />);
  expect(container.textContent).toBe("3 days ago");
  // Moves the date without firing any timer, as sleep does. The text can only be right afterwards
  // if it is calculated from the current date: counting elapsed ticks would give 3 days and a
  // minute, not 5 days.
  vi.setSystemTime(Date.now() + 2 * day);
  act(() => void vi.advanceTimersByTime(60 * second));
  expect(container.textContent).toBe("5 days ago");
});

/**
 * The accordion is told by `show` whether it is open, so a parent has to keep that state for the
 * clicks to have an effect.
 */
const Accordion = ({ disabled }: { disabled?: boolean }) => {
  const [isOpen, setOpen] = useState(false);
  return (
    <VerticalAccordion header="Details" show={isOpen} disabled={disabled} onToggleAccordion={() => setOpen(!isOpen)}>
      Inside
    </VerticalAccordion>
  );
};

it("expands an accordion by its heading and by its arrow, but not a disabled one", async () => {
  const { unmount } = draw(<Accordion />);
  await userEvent.click(screen.getByText("Details"));
  expect(screen.queryByText("Inside")).not.toBeNull();
  // Moves the focus on to the arrow, where Enter closes what the click on the heading has opened.
  await userEvent.tab();
  await userEvent.keyboard("{Enter}");
  expect(screen.queryByText("Inside")).toBeNull();
  // Without this, two headings would match "Details" and `getByText` would throw.
  unmount();
  draw(<Accordion disabled />);
  await userEvent.click(screen.getByText("Details"));
  expect(screen.queryByText("Inside")).toBeNull();
});

it("shows truncated and nested values, with their links and copy buttons", async () => {
  const hash = "0123456789abcdef";
  const data = [
    { label: "Hash", value: hash, truncate: 4, copyable: true, href: main },
    { label: "Block", value: hash, href: main },
    { label: "Peer", value: [{ label: "Alias", value: "hut" }] },
  ];
  const { container } = draw(<DetailsTable title="Details" data={data} expandable />);
  // An expandable table is collapsed at first: only its title is in the document.
  expect(container.textContent).toBe("Details");
  await userEvent.click(screen.getByRole("button", { name: "Details" }));
  // Truncating to 4 keeps 2 + 2 characters, and "Copied" is text of the copy button. The nested
  // table lies inside the value of "Peer", so its "hut" is found twice: within the outer `dd` and
  // as a `dd` of its own.
  expect(Array.from(container.querySelectorAll("dd"), (value) => value.textContent)).toEqual([
    "01...efCopied",
    hash,
    "Alias:hut",
    "hut",
  ]);
  // `getByRole` throws on several matches, so this also checks that just one link bears the whole
  // hash as its name.
  await userEvent.click(screen.getByRole("link", { name: hash }));
  await userEvent.click(screen.getByRole("button", { name: "Search in the block explorer" }));
  expect(openExternalURL.mock.calls).toEqual([[main], [main]]);
});
