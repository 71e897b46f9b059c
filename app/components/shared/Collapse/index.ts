export { Collapse } from "./Collapse.tsx";
