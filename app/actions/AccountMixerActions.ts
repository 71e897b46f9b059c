/** The account mixer. */
export * from "./privacy/accountMixer.ts";
