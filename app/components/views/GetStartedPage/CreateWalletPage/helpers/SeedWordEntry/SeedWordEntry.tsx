import { type ClipboardEvent, useRef } from "react";
import type { StylesConfig } from "react-select";
import { Select } from "#app/components/inputs/index.ts";
import { SEED_WORDS } from "#app/constants/seed.ts";
import styles from "./SeedWordEntry.module.css";

type WordOption = { name: string };

const SEED_WORD_OPTIONS: readonly WordOption[] = SEED_WORDS.map((name) => ({ name }));
const MAX_OPTIONS = 5;

const beginningWith = (typed: string) =>
  SEED_WORD_OPTIONS.filter(({ name }) => name.toLowerCase().startsWith(typed.toLowerCase())).slice(0, MAX_OPTIONS);

const firstWords = beginningWith("");

/** The surrounding cell draws the border. */
const bare: StylesConfig<WordOption, false> = {
  control: (base) => ({ ...base, minHeight: 0, border: "none", boxShadow: "none", background: "none", cursor: "text" }),
  valueContainer: (base) => ({ ...base, justifyContent: "center", padding: 0 }),
  indicatorsContainer: () => ({ display: "none" }),
};

export type SeedWordEntryProps = {
  /** The cell's name for screen readers. */
  label: string;
  word: string;
  onChange: (word: string) => void;
  onPaste: (event: ClipboardEvent) => void;
  autoFocus?: boolean;
};

/** A field for one seed word, with suggestions that begin with the typed text. */
export const SeedWordEntry = ({ label, word, onChange, onPaste, autoFocus }: SeedWordEntryProps) => {
  const entry = useRef<HTMLDivElement>(null);
  // otherwise the focus would stay in the field, and the next typed word would replace this one
  const goOn = () => entry.current?.parentElement?.nextElementSibling?.querySelector("input")?.focus();
  return (
    <div ref={entry} className={styles.seedWordEntry} onPaste={onPaste}>
      <Select<WordOption>
        isAsync
        isSearchable
        aria-label={label}
        autoFocus={autoFocus}
        placeholder=""
        value={word ? { name: word } : null}
        getOptionLabel={({ name }) => name}
        getOptionValue={({ name }) => name}
        loadOptions={(typed, callback) => callback(beginningWith(typed))}
        defaultOptions={firstWords}
        onChange={(option) => {
          if (!option) return;
          onChange(option.name);
          goOn();
        }}
        onKeyDown={(event) => {
          // no suggestion matches
          if (event.key === " ") event.preventDefault();
        }}
        styles={bare}
      />
    </div>
  );
};
