/*
 * Wraps three variants of react-select behind one set of props and one look. The flags isAsync and
 * isCreatable pick the variant; props common to all are gathered once, and those for loading or
 * creating go to their variant alone. The caller's styles are laid over the defaults part by part.
 * The choice belongs to the caller, which receives it through onChange and passes it back as
 * value.
 */
import { type ComponentType, type ReactNode, useMemo } from "react";
import SingleSelect, {
  type GroupBase,
  type OptionProps,
  type Props,
  type SelectComponentsConfig,
  type SingleValueProps,
  type StylesConfig,
} from "react-select";
import SearchingSelect from "react-select/async";
import CreatingSelect from "react-select/creatable";

type Renderers<Option> = {
  /** Render the chosen record and each record of the list; both receive it as `data`. */
  SingleValue?: ComponentType<SingleValueProps<Option, false>>;
  Option?: ComponentType<OptionProps<Option, false>>;
};

/**
 * Names of react-select's own props that go through with their original types; this group concerns
 * the choice and the state of the control.
 */
type Passed = "value" | "options" | "placeholder" | "isSearchable" | "isClearable" | "isDisabled" | "isLoading";
type Handed =
  "autoFocus" | "onKeyDown" | "className" | "classNames" | "noOptionsMessage" | "menuPlacement" | "isOptionDisabled";

export type SelectProps<Option> = Partial<Pick<Props<Option, false>, Passed | Handed>> &
  Partial<Pick<Props<Option, false>, "getOptionLabel" | "getOptionValue" | "formatOptionLabel">> & {
    id?: string;
    /** Called with the chosen record itself, or null when the choice was cleared. */
    onChange?: (option: Option | null) => void;
    onInputChange?: (text: string) => void;
    /** Override the style of single parts. */
    styles?: StylesConfig<Option, false>;
    customComponents?: Renderers<Option>;
    /** Accepts a typed text that is not in the list. */
    isCreatable?: boolean;
    /**
     * When given, react-select calls this for a new text instead of onChange, so the caller must
     * add and choose the record itself.
     */
    onCreateOption?: (text: string) => void;
    /**
     * Decides whether the entry for creating the typed text is offered.
     */
    isValidNewOption?: (text: string) => boolean;
    formatCreateLabel?: (text: string) => ReactNode;
    /** Loads records while the user types. */
    isAsync?: boolean;
    /**
     * Returns nothing; the records arrive through the callback.
     */
    loadOptions?: (text: string, callback: (options: readonly Option[]) => void) => void;
    /**
     * With true, loadOptions runs at the start with no text; a list is shown as it is until the
     * user types.
     */
    defaultOptions?: boolean | readonly Option[];
    "aria-label"?: string;
    "aria-labelledby"?: string;
  };

/** Above everything else in the page. */
const MENU_LEVEL = 10_001;

/** The same line as under a text field; the list floats below it. */
const ownStyles = <Option,>(): StylesConfig<Option, false> => ({
  // Reduces the box to its bottom line. On focus a shadow of 1px joins the border of 1px, so the
  // line looks 2px thick without moving the layout. The hover colour repeats the focus check, or
  // hovering would hide the focus.
  control: (base, { isFocused, isDisabled }) => ({
    ...base,
    minHeight: "3.3rem",
    border: "none",
    borderRadius: 0,
    borderBottom: `1px solid var(${isFocused ? "--accent-blue" : "--control-border-color"})`,
    boxShadow: isFocused ? "0 1px 0 var(--accent-blue)" : "none",
    background: "none",
    cursor: isDisabled ? "default" : "pointer",
    "&:hover": { borderColor: `var(${isFocused ? "--accent-blue" : "--text-secondary-color"})` },
  }),
  // Without padding here and margins on the parts below, the text starts exactly at the left end
  // of the line.
  valueContainer: (base) => ({ ...base, padding: 0 }),
  input: (base) => ({ ...base, margin: 0, padding: 0, color: "var(--text-color)" }),
  placeholder: (base) => ({ ...base, margin: 0, color: "var(--placeholder-color)" }),
  singleValue: (base, { isDisabled }) => ({
    ...base,
    margin: 0,
    color: `var(${isDisabled ? "--disabled-text-color" : "--text-color"})`,
  }),
  indicatorSeparator: () => ({ display: "none" }),
  // The arrow turns upside down while the list is open.
  dropdownIndicator: (base, { selectProps, isDisabled }) => ({
    ...base,
    padding: "0 0.4rem",
    color: `var(${isDisabled ? "--disabled-text-color" : "--text-secondary-color"})`,
    rotate: selectProps.menuIsOpen ? "180deg" : "none",
    "& svg": { width: "1.6rem", height: "1.6rem" },
  }),
  clearIndicator: (base) => ({ ...base, padding: "0 0.4rem", color: "var(--text-secondary-color)" }),
  menuPortal: (base) => ({ ...base, zIndex: MENU_LEVEL }),
  // Hidden overflow clips the options' backgrounds to the rounded corners.
  menu: (base) => ({
    ...base,
    marginTop: "0.4rem",
    overflow: "hidden",
    border: "1px solid var(--separator-color)",
    borderRadius: "5px",
    background: "var(--menu-background-color)",
    boxShadow: "0 6px 20px rgba(9, 20, 64, 0.16)",
  }),
  menuList: (base) => ({ ...base, padding: "0.4rem 0" }),
  // The background follows the focus, by mouse or keyboard; the chosen record is marked by its
  // weight alone, so the two states stay distinguishable.
  option: (base, { isFocused, isSelected, isDisabled }) => ({
    ...base,
    padding: "0.8rem 1.2rem",
    background: isFocused ? "var(--menu-hover-color)" : "none",
    color: `var(${isDisabled ? "--disabled-text-color" : "--text-color"})`,
    fontWeight: isSelected ? "var(--font-weight-semi-bold)" : "inherit",
    cursor: isDisabled ? "default" : "pointer",
    "&:active": { background: "var(--menu-hover-color)" },
  }),
  noOptionsMessage: (base) => ({ ...base, color: "var(--text-secondary-color)" }),
  loadingMessage: (base) => ({ ...base, color: "var(--text-secondary-color)" }),
});

/** A select control. Its list is rendered outside of all panels, which would cut it off. */
export const Select = <Option,>({
  id,
  onChange,
  styles,
  customComponents,
  isCreatable,
  isAsync,
  isSearchable = false,
  value = null,
  isValidNewOption,
  onCreateOption,
  formatCreateLabel,
  loadOptions,
  defaultOptions,
  ...props
}: SelectProps<Option>) => {
  // The merge is shallow: a caller's "control" replaces the whole function above and receives
  // react-select's base, not the style made here. An object created inline by the caller is new on
  // each render and defeats the memo.
  const merged = useMemo(() => ({ ...ownStyles<Option>(), ...styles }), [styles]);
  // The caller's props come first, so the settings after them win. A missing value has become
  // null, because react-select would keep a choice of its own for undefined. The id goes to the
  // inner input, where a label's htmlFor can find it.
  const shared = {
    ...props,
    value,
    inputId: id,
    isSearchable,
    isMulti: false as const,
    menuPlacement: props.menuPlacement ?? ("auto" as const),
    menuPosition: "fixed" as const,
    menuPortalTarget: document.querySelector("main") ?? document.body,
    // Drops react-select's second argument, which describes the action.
    onChange: (option: Option | null) => onChange?.(option),
    styles: merged,
    components: customComponents as SelectComponentsConfig<Option, false, GroupBase<Option>> | undefined,
  };
  // Kept apart from the shared props, as only the creatable variant takes them.
  const creating = { isValidNewOption, onCreateOption, formatCreateLabel };
  // Checked first, so isAsync decides if both flags are set.
  if (isAsync) return <SearchingSelect {...shared} loadOptions={loadOptions} defaultOptions={defaultOptions} />;
  return isCreatable ? <CreatingSelect {...shared} {...defined(creating)} /> : <SingleSelect {...shared} />;
};

/** Removes undefined properties, which react-select treats as values. */
const defined = <T extends object>(given: T) =>
  Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined)) as Partial<T>;
