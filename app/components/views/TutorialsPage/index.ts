export { TutorialsPage } from "./TutorialsPage.tsx";
