import { classNames } from "#app/du-do/index.ts";
import { CvUiButton, type CvUiButtonProps } from "../CvUiButton/CvUiButton.tsx";
import styles from "./InvisibleCvUiButton.module.css";

/** The secondary action beside a `CvUiButton`: Cancel, Ask me later. */
export const InvisibleCvUiButton = ({ className, ...props }: CvUiButtonProps) => (
  <CvUiButton className={classNames(styles.button, className)} {...props} />
);
