/*
 * Lets useOptions turn setting records into options and find the chosen one, then shows them in a
 * Select.
 */
import { Select, type SelectProps } from "../Select/Select.tsx";
import { type OptionsProps, type SelectOption, useOptions } from "./useOptions.ts";

/**
 * Record is a type parameter here and hides TypeScript's utility type of that name.
 */
type Props<Record> = OptionsProps<Record> &
  Omit<SelectProps<SelectOption<Record>>, keyof OptionsProps<Record>> & { disabled?: boolean };

/** Selects a value of a setting. */
export const SettingsInput = <Record extends object>({
  value,
  options,
  valueKey,
  labelKey,
  className,
  disabled,
  ...props
}: Props<Record>) => (
  <div className={className}>
    <Select isDisabled={disabled} {...props} {...useOptions({ value, options, valueKey, labelKey })} />
  </div>
);
