/** The account mixer. */
export * from "./privacy/accountMixer.ts";
export * from "./privacy/mixerAccounts.ts";
