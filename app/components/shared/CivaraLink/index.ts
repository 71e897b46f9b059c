export { CivaraLink } from "./CivaraLink.tsx";
