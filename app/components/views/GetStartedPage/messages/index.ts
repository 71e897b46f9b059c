export * from "./messages.tsx";
