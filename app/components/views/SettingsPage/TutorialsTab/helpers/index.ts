/** The components of the illustrated tutorials: cards, an open tutorial, its slides. */

export {
  default as tutorials,
  type TutorialEntry,
  type TutorialName,
  type TutorialSlide,
  type Tutorials,
  tutorialList,
  tutorialShortList,
} from "../tutorials/tutorials.tsx";
export { useOnboardingTutorials } from "../tutorials/useOnboardingTutorials.ts";
export { PagedTutorial } from "./PagedTutorial/PagedTutorial.tsx";
export { TutorialCard } from "./TutorialCard/TutorialCard.tsx";
export { TutorialOverview } from "./TutorialOverview/TutorialOverview.tsx";
export { TutorialPage } from "./TutorialPage/TutorialPage.tsx";
