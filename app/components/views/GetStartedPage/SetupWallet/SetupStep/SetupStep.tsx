import type { ReactNode } from "react";
import { Message } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Title } from "../../helpers/index.ts";
import styles from "./SetupStep.module.css";

type Props = {
  title: ReactNode;
  description: ReactNode;
  /** It speaks of VSPs, and can be skipped. */
  isAboutVSPs?: boolean;
  /** Why the last try failed. */
  error?: ReactNode;
  /** End the step; the one that goes on comes first. */
  buttons: ReactNode;
  children?: ReactNode;
};

/** One question to the user of an opened wallet. */
export const SetupStep = ({ title, description, isAboutVSPs, error, buttons, children }: Props) => (
  <div className={styles.content}>
    <Title className={styles.subtitle}>{title}</Title>
    <p className={styles.description}>{description}</p>
    {isAboutVSPs && (
      <p className={styles.hint}>
        <T
          id="getstarted.setupStep.vspHint"
          m="A voting service provider (VSP) votes with your tickets while your wallet is closed, for a small fee. If you skip this step, it comes again when you next open this wallet."
        />
      </p>
    )}
    {children}
    {error && <Message kind="error">{error}</Message>}
    <div className={styles.buttonWrapper}>{buttons}</div>
  </div>
);
