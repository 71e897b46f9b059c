import { classNames } from "#app/du-do/index.ts";
import { TutorialCard, type TutorialCardProps } from "../TutorialCard/TutorialCard.tsx";
import type { TutorialName } from "../tutorials.tsx";
import styles from "./TutorialOverview.module.css";

type Props = Omit<TutorialCardProps, "className"> & {
  viewTutorialHandler: (name: TutorialName) => void;
  autoFocus?: boolean;
};

/** A card that opens its tutorial. */
export const TutorialOverview = ({ viewTutorialHandler, autoFocus, ...card }: Props) => (
  <button
    type="button"
    // biome-ignore lint/a11y/noAutofocus: whoever leaves a tutorial comes back to its card
    autoFocus={autoFocus}
    className={classNames(styles.cardWrapper, !card.showProgressBar && styles.small)}
    onClick={() => viewTutorialHandler(card.name)}
  >
    <TutorialCard {...card} />
    <span className={styles.continueButton}>
      <span className={styles.continueArrow} />
    </span>
  </button>
);
