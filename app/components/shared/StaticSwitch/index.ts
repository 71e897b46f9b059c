export { StaticSwitch } from "./StaticSwitch.tsx";
