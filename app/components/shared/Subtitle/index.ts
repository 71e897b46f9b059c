export { Subtitle } from "./Subtitle.tsx";
