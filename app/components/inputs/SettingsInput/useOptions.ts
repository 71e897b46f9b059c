import { useMemo } from "react";

/** A record as a select option, with additional fields for its value and label. */
export type SelectOption<Record> = Record & { value: unknown; label: string };

export type OptionsProps<Record> = {
  /** The chosen option, or the text of its value. */
  value?: string | SelectOption<Record> | null;
  options: readonly Record[];
  /** The names of the record's fields for its value and label. */
  valueKey: keyof Record;
  labelKey: keyof Record;
};

export const useOptions = <Record extends object>({ value, options, valueKey, labelKey }: OptionsProps<Record>) => {
  const offered = useMemo(
    () =>
      options.map(
        (record): SelectOption<Record> => ({
          ...record,
          value: record[valueKey],
          label: String(record[labelKey]),
        }),
      ),
    [options, valueKey, labelKey],
  );
  const chosen = typeof value === "string" ? offered.find((option) => String(option.value) === value) : value;
  return { options: offered, value: chosen ?? null };
};
