export { ExternalButton } from "./ExternalButton.tsx";
