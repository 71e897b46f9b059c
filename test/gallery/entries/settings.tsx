/*
 * Shows the tabs of the settings page one below the other, followed by the tutorials in several
 * stages of reading. The tabs get no store here, so they work on the one that the gallery provides
 * around its entries. Handlers for opening or leaving a tutorial do nothing, so these samples stay
 * where they are.
 */
import { ConnectivitySettingsTab } from "#app/components/views/SettingsPage/ConnectivitySettingsTab/index.ts";
import { GeneralSettingsTab } from "#app/components/views/SettingsPage/GeneralSettingsTab/index.ts";
import { LinksTab } from "#app/components/views/SettingsPage/LinksTab/index.ts";
import { PrivacyandSecuritySettingsTab } from "#app/components/views/SettingsPage/PrivacyandSecuritySettingsTab/index.ts";
import {
  TutorialCard,
  TutorialOverview,
  TutorialPage,
  tutorials,
  useOnboardingTutorials,
} from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";
import { useTheme } from "#app/du-do/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

export const title = "Settings and tutorials";

const Settings = () => {
  // This is the setter of the gallery's own ThemeProvider, so choosing a theme in the General tab
  // switches the whole gallery, just like the toggle in its header.
  const { setThemeName } = useTheme();
  // The result of progressOf is spread into TutorialPage as props. The name given to it has to
  // match the page's own name, or the page would get the progress of another tutorial.
  const { progressOf } = useOnboardingTutorials();
  // The half read card has fixed progress: tabs 0, 1 and 2 are visited and tab 3 is active. The
  // compact one is an overview without its progress bar.
  return (
    <>
      <Sample title="Connectivity" wide bare>
        <ConnectivitySettingsTab />
      </Sample>
      <Sample title="General" wide bare>
        <GeneralSettingsTab setThemeName={setThemeName} />
      </Sample>
      <Sample title="Privacy and security" wide bare>
        <PrivacyandSecuritySettingsTab />
      </Sample>
      <Sample title="Links" wide bare stacked>
        <LinksTab />
      </Sample>
      <Sample title="Tutorial cards: full, half read, compact" wide bare stacked>
        <TutorialOverview name="ln" tutorials={tutorials} viewTutorialHandler={() => {}} showProgressBar />
        <TutorialCard name="lifecycle" tutorials={tutorials} visitedTabs={[0, 1, 2]} activeTabIndex={3} />
        <TutorialOverview name="powPos" tutorials={tutorials} viewTutorialHandler={() => {}} showProgressBar={false} />
      </Sample>
      <Sample title="An open tutorial" wide bare>
        <TutorialPage name="tickets" tutorials={tutorials} goBackHistory={() => {}} {...progressOf("tickets")} />
      </Sample>
    </>
  );
};

export default Settings;
