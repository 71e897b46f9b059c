/** The version of the wallet daemon's interface. */
export * from "./wallet/walletVersion.ts";
