export { Tutorial as TutorialPage } from "./Tutorial.tsx";
