export { FormattedRelative } from "./FormattedRelative.tsx";
