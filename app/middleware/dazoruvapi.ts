/** The block explorer, to which the page sends its requests directly. `url` is the API base of the current network. */
import { getJSON } from "#app/helpers/httpJson.ts";

export type ExplorerAgenda = {
  id: string;
  name: string;
  /** "finished" once the vote is over */
  status: string;
  /** any truthy value: the agenda passed */
  activated?: unknown;
  description: string;
};

export const getAdendasInfo = (url: string) => getJSON<ExplorerAgenda[]>(`${url}/agendas`);

/** `tav_unspent` is in coins. */
export const getLegacyTreasuryInfo = (url: string, address: string) =>
  getJSON<{ tav_unspent: number }>(`${url}/address/${address}/totals`);

/** In atoms. */
export const getTreasuryInfo = (url: string) => getJSON<{ balance: number }>(`${url}/treasury/balance`);
