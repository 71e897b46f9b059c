export { Snackbar } from "./Snackbar.tsx";
