/*
 * Shows a signature under its own heading, as a text that can be copied; the caller decides
 * whether there is one to show.
 */
import { CopyableText, Subtitle } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Signature.module.css";

export const Signature = ({ signature }: { signature: string }) => (
  <div className={styles.copyableTextContainer}>
    <Subtitle title={<T id="security.signature" m="Signature" />} />
    <CopyableText id="signature" className={styles.copyableText} hoverText="Copy signature to clipboard">
      {signature}
    </CopyableText>
  </div>
);
