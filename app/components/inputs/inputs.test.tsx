// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { type ReactNode, useState } from "react";
import { IntlProvider } from "react-intl";
import { afterEach, expect, it, vi } from "vitest";
import { ATOMS, type CurrencyDisplay, TAV } from "#app/constants/quelmont.ts";
import { StoreProvider } from "#app/store/react.ts";
import { testState } from "#test/page/testState.ts";
import {
  AddressInput,
  FileBrowserFilters,
  FloatInput,
  Input,
  type InputProps,
  IntegerInput,
  PasswordInput,
  PathBrowseInput,
  SettingsInput,
  SettingsTextInput,
  TavInput,
  type TavInputProps,
  type TypedAmount,
} from "./index.ts";

/**
 * Hoisted because the module factory below needs it early. The object serves as the whole fake
 * wallet.
 */
const dialogs = vi.hoisted(() => ({ showOpenDialog: vi.fn(), showSaveDialog: vi.fn() }));
vi.mock("#app/bridge.ts", () => ({ wallet: dialogs }));

afterEach(() => {
  cleanup();
  // The path test sets lasting answers, which must not reach a later test.
  for (const dialog of Object.values(dialogs)) dialog.mockReset();
});

/**
 * Draws with a store whose state never changes. The currency display is the one setting replaced,
 * and it decides whether amounts are typed in coins or atoms.
 */
const draw = (element: ReactNode, currencyDisplay: CurrencyDisplay = TAV) => {
  const { currentSettings } = testState().settings;
  const state = testState({ settings: { currentSettings: { ...currentSettings, currencyDisplay } } });
  const store = { getState: () => state, subscribe: () => () => {} };
  return render(
    <StoreProvider store={store as never}>
      <IntlProvider locale="en">{element}</IntlProvider>
    </StoreProvider>,
  );
};

/**
 * Throws unless there is exactly one text box. A password input doesn't have this role, so its
 * test searches by label.
 */
const field = () => screen.getByRole<HTMLInputElement>("textbox");

// An undefined error means that no alert is drawn. A missing value is reported only when errors
// are shown, and an invalid mark needs a value before it gives a message.
it.each([
  { props: { required: true, showErrors: true }, error: "This field is required" },
  { props: { required: true, showErrors: true, requiredMessage: "Say more" }, error: "Say more" },
  { props: { required: true }, error: undefined },
  { props: { invalid: true, showErrors: true }, error: undefined },
  { props: { invalid: true, showErrors: true, value: "x" }, error: "This field is wrong" },
  { props: { invalid: true, showErrors: true, value: "x", invalidMessage: "No word" }, error: "No word" },
])("a field with $props shows: $error", ({ props, error }) => {
  draw(<Input {...props} readOnly />);
  expect(screen.queryByRole("alert")?.textContent).toBe(error);
});

it("calls the handler for the enter key first, and no other if it handles the event", async () => {
  const told: string[] = [];
  draw(
    <Input
      readOnly
      onKeyDownSubmit={(event) => {
        told.push("submit");
        // Marks the event as handled, so onKeyDown isn't told about the enter key.
        event.preventDefault();
      }}
      onKeyDown={({ key }) => told.push(key)}
    />,
  );
  await userEvent.type(field(), "a{Enter}");
  expect(told).toEqual(["a", "submit"]);
});

/**
 * Plays a caller that records each reported text and passes it back as the value. The prop is
 * renamed because JSX takes a lower-case name for an HTML element.
 */
const Kept = ({ of: Field, report }: { of: typeof Input; report: (text: string) => void }) => {
  const [value, setValue] = useState("");
  const onChange: InputProps["onChange"] = ({ target }) => {
    report(target.value);
    setValue(target.value);
  };
  return <Field value={value} onChange={onChange} />;
};
/**
 * Defined at module level, so its identity is stable; a component created during a render would be
 * mounted anew and lose the focus.
 */
const Coins = (props: InputProps) => <FloatInput {...props} maxFracDigits={8} />;

// Rejected characters cause no report at all. For ".1.2", the first point becomes "0.", the second
// is dropped, and the 2 then gives "0.12".
it.each([
  { name: "a number", of: Coins, typed: "1,5x", reports: ["1", "1.", "1.5"] },
  { name: "a number", of: Coins, typed: ".1.2", reports: ["0.", "0.1", "0.12"] },
  { name: "a whole number", of: IntegerInput, typed: "-1a2", reports: ["1", "12"] },
  { name: "an address", of: AddressInput, typed: " Ts ", reports: ["T", "Ts"] },
])("$name typed as '$typed' reports $reports", async ({ of, typed, reports }) => {
  const report = vi.fn();
  draw(<Kept of={of} report={report} />);
  await userEvent.type(field(), typed);
  // The field must end with the last reported text, so a rejected character may not stay visible
  // either.
  expect([report.mock.calls.flat(), field().value]).toEqual([reports, reports.at(-1)]);
});

// Spaces may group thousands, a comma may be the decimal separator, and a unit is accepted if it
// is the field's own. Any other text in this list is refused as a whole, which leaves the 7 in
// place.
it.each([
  { unit: TAV, pasted: " 1\u202f000,25 ", text: "1000.25" },
  { unit: TAV, pasted: "0.5 TAV", text: "0.5" },
  { unit: ATOMS, pasted: "12 345 678", text: "12345678" },
  // texts that are no numbers
  { unit: TAV, pasted: "0\u201a5", text: "7" },
  { unit: TAV, pasted: "0\u00b75", text: "7" },
  { unit: TAV, pasted: "0 5", text: "7" },
  { unit: TAV, pasted: "1e-2", text: "7" },
  { unit: TAV, pasted: "-5", text: "7" },
  { unit: TAV, pasted: "1,234.56", text: "7" },
  { unit: TAV, pasted: "5 atoms", text: "7" },
  { unit: ATOMS, pasted: "1.5", text: "7" },
  { unit: ATOMS, pasted: "5 TAV", text: "7" },
] as const)("$pasted pasted over 7 $unit gives $text", async ({ unit, pasted, text }) => {
  draw(<TavInput />, unit);
  await userEvent.type(field(), "7");
  // Selects the whole text, so an accepted paste replaces the 7 instead of being added to it.
  await userEvent.tripleClick(field());
  await userEvent.paste(pasted);
  expect(field().value).toBe(text);
});

it("ignores a ninth decimal", () => {
  const report = vi.fn();
  draw(<Kept of={Coins} report={report} />);
  // Sets the whole text in one event. The ninth digit is cut off, not rounded: rounding would give
  // 0.12345679.
  fireEvent.change(field(), { target: { value: "0.123456789" } });
  expect(report).toHaveBeenCalledExactlyOnceWith("0.12345678");
});

// The limit is 2,100,000,000,000,000 atoms, or 21,000,000 coins. That amount itself is accepted;
// one atom more is reported as NaN and marked as wrong, although the caller asked for no errors.
it.each([
  { unit: TAV, typed: "0.1", atoms: 10_000_000 },
  { unit: TAV, typed: "0.00000001", atoms: 1 },
  { unit: TAV, typed: "21000000", atoms: 2_100_000_000_000_000 },
  { unit: TAV, typed: "21000000.00000001", atoms: Number.NaN, error: "This field is wrong" },
  { unit: ATOMS, typed: "2100000000000000", atoms: 2_100_000_000_000_000 },
  { unit: ATOMS, typed: "2100000000000001", atoms: Number.NaN, error: "This field is wrong" },
] as const)("$typed $unit are reported as $atoms atoms", ({ unit, typed, atoms, ...rest }) => {
  const report = vi.fn();
  draw(<TavInput amount={null} onChangeAmount={({ value, atomValue }) => report(value, atomValue)} />, unit);
  fireEvent.change(field(), { target: { value: typed } });
  // This matcher treats NaN as equal to NaN, so the rejected amounts can be compared like the
  // others.
  expect(report).toHaveBeenCalledExactlyOnceWith(typed, atoms);
  expect(screen.queryByRole("alert")?.textContent).toBe("error" in rest ? rest.error : undefined);
});

/**
 * Plays a caller that keeps the atoms but not the typed text. The button changes the amount from
 * outside, without a typing event.
 */
const Amount = ({ first, ...props }: Omit<TavInputProps, "amount"> & { first: TypedAmount }) => {
  const [amount, setAmount] = useState(first);
  return (
    <>
      <TavInput {...props} amount={amount} onChangeAmount={({ atomValue }) => setAmount(atomValue)} />
      <button type="button" onClick={() => setAmount(null)}>
        Clear
      </button>
    </>
  );
};

it("shows the initial amount in the display unit, and is cleared by its caller", async () => {
  draw(<Amount first={1_250_000_000} />);
  // 1,250,000,000 atoms become "12.50000000", and the trailing zeros are removed.
  expect(field().value).toBe("12.5");
  await userEvent.click(screen.getByText("Clear"));
  expect(field().value).toBe("");
});

it("keeps an incomplete amount while the user types", async () => {
  draw(<Amount first={null} />);
  // After the backspace the text is "0.", which is worth 0 atoms. The amount falls from 50,000,000
  // to 0, which would clear the field if it didn't know that the user is typing; the 7 would then
  // stand alone.
  await userEvent.type(field(), "0.5{Backspace}7");
  expect(field().value).toBe("0.7");
  await userEvent.clear(field());
  expect(field().value).toBe("");
});

// A button inside a form submits it by default, so the toggle must prevent that.
it("shows a password only on request, without submitting the surrounding form", async () => {
  const onSubmit = vi.fn();
  draw(
    <form onSubmit={onSubmit}>
      <PasswordInput label="Passphrase" value="secret" readOnly />
    </form>,
  );
  const password = screen.getByLabelText<HTMLInputElement>("Passphrase");
  expect(password.type).toBe("password");
  await userEvent.click(screen.getByRole("button", { name: "Toggle Passsword Visibility" }));
  expect([password.type, onSubmit.mock.calls]).toEqual(["text", []]);
});

// In the second case the user picks nothing: the list of paths is empty and no change is reported.
// The save dialog answers with a single path instead of a list.
it.each([
  { props: { type: "directory" }, ask: "showOpenDialog", answer: { filePaths: ["/data"] }, paths: ["/data"] },
  { props: { type: "file" }, ask: "showOpenDialog", answer: { filePaths: [] }, paths: [] },
  { props: { save: true }, ask: "showSaveDialog", answer: { filePath: "/out.csv" }, paths: ["/out.csv"] },
] as const)("a path is picked by $ask: $paths", async ({ props, ask, answer, paths }) => {
  dialogs[ask].mockResolvedValue(answer);
  const onChange = vi.fn();
  draw(<PathBrowseInput {...props} filters={[FileBrowserFilters.csv]} onChange={onChange} />);
  await userEvent.click(screen.getByRole("button", { name: "Select a path" }));
  expect(onChange.mock.calls.flat()).toEqual(paths);
  // The save case has no type and is expected to pass "openFile" as well.
  expect(dialogs[ask]).toHaveBeenCalledExactlyOnceWith({
    properties: ["type" in props && props.type === "directory" ? "openDirectory" : "openFile"],
    filters: [{ key: "csv", extensions: ["csv"], name: "CSV Files" }],
  });
});

it("finds the chosen setting by its text, and returns the chosen record", async () => {
  const onChange = vi.fn();
  const options = [
    { spv: true, name: "Enabled" },
    { spv: false, name: "Disabled" },
  ];
  // The value is the text "true" while the record holds a boolean, so the two must be compared as
  // text.
  draw(<SettingsInput value="true" options={options} valueKey="spv" labelKey="name" onChange={onChange} />);
  expect(screen.getByText("Enabled")).toBeTruthy();
  await userEvent.click(screen.getByRole("combobox"));
  await userEvent.click(screen.getByRole("option", { name: "Disabled" }));
  // The record keeps its own fields and gains value and label; the value is still the boolean, not
  // its text.
  expect(onChange.mock.lastCall).toEqual([{ spv: false, name: "Disabled", value: false, label: "Disabled" }]);
});

it("reports a setting's text only after the enter key or when the field loses the focus", async () => {
  const onChange = vi.fn();
  draw(<SettingsTextInput value="127.0.0.1" onChange={onChange} />);
  await userEvent.click(field());
  // Leaving an unedited field reports nothing, even though the key and the blur both try to
  // commit.
  await userEvent.tab();
  expect(onChange).not.toHaveBeenCalled();
  await userEvent.type(field(), ":9108");
  expect(onChange).not.toHaveBeenCalled();
  await userEvent.keyboard("{Enter}");
  // The enter key has already reported the text and reset the edited mark, so leaving the field
  // must not report it again.
  await userEvent.tab();
  expect(onChange.mock.calls).toEqual([["127.0.0.1:9108"]]);
  // An emptied field counts as an edit and is reported as an empty text.
  await userEvent.clear(field());
  await userEvent.tab();
  expect(onChange.mock.lastCall).toEqual([""]);
});
