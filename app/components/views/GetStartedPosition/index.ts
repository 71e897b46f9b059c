export { GetStartedPosition } from "./GetStartedPosition.tsx";
