/** Statistics calculated from the wallet's whole history, for the charts and the CSV exports. */
export * from "./statistics/balanceHistory.ts";
export * from "./statistics/dailyBalances.ts";
export * from "./statistics/statCalculation.ts";
export * from "./statistics/statisticsExport.ts";
export * from "./statistics/ticketStatistics.ts";
