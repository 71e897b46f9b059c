export { ReleaseNotes } from "./ReleaseNotes.tsx";
