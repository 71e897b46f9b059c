import { classNames } from "#app/du-do/index.ts";
import { TutorialCard, type TutorialCardProps } from "../TutorialCard/TutorialCard.tsx";
import type { TutorialName } from "../tutorials.tsx";
import styles from "./TutorialOverview.module.css";

type Props = Omit<TutorialCardProps, "className"> & { viewTutorialHandler: (name: TutorialName) => void };

/** A card that opens its tutorial. */
export const TutorialOverview = ({ viewTutorialHandler, ...card }: Props) => (
  <button
    type="button"
    className={classNames(styles.cardWrapper, !card.showProgressBar && styles.small)}
    onClick={() => viewTutorialHandler(card.name)}
  >
    <TutorialCard {...card} />
    <span className={styles.continueButton}>
      <span className={styles.continueArrow} />
    </span>
  </button>
);
