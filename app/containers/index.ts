export { App } from "./App/App.tsx";
