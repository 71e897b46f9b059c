/** What is calculated from the wallet's whole history, for the charts and to be written to a file. */
export * from "./balanceHistory.ts";
export * from "./dailyBalances.ts";
export * from "./statCalculation.ts";
export * from "./statisticsExport.ts";
export * from "./ticketStatistics.ts";
