/** The two streams that announce changes. When they end, either the daemon has exited or they are reopened. */
import { ln } from "#app/bridge.ts";
import type { ClientKey, StreamedResponse } from "#app/constants/records.ts";
import type { Command, Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { getScbInfo } from "./backups.ts";
import { updateChannelList } from "./channels.ts";
import { updateTransactions } from "./funds.ts";
import { listLatestInvoices, takeInvoice } from "./invoices.ts";
import { updateLNWalletBalances } from "./nodeBalances.ts";
import { closeClients } from "./nodeClients.ts";

/**
 * Waiting before the reopening also keeps a stream that ends at once from being reopened in a
 * tight loop.
 */
const REOPEN_DELAY = 3000;

type NodeStream<Data> = {
  open: (client: ClientKey) => StreamedResponse<Data>;
  onData: (data: Data) => Step;
  /** Loads what was missed while the stream was closed. */
  catchUp: () => Step;
};

const keepOpen =
  <Data>(stream: NodeStream<Data>): Step =>
  (dispatch, getState, session) => {
    const { client } = getState().ln;
    if (!client) return;
    session.follow(stream.open(client), {
      data: (data) => dispatch(stream.onData(data)),
      end: () => {
        // The end belongs to the client that opened the stream. Once another client, or none, is
        // in the state, this stream is not reopened.
        if (getState().ln.client !== client) return;
        session.after(REOPEN_DELAY, () => runInBackground(dispatch(reopen(stream, client))));
      },
    });
  };

const reopen =
  <Data>(stream: NodeStream<Data>, client: ClientKey): Command =>
  async (dispatch, getState) => {
    // Credentials serve as the sign of life: if the bridge returns none, the daemon counts as
    // ended.
    const isRunning = Boolean(await ln.zeriraCreds());
    // The client may have changed during the request, and then neither branch may touch the state
    // of the new connection.
    if (getState().ln.client !== client) return;
    if (isRunning) {
      // The stream opens before the lists are loaded, so a change that happens during the loading
      // is still announced.
      dispatch(keepOpen(stream));
      dispatch(stream.catchUp());
      return;
    }
    // so that the screen offers to start the node again
    const { exists } = getState().ln;
    // closeClients reads the keys from the state, so it runs before the actions that report the
    // stop.
    dispatch(closeClients());
    dispatch({ type: "LNWALLET_ZERIRA_STOPPED" });
    dispatch({ type: "LNWALLET_CHECKED", exists });
    dispatch({ type: "LNWALLET_CONNECT_FAILED", error: "the daemon has ended" });
  };

/**
 * The event itself is ignored: whatever it announces, all four kinds of data are loaded, each
 * independently of the others.
 */
const refreshChannels = (): Step => (dispatch) => {
  runInBackground(dispatch(updateChannelList()));
  runInBackground(dispatch(updateLNWalletBalances()));
  runInBackground(dispatch(updateTransactions()));
  runInBackground(dispatch(getScbInfo()));
};

export const subscribeChannelEvents = (): Step =>
  keepOpen({ open: ln.subscribeChannelEvents, onData: refreshChannels, catchUp: refreshChannels });

export const subscribeToInvoices = (): Step =>
  keepOpen({
    open: ln.subscribeToInvoices,
    onData: takeInvoice,
    catchUp: () => (dispatch) => runInBackground(dispatch(listLatestInvoices())),
  });
