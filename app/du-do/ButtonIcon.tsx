import type { ComponentProps } from "react";
import styles from "./ButtonIcon.module.css";
import { classNames } from "./classNames.ts";
import { Icon } from "./Icon.tsx";
import type { IconType } from "./iconPaths.ts";
import { Spinner } from "./Spinner.tsx";

export type ButtonIconProps = Omit<ComponentProps<"button">, "type"> & {
  type: IconType;
  iconColor?: string;
  iconBackgroundColor?: string;
  loading?: boolean;
};

/** The name for screen readers if the caller gives neither a text nor a name. */
const names: Partial<Record<IconType, string>> = {
  accounts: "Accounts",
  cancel: "Cancel",
  copyToClipboard: "Copy",
  delete: "Delete",
  edit: "Edit",
  plus: "Add",
  qr: "QR code",
  questionmark: "Help",
  refresh: "Refresh",
  search: "Search",
  searchBlock: "Search in the block explorer",
};

/** A round button that shows one icon, followed by its text when it has one. */
export const ButtonIcon = ({
  type,
  iconColor,
  iconBackgroundColor,
  loading,
  disabled,
  className,
  children,
  ...props
}: ButtonIconProps) => (
  <button
    type="button"
    className={classNames(styles.button, className)}
    disabled={disabled || loading}
    aria-busy={loading || undefined}
    aria-label={children ? undefined : (names[type] ?? type)}
    {...props}
  >
    <span
      className={classNames(styles.icon, iconBackgroundColor && styles.filled)}
      style={{ color: iconColor, backgroundColor: iconBackgroundColor }}
    >
      {loading ? <Spinner invert /> : <Icon type={type} width={iconBackgroundColor ? 14 : 18} strokeWidth={2} />}
    </span>
    {children}
  </button>
);
