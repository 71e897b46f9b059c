/*
 * Draws the page's subtitle, and again only when the wallet's name changes.
 */
import { memo } from "react";
import { T } from "#app/i18n/T.tsx";
import styles from "./SubtitleWalletName.module.css";

export const SubtitleWalletName = memo(({ walletName }: { walletName?: string | null }) => (
  <>
    <span className={styles.walletName}>{walletName}</span> <T id="accounts.subtitle" m="Accounts" />
  </>
));
