export { VSPSelect as default } from "./VSPSelect.tsx";
