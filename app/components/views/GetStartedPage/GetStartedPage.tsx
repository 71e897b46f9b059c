/*
 * Draws the frame that stays the same from the launch to the open wallet: the links at the top,
 * the current screen and the progress of the chain. `useGetStarted` decides which screen is shown
 * and whether the links are, and supplies their handlers; this component keeps no state of its
 * own. The chain's progress takes another path, from `useDaemonStartup` directly to the bar at the
 * bottom.
 */
import { InvisibleButton } from "#app/components/buttons/index.ts";
import { LoaderBarBottom } from "#app/components/indicators/index.ts";
import { PageBody } from "#app/components/layout/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import styles from "./GetStartedPage.module.css";
import { LearnBasicsMsg, LogsLinkMsg, ReleaseInfoMsg, SettingsLinkMsg, UpdateAvailableLink } from "./messages/index.ts";
import { useGetStarted } from "./useGetStarted.tsx";

/** The page from the launch to the open wallet. */
export const GetStartedPage = () => {
  // `PageComponent` is a finished element, not a component type, so it is inserted as it is.
  // `hasLoaderBar` only adds a class to the container; the bar below is rendered in either case.
  // `show` collects the remaining values, among them the handlers of the links.
  const { updateAvailable, isTestNet, PageComponent, showNavLinks, hasLoaderBar, ...show } = useGetStarted();
  return (
    <PageBody getStarted isTestNet={isTestNet}>
      <div className={classNames(styles.container, hasLoaderBar && styles.aboveLoaderBar)}>
        <div className={styles.topLinks}>
          {updateAvailable && (
            <UpdateAvailableLink
              updateAvailable={updateAvailable}
              className={styles.updateAvailableLink}
              tooltipClassName={styles.updateAvailableTooltip}
            />
          )}
          {showNavLinks && (
            <>
              <InvisibleButton
                className={classNames(styles.invisibleButton, styles.tutorialButton)}
                onClick={show.onShowTutorial}
              >
                <LearnBasicsMsg />
              </InvisibleButton>
              <InvisibleButton
                className={classNames(styles.invisibleButton, styles.releaseNotesButton)}
                onClick={show.onShowReleaseNotes}
              >
                <ReleaseInfoMsg />
              </InvisibleButton>
              <InvisibleButton className={styles.invisibleButton} onClick={show.onShowSettings}>
                <SettingsLinkMsg />
              </InvisibleButton>
              <InvisibleButton className={styles.invisibleButton} onClick={show.onShowLogs}>
                <LogsLinkMsg />
              </InvisibleButton>
            </>
          )}
        </div>
        {PageComponent}
      </div>
      <ChainLoaderBar />
    </PageBody>
  );
};

/** A separate component, so that the page does not render again with each of the node's blocks. */
const ChainLoaderBar = () => (
  <LoaderBarBottom
    {...useDaemonStartup(["getCurrentBlockCount", "getNeededBlocks", "getEstimatedTimeLeft", "getDaemonSynced"])}
  />
);
