export { CreatePassPhrase } from "./CreatePassPhrase.tsx";
