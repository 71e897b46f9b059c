// @vitest-environment happy-dom
import { cleanup, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ReactElement } from "react";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it, vi } from "vitest";
import {
  Button,
  Checkbox,
  CopyableText,
  Link,
  Paginator,
  RadioButtonGroup,
  Select,
  Tab,
  Tabs,
  TextInput,
  Tooltip,
} from "./index.ts";
import { pagesShown } from "./Paginator.tsx";

// Without this, elements of an earlier test would stay in the document, and the `getBy` queries
// throw when they find more than one match.
afterEach(cleanup);

/**
 * Every control is drawn inside an `IntlProvider`, and `rerender` keeps that wrapper.
 * `userEvent.setup()` also puts a stub in place of the clipboard, which the copying test reads
 * back.
 */
const draw = (element: ReactElement) => {
  const user = userEvent.setup();
  return {
    user,
    ...render(element, { wrapper: ({ children }) => <IntlProvider locale="en">{children}</IntlProvider> }),
  };
};

/**
 * The records have no `value` field, and tests compare them by identity, so they are shared rather
 * than built anew in each test.
 */
const accounts = [
  { label: "Default", number: 0 },
  { label: "Savings", number: 1 },
];

// The `false` and `null` among the children stand for tabs left out by a condition. They must not
// take up an index: "Receive" is 1 here, although it is the fourth child.
it("counts only the rendered tabs, and shows only the active one's content", async () => {
  const onSelectTab = vi.fn();
  const tabs = (activeTabIndex: number) => (
    <Tabs activeTabIndex={activeTabIndex} onSelectTab={onSelectTab}>
      {false}
      <Tab key="send" label="Send">
        sending
      </Tab>
      {null}
      <Tab key="receive" label="Receive">
        receiving
      </Tab>
    </Tabs>
  );
  const { user, rerender } = draw(tabs(0));
  await user.click(screen.getByText("Receive"));
  await user.click(screen.getByText("Send"));
  // Two clicks give one call. The test does not pass the new index back, so "Send" is still active
  // when it is clicked, and choosing the active tab reports nothing.
  expect(onSelectTab.mock.calls).toEqual([[1]]);
  // The parent owns the active index, so the content changes only once the new one is passed in.
  rerender(tabs(1));
  expect(screen.getByRole("tabpanel").textContent).toBe("receiving");
  expect(screen.getByRole("tab", { selected: true }).textContent).toBe("Receive");
});

/**
 * Adds the number to the label, so that "Default (0)" can only appear if the select used this
 * component and handed it the whole record as `data`.
 */
const Numbered = ({ data }: { data: (typeof accounts)[number] }) => <b>{`${data.label} (${data.number})`}</b>;

it("shows the list of a select outside of its panel, which would cut it off", async () => {
  const { user, container } = draw(<Select aria-label="Account" options={[{ label: "Savings" }]} />);
  await user.click(screen.getByRole("combobox"));
  // `container` holds what was rendered in place; an option outside it was put elsewhere in the
  // document.
  expect(container.contains(screen.getByRole("option", { name: "Savings" }))).toBe(false);
});

it("a select returns the chosen record itself, and renders it as configured", async () => {
  const onChange = vi.fn();
  const { user } = draw(
    <Select
      aria-label="Account"
      options={accounts}
      value={accounts[0]}
      getOptionValue={({ number }) => String(number)}
      onChange={onChange}
      customComponents={{ SingleValue: Numbered }}
    />,
  );
  expect(screen.getByText("Default (0)")).toBeTruthy();
  await user.click(screen.getByRole("combobox", { name: "Account" }));
  await user.click(screen.getByText("Savings"));
  // `toBe` compares identity, so a copy of the record would fail. Only the first argument is
  // checked.
  expect(onChange.mock.lastCall?.[0]).toBe(accounts[1]);
});

it("a select accepts a text that is not in its list, unless it isn't valid", async () => {
  const onCreateOption = vi.fn();
  const { user } = draw(
    <Select
      aria-label="Host"
      isCreatable
      isSearchable
      options={[]}
      isValidNewOption={(text) => text.includes(".")}
      onCreateOption={onCreateOption}
    />,
  );
  // "vsp" has no dot, so Enter creates nothing and the text stays in the field. The next typing
  // continues it, which is why the created option is "vsp.example" and not ".example".
  await user.type(screen.getByRole("combobox"), "vsp{Enter}");
  expect(onCreateOption).not.toHaveBeenCalled();
  await user.type(screen.getByRole("combobox"), ".example{Enter}");
  expect(onCreateOption.mock.calls).toEqual([["vsp.example"]]);
});

it("a select loads records while the user types", async () => {
  // Answers through the callback at once, with the labels that start with the typed text: "Sav"
  // leaves only "Savings".
  const loadOptions = vi.fn((text: string, callback: (options: typeof accounts) => void) =>
    callback(accounts.filter(({ label }) => label.startsWith(text))),
  );
  const { user } = draw(<Select aria-label="Account" isAsync isSearchable loadOptions={loadOptions} />);
  await user.type(screen.getByRole("combobox"), "Sav");
  // `findAllByRole` waits for options to appear, since the list may be drawn after the typing has
  // ended.
  expect((await screen.findAllByRole("option")).map(({ textContent }) => textContent)).toEqual(["Savings"]);
});

// An error is an alert, which screen readers announce at once; a success is a status, which waits
// its turn.
it.each([
  { given: { error: "This field is wrong" }, role: "alert", text: "This field is wrong" },
  { given: { success: "Found" }, role: "status", text: "Found" },
])("a text field shows $text, also to a screen reader", ({ given, role, text }) => {
  draw(<TextInput label="Name" readOnly {...given} />);
  const message = screen.getByRole(role);
  expect(message.textContent).toBe(text);
  // The field must name the message by its id, so that the text is also read when the field gets
  // the focus.
  expect(screen.getByLabelText("Name").getAttribute("aria-describedby")).toBe(message.id);
});

it("radio buttons return the chosen option's record, and nothing while they are disabled", async () => {
  const onChange = vi.fn();
  const options = [
    { value: true, label: "Yes" },
    { value: false, label: "No" },
  ];
  const { user, rerender } = draw(<RadioButtonGroup options={options} value={true} onChange={onChange} />);
  await user.click(screen.getByLabelText("No"));
  // `value` is still true, so "No" is still a change to report; only `disabled` can keep the
  // second click silent.
  rerender(<RadioButtonGroup options={options} value={true} onChange={onChange} disabled />);
  await user.click(screen.getByLabelText("No"));
  expect(onChange.mock.calls).toEqual([[options[1]]]);
});

// Pages count from 0. The first and last page stay visible, with the current one and its
// neighbours: at page 4 of 9 these are 0, 3 to 5 and 8, and each "gap" stands for the pages
// between. With 4 pages there is no gap at all.
it.each([
  { pages: 1, at: 0, shown: [0] },
  { pages: 4, at: 0, shown: [0, 1, 2, 3] },
  { pages: 9, at: 4, shown: [0, "gap", 3, 4, 5, "gap", 8] },
  { pages: 9, at: 8, shown: [0, "gap", 7, 8] },
])("with $pages pages, at page $at, shows $shown", ({ pages, at, shown }) => {
  expect(pagesShown(pages, at)).toEqual(shown);
});

it("a paginator returns the chosen page, counted from 0", async () => {
  const onPageChange = vi.fn();
  const { user } = draw(<Paginator pageCount={3} onPageChange={onPageChange} />);
  // No current page is passed, so the paginator keeps its own, starting at 0. "Previous page" has
  // nowhere to go, "Page 3" selects 2, "Next page" is already at the end, and "Previous page"
  // selects 1: four clicks, two calls.
  for (const name of ["Previous page", "Page 3", "Next page", "Previous page"]) {
    await user.click(screen.getByRole("button", { name }));
  }
  expect(onPageChange.mock.calls).toEqual([[{ selected: 2 }], [{ selected: 1 }]]);
});

it("a tooltip shows on hover, describes its element, and leaves it usable", async () => {
  const onClick = vi.fn();
  const tooltip = (disabled: boolean) => (
    <Tooltip content="Costs a fee" disabled={disabled}>
      <Button onClick={onClick}>Send</Button>
    </Tooltip>
  );
  const { user, rerender } = draw(tooltip(false));
  const button = screen.getByRole("button");
  await user.hover(button);
  // Follows the id on the button to the element it names. Without the attribute the lookup finds
  // nothing and the comparison fails.
  expect(document.getElementById(button.getAttribute("aria-describedby") ?? "")?.textContent).toBe("Costs a fee");
  await user.click(button);
  expect(onClick).toHaveBeenCalledOnce();
  rerender(tooltip(true));
  // `queryByRole` returns null when nothing matches, where `getByRole` would throw.
  expect(screen.queryByRole("tooltip")).toBeNull();
});

it("copies the whole text, also when it is truncated", async () => {
  const { user } = draw(
    <CopyableText>
      12<b>34</b>
    </CopyableText>,
  );
  await user.click(screen.getByRole("button"));
  // The text is split over a nested element, so "1234" shows that the parts are joined without
  // their markup.
  expect(await navigator.clipboard.readText()).toBe("1234");
  expect(screen.getByRole("tooltip").textContent).toBe("Copied");
});

it("a link can be rendered by another component", async () => {
  const onClick = vi.fn();
  const { user } = draw(
    <Link customComponent={Button} onClick={onClick}>
      Comments
    </Link>,
  );
  // Found by the role of a button, which shows that `Button` was rendered in place of a link.
  await user.click(screen.getByRole("button", { name: "Comments" }));
  expect(onClick).toHaveBeenCalledOnce();
});

it("a checkbox is toggled by its label", async () => {
  const onChange = vi.fn();
  const { user } = draw(<Checkbox id="always" label="Always" description="From now on" checked onChange={onChange} />);
  await user.click(screen.getByText("Always"));
  expect(onChange).toHaveBeenCalledOnce();
});
