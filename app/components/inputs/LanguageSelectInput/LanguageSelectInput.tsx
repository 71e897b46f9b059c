/*
 * Shows the available locales in a select with a flag beside each name. useOptions turns the
 * locale records into options and finds the chosen one, and withFlag draws an option both in the
 * menu and as the current value.
 */
import type { FormatOptionLabelMeta } from "react-select";
import { classNames } from "#app/du-do/index.ts";
import type { Locale } from "#app/i18n/locales/index.ts";
import { Select, type SelectProps } from "../Select/Select.tsx";
import { type OptionsProps, type SelectOption, useOptions } from "../SettingsInput/useOptions.ts";
import styles from "./LanguageSelectInput.module.css";

type LocaleOption = SelectOption<Locale>;

type Props = OptionsProps<Locale> &
  Pick<SelectProps<LocaleOption>, "ariaLabelledBy" | "aria-label" | "selectWithBigFont" | "className" | "onChange">;

/**
 * The locale's key doubles as the name of its flag's CSS class, so a new locale needs a class of
 * that name in the stylesheet.
 */
const withFlag = ({ key, label }: LocaleOption, { context }: FormatOptionLabelMeta<LocaleOption>) => (
  <span className={styles.label}>
    <span className={classNames(styles.flag, styles[key])} />
    <span className={context === "menu" ? styles.option : styles.singleValue}>{label}</span>
  </span>
);

/** Selects the application's language; each is listed under its own name. */
export const LanguageSelectInput = ({ value, options, valueKey, labelKey, className, ...props }: Props) => (
  <div className={className}>
    <Select {...props} {...useOptions({ value, options, valueKey, labelKey })} formatOptionLabel={withFlag} />
  </div>
);
