export { OnboardingTutorialPage } from "./OnboardingTutorialPage.tsx";
