/*
 * Combines a digits-only field with two buttons and keeps no number itself. Typing and clicking
 * just call the caller's handlers, and the new count shows once the caller passes it as
 * numTickets.
 */
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { InputProps } from "../Input/Input.tsx";
import { IntegerInput } from "../IntegerInput/IntegerInput.tsx";
import styles from "./NumTicketsInput.module.css";

/**
 * The unit is omitted because it follows the count: "ticket" for 1, otherwise "tickets". It is an
 * element, not a string, so numberIn can't strip it, and a pasted "5 tickets" is refused.
 */
export type NumTicketsInputProps = Omit<InputProps, "value" | "onChange" | "unit" | "children"> & {
  /** An empty text while the field is empty. */
  numTickets: number | "";
  incrementNumTickets: () => void;
  /**
   * Called on every click, also at 0 or in an empty field, so the caller has to keep the lower
   * limit.
   */
  decrementNumTickets: () => void;
  /**
   * Gets digits without white space, or an empty text when the field is cleared.
   */
  onChangeNumTickets: (typed: string) => void;
};

/** The number of tickets, which can be typed or changed with the buttons. */
export const NumTicketsInput = ({
  numTickets,
  incrementNumTickets,
  decrementNumTickets,
  onChangeNumTickets,
  ...props
}: NumTicketsInputProps) => (
  <div className={styles.container}>
    <IntegerInput
      {...props}
      newBiggerFontStyle
      className={styles.integerInputWrapper}
      inputClassNames={styles.integerInput}
      value={numTickets}
      onChange={({ target }) => onChangeNumTickets(target.value)}
      unitAreaClassName={styles.ticketUnitLabel}
      unit={
        numTickets === 1 ? <T id="numTicketsInput.ticket" m="ticket" /> : <T id="numTicketsInput.tickets" m="tickets" />
      }
    />
    <button
      type="button"
      aria-label="less"
      className={classNames(styles.icon, styles.less)}
      onClick={decrementNumTickets}
    />
    <button
      type="button"
      aria-label="more"
      className={classNames(styles.icon, styles.more)}
      onClick={incrementNumTickets}
    />
  </div>
);
