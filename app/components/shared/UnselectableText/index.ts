export { UnselectableText } from "./UnselectableText.tsx";
