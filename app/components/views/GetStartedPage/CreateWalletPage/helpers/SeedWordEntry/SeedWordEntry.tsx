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

/** The cell around it draws the border. */
const bare: StylesConfig<WordOption, false> = {
  control: (base) => ({ ...base, minHeight: 0, border: "none", boxShadow: "none", background: "none", cursor: "text" }),
  valueContainer: (base) => ({ ...base, justifyContent: "center", padding: 0 }),
  indicatorsContainer: () => ({ display: "none" }),
};

export type SeedWordEntryProps = {
  /** What a screen reader calls the cell. */
  label: string;
  word: string;
  onChange: (word: string) => void;
  onPaste: (event: ClipboardEvent) => void;
  autoFocus?: boolean;
};

/** One word of a seed, chosen among those that begin like what is typed. */
export const SeedWordEntry = ({ label, word, onChange, onPaste, autoFocus }: SeedWordEntryProps) => {
  const entry = useRef<HTMLDivElement>(null);
  // else whoever types a seed from paper would write each word over the one before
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
          // no word has one
          if (event.key === " ") event.preventDefault();
        }}
        styles={bare}
      />
    </div>
  );
};
