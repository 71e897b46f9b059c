export { TutorialsTab } from "./TutorialsTab.tsx";
