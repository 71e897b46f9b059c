export { TransitionMotionWrapper } from "./TransitionMotionWrapper.tsx";
