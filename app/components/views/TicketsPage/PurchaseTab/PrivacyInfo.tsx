/*
 * A button that folds its own explanation out and in; one local flag drives the icon, the ARIA
 * state and the hidden attribute together.
 */
import { useId, useState } from "react";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./PurchaseTab.module.css";

/** Says that the tickets will be mixed, with an explanation on request. */
export const PrivacyInfo = () => {
  const [isOpen, setOpen] = useState(false);
  // Unique within the page, so aria-controls finds its own text even if the component is drawn
  // twice. The text stays in the document while hidden, which keeps the reference valid.
  const descriptionId = useId();
  return (
    <button
      type="button"
      className={styles.privacyInfo}
      aria-expanded={isOpen}
      aria-controls={descriptionId}
      onClick={() => setOpen(!isOpen)}
    >
      <span>
        <T id="purchase.vsp.privacy.enabled" m="You are purchasing mixed tickets" />
      </span>
      <span className={classNames(styles.readMoreIcon, isOpen && styles.active)} />
      <span id={descriptionId} className={styles.privacyDescription} hidden={!isOpen}>
        <T
          id="purchase.vsp.privacy.enabled.description"
          m="Purchasing mixed tickets can take some time because mix transactions are only created every 10 minutes. The Privacy And Security page contains more information regarding the mixing process."
        />
      </span>
    </button>
  );
};
