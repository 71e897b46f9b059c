import type { ReactNode } from "react";
import { wallet } from "#app/bridge.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./PasteOrClear.module.css";

type Props = {
  value: string;
  onChange: (text: string) => void;
  clearLabel?: string;
  pasteLabel?: ReactNode;
};

/** A button inside a field: pastes from the clipboard into an empty one, and clears a filled one. */
export const PasteOrClear = ({ value, onChange, clearLabel = "Clear Address", pasteLabel }: Props) =>
  value ? (
    <button type="button" aria-label={clearLabel} className={styles.clearButton} onClick={() => onChange("")} />
  ) : (
    <button type="button" className={styles.pasteButton} onClick={() => onChange(wallet.readFromClipboard())}>
      {pasteLabel ?? <T id="sendtab.pasteAddress" m="Paste" />}
    </button>
  );
