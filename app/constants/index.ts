export * from "./config.ts";
export * from "./dex.ts";
export * from "./governance.ts";
export * from "./messages.ts";
export * from "./opcode.ts";
export * from "./quelmont.ts";
export * from "./tavrel.ts";
