/*
 * Pairs the texts of each kind of export with the calculation that produces its data.
 */
import {
  balancesStats,
  type Calculation,
  dailyBalancesStats,
  ticketStats,
  transactionStats,
  voteTimeStats,
} from "#app/actions/StatisticsActions.ts";
import { messages } from "./messages.ts";

const available = <Kind extends object>(value: string, kind: Kind, calcFunction: Calculation) => ({
  ...kind,
  value,
  calcFunction,
});

/**
 * The order is that of the select, and the export tab starts with the first entry, so moving
 * entries changes the default kind.
 */
export const availableExports = [
  available("transactions", messages.transactions, transactionStats),
  available("dailyBalances", messages.dailyBalances, dailyBalancesStats),
  available("balances", messages.balances, balancesStats),
  available("votetime", messages.voteTime, voteTimeStats),
  available("tickets", messages.tickets, ticketStats),
] as const;

export type ExportKind = (typeof availableExports)[number];
