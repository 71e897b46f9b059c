/** The client of the decentralized exchange. */
export * from "./exchange/exchangeClient.ts";
export * from "./exchangeSetup/exchangeSetup.ts";
