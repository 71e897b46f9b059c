import type { ReactNode } from "react";
import { dispatchSingleMessage } from "#app/actions/SnackbarActions.ts";
import { useDispatch } from "#app/store/react.ts";
import styles from "./WatchOnlyWarnNotification.module.css";

const notice = { id: "watchOnly.warn", defaultMessage: "This functionality is disabled for watch-only Wallets" };

type Props = {
  /** The control is disabled because the wallet is watching-only. */
  isActive?: boolean;
  children: ReactNode;
};

/** Explains on a click why a disabled control can't be used. */
export const WatchOnlyWarnNotification = ({ isActive, children }: Props) => {
  const dispatch = useDispatch();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: users interact with the control inside
    // biome-ignore lint/a11y/useKeyWithClickEvents: clicks by keyboard bubble up from the control
    <span
      className={isActive ? styles.active : undefined}
      onClick={() => isActive && dispatch(dispatchSingleMessage(notice))}
    >
      {children}
    </span>
  );
};
