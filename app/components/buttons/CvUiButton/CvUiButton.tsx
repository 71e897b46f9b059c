/*
 * Adapts the kit's button to the application's styles. Being disabled is passed on as the kind
 * "disabled", in place of the caller's kind. The class still follows the caller's kind, so a
 * disabled secondary button keeps its secondary class.
 */
import type { MouseEventHandler, ReactNode } from "react";
import { type ButtonKind, classNames, Button as KitButton } from "#app/du-do/index.ts";
import styles from "./CvUiButton.module.css";

export type CvUiButtonProps = {
  className?: string;
  kind?: ButtonKind;
  disabled?: boolean;
  loading?: boolean;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  children?: ReactNode;
  ariaLabel?: string;
};

/**
 * A kind without an entry gets no class of its own.
 */
const kinds: Partial<Record<ButtonKind, string>> = { secondary: styles.secondary };

/** A button for an action in a dialog or a form. */
export const CvUiButton = ({ className, kind, disabled, loading, onClick, children, ariaLabel }: CvUiButtonProps) => (
  <KitButton
    kind={disabled ? "disabled" : kind}
    className={classNames(styles.button, kind && kinds[kind], className)}
    loading={loading}
    onClick={onClick}
    aria-label={ariaLabel}
  >
    {children}
  </KitButton>
);
