export { AnimatedContainer } from "./AnimatedContainer.tsx";
