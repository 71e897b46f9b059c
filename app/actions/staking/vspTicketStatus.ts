/** What the VSPs report about the wallet's tickets. */
import { wallet } from "#app/bridge.ts";
import { IMMATURE, LIVE, VSP_FEE_PROCESS_CONFIRMED } from "#app/constants/quelmont.ts";
import type { OutputScript } from "#app/constants/records.ts";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import { saidBy } from "#app/helpers/errors.ts";
import type { VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { requireWalletService, txURLBuilder } from "#app/selectors/index.ts";
import { type Command, runRequest, type Step } from "#app/store/index.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { signMessageAttempt } from "../privacy/signedMessages.ts";
import { processManagedTickets } from "./vspTicketFees.ts";

type Ticket = Pick<NormalizedStakeTransaction, "txHash" | "status" | "feeStatus"> & {
  ticketTx: Pick<NormalizedStakeTransaction["ticketTx"], "vspHost">;
};

/** A transaction in the form that `decodeRawTransaction` returns. */
type DecodedTicket = { outputs: readonly { decodedScript: Pick<OutputScript, "address"> }[] };

/** `feetxUrl` is the fee transaction's page in the block explorer. */
type ShownVSPTicketStatus = VSPTicketStatus & { feetxUrl?: string };

/**
 * Requests a ticket's status from its VSP, signed with the key of the ticket's commitment address. Returns nothing
 * after a failure, which was dispatched.
 */
export const getVSPTicketStatus =
  (
    passphrase: string,
    ticket: Ticket,
    decodedTx: DecodedTicket | undefined,
  ): Command<ShownVSPTicketStatus | undefined> =>
  async (dispatch) => {
    const host = ticket.ticketTx?.vspHost;
    const address = decodedTx?.outputs[1]?.decodedScript.address;
    if (!ticket.txHash || !host || !address) {
      const invalid = ticket.txHash && host ? "decodedTx" : "tx";
      dispatch({ type: "GETVSP_TICKET_STATUS_FAILED", error: new Error(`Invalid ${invalid} parameter`) });
      return undefined;
    }
    // exactly the text that the bridge sends
    const json = { tickethash: ticket.txHash };
    const sig = await dispatch(signMessageAttempt(address, JSON.stringify(json), passphrase));
    if (!sig) return undefined;
    const asking = runRequest(dispatch, "GETVSP_TICKET_STATUS", async () => {
      await wallet.allowVSPHost(host);
      const { data } = await wallet.getVSPTicketStatus({ host, sig, json });
      return { ticketStatus: dispatch(checked(data, ticket, passphrase)) };
    });
    return (await logFailure(asking))?.ticketStatus;
  };

const unspent: readonly string[] = [IMMATURE, LIVE];

/** Throws if the VSP reports an error. If it confirms a fee that the wallet counts as unpaid, updates the wallet. */
const checked =
  (answer: VSPTicketStatus | undefined, ticket: Ticket, passphrase: string): Step<ShownVSPTicketStatus> =>
  (dispatch, getState) => {
    const { code, message = "The VSP refused the request", feetxstatus, feetxhash } = answer ?? {};
    if (code !== undefined) throw saidBy(String(ticket.ticketTx.vspHost), `${message} (code: ${code})`);
    if (!feetxstatus) throw new Error("Invalid response from the VSP");
    const isNews = feetxstatus === "confirmed" && ticket.feeStatus !== VSP_FEE_PROCESS_CONFIRMED;
    if (isNews && unspent.includes(ticket.status)) runInBackground(dispatch(processManagedTickets(passphrase)));
    return { ...answer, feetxUrl: feetxhash && txURLBuilder(getState())(feetxhash) };
  };

/**
 * Signs with the key of the ticket's commitment address; returns hexadecimal. The address's account must be unlocked.
 */
export const getTicketSignature =
  (ticketHash: string, message: string): Command<string> =>
  async (_dispatch, getState) => {
    const service = requireWalletService(getState());
    const { ticketAddresses } = await wallet.committedTickets(service, [strHashToRaw(ticketHash)]);
    const [committed] = ticketAddresses;
    if (!committed) throw new Error(`The wallet has no ticket ${ticketHash}`);
    return (await wallet.signMessage(service, committed.address, message)).signature;
  };
