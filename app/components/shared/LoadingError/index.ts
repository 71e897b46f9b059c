export { LoadingError } from "./LoadingError.tsx";
