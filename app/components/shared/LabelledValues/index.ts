export { LabelledValues } from "./LabelledValues.tsx";
