/*
 * Fills the window while something closes and says what is still being waited for. The caller
 * supplies the title; the rest comes from the store, so the text follows the work as it completes.
 * A button to close regardless appears only when the store offers a `closeAnyway` function.
 */
import type { ReactNode } from "react";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { PageBody } from "#app/components/layout/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./ClosingScreen.module.css";

/** What closing waits for. If that takes too long, the user may close anyway. */
const Awaited = () => {
  // All the selectors run before the early return, because React needs the same hooks in the same
  // order on every render.
  const waits = useSelector(selectors.closingWaits);
  const isPaying = useSelector(selectors.isSendingTransaction);
  const isChangingPassphrase = useSelector(selectors.changePassphraseRequestAttempt);
  const isBackingUp = useSelector(selectors.isBackingUpTrezor);
  // Nothing is pending, so only the title and the loading animation remain. Otherwise one reason
  // is shown, the first that applies: a payment sent during a passphrase change is reported as the
  // payment, and work that fits none of the three gets the general text.
  if (!waits) return null;
  return (
    <div className={styles.awaited} role="status">
      <p>
        {isPaying ? (
          <T id="closing.waits.payment" m="Your payment is being sent." />
        ) : isChangingPassphrase ? (
          <T id="closing.waits.passphrase" m="Your passphrase is being changed." />
        ) : isBackingUp ? (
          <T
            id="closing.waits.trezorBackup"
            m="Your Trezor shows its recovery words only once: write all of them down first."
          />
        ) : (
          <T id="closing.waits.other" m="The last changes are being completed." />
        )}
      </p>
      {waits.closeAnyway && (
        <>
          {!isBackingUp && (
            <p>
              <T
                id="closing.delayed"
                m="The wallet does not answer, so it is not known whether this will be done. If you close it now, check this when you open it again."
              />
            </p>
          )}
          <KeyBlueButton onClick={waits.closeAnyway}>
            <T id="closing.closeAnyway" m="Close Anyway" />
          </KeyBlueButton>
        </>
      )}
    </div>
  );
};

/** Replaces all other screens while something closes. */
export const ClosingScreen = ({ title }: { title: ReactNode }) => (
  <PageBody getStarted isTestNet={useSelector(selectors.isTestNet)}>
    <TavrelLoading className={styles.loading} />
    <h1 className={styles.title}>{title}</h1>
    <Awaited />
  </PageBody>
);
