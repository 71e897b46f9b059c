/** The block explorer, to which the page sends its requests directly. `url` is the API base of the current network. */
import { getJSON } from "#app/helpers/httpJson.ts";
import { addressTotals, explorerAgendas, treasuryBalance } from "#app/helpers/serviceAnswers.ts";

export const getAdendasInfo = (url: string) => getJSON(`${url}/agendas`, explorerAgendas);

export const getLegacyTreasuryInfo = (url: string, address: string) =>
  getJSON(`${url}/address/${address}/totals`, addressTotals);

export const getTreasuryInfo = (url: string) => getJSON(`${url}/treasury/balance`, treasuryBalance);
