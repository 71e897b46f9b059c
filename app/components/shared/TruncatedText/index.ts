export { TruncatedText } from "./TruncatedText.tsx";
