/** The videos beside the four introductory texts for new users. */
export { default as onboard01 } from "./onboard01.mp4?url";
export { default as onboard02 } from "./onboard02.mp4?url";
export { default as onboard03 } from "./onboard03.mp4?url";
export { default as onboard04 } from "./onboard04.mp4?url";
