export { VerticalAccordion } from "./VerticalAccordion.tsx";
