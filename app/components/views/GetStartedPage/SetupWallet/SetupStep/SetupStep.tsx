import type { ReactNode } from "react";
import { classNames, Message } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Title } from "../../helpers/index.ts";
import styles from "./SetupStep.module.css";

type Props = {
  title: ReactNode;
  description: ReactNode;
  /** The text about skipping mentions VSPs. */
  isAboutVSPs?: boolean;
  /** Gives the children and the buttons more width than the text. */
  isWide?: boolean;
  /** The error of the last attempt. */
  error?: ReactNode;
  /** The buttons, the confirming one first. */
  buttons: ReactNode;
  children?: ReactNode;
};

/** The layout of a setup step. */
export const SetupStep = ({ title, description, isAboutVSPs, isWide, error, buttons, children }: Props) => (
  <div className={classNames(styles.content, isWide && styles.wide)}>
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
