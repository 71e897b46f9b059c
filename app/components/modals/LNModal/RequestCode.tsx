import type { ReactNode } from "react";
import { CopyableText } from "#app/components/shared/CopyableText/index.ts";
import styles from "./RequestCode.module.css";

/** A complete payment request, with a copy button unless it is no longer valid. */
export const RequestCode = ({ label, code, isUsable }: { label: ReactNode; code: string; isUsable: boolean }) => (
  <div>
    <div className={styles.requestCodeLabel}>{label}</div>
    {isUsable ? (
      <CopyableText truncate={false} tooltipPlacement="top" className={styles.paymentRequest}>
        {code}
      </CopyableText>
    ) : (
      <div className={styles.paymentRequest}>{code}</div>
    )}
  </div>
);
