export { Documentation as default } from "./Documentation.tsx";
