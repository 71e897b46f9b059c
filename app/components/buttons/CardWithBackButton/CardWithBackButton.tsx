/*
 * Puts a back button in front of the given content. A click dispatches `goBackHistory`, so the
 * caller supplies no handler. The arrow is an empty span, which leaves the button's name to its
 * aria label.
 */
import type { ReactNode } from "react";
import { goBackHistory } from "#app/actions/application/navigation.ts";
import { useDispatch } from "#app/store/react.ts";
import { InvisibleButton } from "../InvisibleButton/InvisibleButton.tsx";
import styles from "./CardWithBackButton.module.css";

/** The title card of a details page, with a back button. */
export const CardWithBackButton = ({ children }: { children: ReactNode }) => {
  const dispatch = useDispatch();
  return (
    <div className={styles.cardWrapper}>
      <InvisibleButton className={styles.backButton} ariaLabel="Back" onClick={() => dispatch(goBackHistory())}>
        <span className={styles.backArrow} />
      </InvisibleButton>
      {children}
    </div>
  );
};
