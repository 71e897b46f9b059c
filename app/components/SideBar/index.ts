export { SideBar } from "./SideBar.tsx";
