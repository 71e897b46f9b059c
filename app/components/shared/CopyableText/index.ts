export { CopyableText } from "./CopyableText.tsx";
