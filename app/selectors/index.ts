/** Everything that screens and commands read from the store: `import * as selectors from "#app/selectors/index.ts"`. */
export * from "./accounts.ts";
export * from "./daemon.ts";
export * from "./page.ts";
export * from "./settings.ts";
