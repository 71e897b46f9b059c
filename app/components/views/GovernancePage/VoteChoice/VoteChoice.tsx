/*
 * Draws a titled radio group next to the button passed as children. It holds no selection itself:
 * the parent owns the value and gets each change through setSelected.
 */
import { type ReactNode, useId } from "react";
import { RadioButtonGroup } from "#app/du-do/index.ts";
import styles from "./VoteChoice.module.css";

/**
 * The value is both what the parent receives and the name of the option's class in the stylesheet.
 */
type Option = { value: string; label: ReactNode };

type Props = {
  title: ReactNode;
  options: readonly Option[];
  selected?: string;
  setSelected: (value: string) => void;
  disabled?: boolean;
  name?: string;
  /** The button that casts the vote. */
  children?: ReactNode;
};

/** The options of a vote, each in its own colour. */
export const VoteChoice = ({ title, options, selected, setSelected, children, ...group }: Props) => {
  // Names the radio group by its title for screen readers; the id stays unique with several votes
  // on one page.
  const titleId = useId();
  return (
    <div className={styles.voteSection}>
      <div className={styles.votePreference}>
        <div id={titleId} className={styles.preferenceTitle}>
          {title}
        </div>
        <RadioButtonGroup
          {...group}
          aria-labelledby={titleId}
          options={options}
          optionsClassName={options.map(({ value }) => styles[value])}
          value={selected}
          onChange={({ value }) => setSelected(value)}
        />
      </div>
      {children}
    </div>
  );
};
