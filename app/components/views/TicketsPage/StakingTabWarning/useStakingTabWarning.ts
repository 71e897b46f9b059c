/*
 * Joins the ticket tutorial's slides with the user's progress through them.
 */
import { tutorials, useOnboardingTutorials } from "#app/components/views/SettingsPage/TutorialsTab/helpers/index.ts";

const { slides } = tutorials.tickets;

export const useStakingTabWarning = () => {
  const progress = useOnboardingTutorials().progressOf("tickets");
  // Without `visitedTabs`, no slide counts as seen.
  return { slides, progress, hasSeenAll: slides.every((_, index) => progress.visitedTabs?.includes(index)) };
};
