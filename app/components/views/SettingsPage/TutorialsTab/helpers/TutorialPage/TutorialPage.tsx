/*
 * Draws one open tutorial: a wrapper with the Back button and the tutorial's card, then the paged
 * slides. It keeps no progress of its own: PagedTutorial gets the progress values together with
 * their setters, so a change of slide goes to the owner of that state and comes back as new props.
 * The Back button and the end of the slides both leave through goBackHistory.
 */
import { useRef } from "react";
import { useIntl } from "react-intl";
import { Tooltip } from "#app/du-do/index.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import type { TutorialName, Tutorials } from "../../tutorials/tutorials.tsx";
import type { TutorialProgress } from "../../tutorials/useOnboardingTutorials.ts";
import { PagedTutorial } from "../PagedTutorial/PagedTutorial.tsx";
import { TutorialCard } from "../TutorialCard/TutorialCard.tsx";
import styles from "./TutorialPage.module.css";

type Props = TutorialProgress & {
  name: TutorialName;
  tutorials: Tutorials;
  /** Closes the tutorial. */
  goBackHistory: () => void;
  pagedTutorialClassname?: string;
  tabContentWrapperClassName?: string;
};

/** An open tutorial: its description, and the slides below it. */
export const TutorialPage = (props: Props) => {
  // What is left in progress is spread into PagedTutorial, so a prop added to Props must also be
  // named here, or it is passed on as well.
  const { name, tutorials, goBackHistory, pagedTutorialClassname, tabContentWrapperClassName, ...progress } = props;
  const back = useIntl().formatMessage({ id: "tutorialpage.back", defaultMessage: "Back" });
  const card = useRef<HTMLDivElement>(null);
  // the list may have been scrolled, and its focused card is gone
  useMountEffect(() => {
    // "nearest" scrolls only as far as needed, and not at all if the card is already in view.
    card.current?.scrollIntoView({ block: "nearest" });
    // The wrapper's tabIndex of -1 lets code focus it without making it a tab stop, so the next
    // Tab reaches the Back button. preventScroll leaves the scrolling to the line above.
    card.current?.focus({ preventScroll: true });
  });
  return (
    <div>
      <div ref={card} tabIndex={-1} className={styles.cardWrapper}>
        <Tooltip content={back} className={styles.backTooltip}>
          <button type="button" aria-label={back} className={styles.backButton} onClick={goBackHistory}>
            <span className={styles.backArrow} />
          </button>
        </Tooltip>
        <TutorialCard
          name={name}
          tutorials={tutorials}
          visitedTabs={progress.visitedTabs}
          activeTabIndex={progress.activeTabIndex ?? 0}
        />
      </div>
      <PagedTutorial
        {...progress}
        slides={tutorials[name].slides}
        className={pagedTutorialClassname}
        tabContentWrapperClassName={tabContentWrapperClassName}
        onFinish={goBackHistory}
      />
    </div>
  );
};
