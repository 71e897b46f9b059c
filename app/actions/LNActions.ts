/** The Lightning node. */
export * from "./lightning/lightningNode.ts";
