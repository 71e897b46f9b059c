import type { HttpAnswer } from "#app/constants/records.ts";
import type { ListedVSP, VSPInfo, VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";

/** An origin consists of "https://" and the host's name. */
export type VSPCalls = {
  getAllVSPs: () => Promise<ListedVSP[]>;
  getVSPInfo: (origin: string) => Promise<HttpAnswer<VSPInfo>>;
  /** `sig` is the signature of the compact JSON text of `json`. */
  getVSPTicketStatus: (request: {
    host: string;
    sig?: string;
    json: { tickethash: string };
  }) => Promise<HttpAnswer<VSPTicketStatus>>;
  /** Asks the user about a host that is not trusted yet. */
  allowVSPHost: (origin: string) => Promise<void>;
};
