/*
 * Wraps a TutorialCard in a clickable CardWrapper that reports the tutorial's name to
 * viewTutorialHandler.
 */
import { CardWrapper } from "#app/components/buttons/index.ts";
import { classNames } from "#app/du-do/index.ts";
import type { TutorialName } from "../../tutorials/tutorials.tsx";
import { TutorialCard, type TutorialCardProps } from "../TutorialCard/TutorialCard.tsx";
import styles from "./TutorialOverview.module.css";

/**
 * className is left out since the wrapper takes the styling. The remaining card props are passed
 * on unchanged, so progress looks the same as on a bare card.
 */
type Props = Omit<TutorialCardProps, "className"> & {
  viewTutorialHandler: (name: TutorialName) => void;
  autoFocus?: boolean;
};

/** A card that opens its tutorial. */
export const TutorialOverview = ({ viewTutorialHandler, autoFocus, ...card }: Props) => (
  <CardWrapper
    autoFocus={autoFocus}
    className={classNames(styles.card, !card.showProgressBar && styles.small)}
    onClick={() => viewTutorialHandler(card.name)}
  >
    <TutorialCard {...card} />
  </CardWrapper>
);
