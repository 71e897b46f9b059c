/** The client of the decentralized exchange. */
export * from "./exchange/exchangeClient.ts";
export * from "./exchange/exchangeSetup.ts";
