import type { ReactNode } from "react";
import { Message } from "#app/du-do/index.ts";
import { Title } from "../../helpers/index.ts";
import styles from "./SetupStep.module.css";

type Props = {
  title: ReactNode;
  description: ReactNode;
  /** Why the last try failed. */
  error?: ReactNode;
  /** End the step; the one that goes on comes first. */
  buttons: ReactNode;
  children?: ReactNode;
};

/** One question to the user of an opened wallet. */
export const SetupStep = ({ title, description, error, buttons, children }: Props) => (
  <div className={styles.content}>
    <Title className={styles.subtitle}>{title}</Title>
    <p className={styles.description}>{description}</p>
    {children}
    {error && <Message kind="error">{error}</Message>}
    <div className={styles.buttonWrapper}>{buttons}</div>
  </div>
);
