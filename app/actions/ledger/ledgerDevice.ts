/**
 * Connects to a Ledger. Each operation opens and closes the device, and operations are queued. The keys stay on the
 * device: the wallet only receives the account's public key.
 */

import { DeviceError } from "#app/helpers/deviceError.ts";
import { ACCOUNT_PATH, fixPubKeyChecksum } from "#app/helpers/ledger.ts";
import type { CoinClient, Transport } from "#app/middleware/ledger/coinClient.ts";
import { isTestNet } from "#app/selectors/index.ts";
import { type Command, ofApplication, runRequest, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";

/** The coin's name in the device's own menu. */
export const coin = "tavrel";

/** The status codes of a device that shows its menu or is locked, so that the coin's app is not open. */
const wrongScreenStatus = 0x6511;
const wrongAppStatus = 0x6e00;

const explain = (error: unknown): unknown => {
  const { statusCode, message } = Object(error);
  if (!message) return error;
  const isAppClosed = statusCode === wrongScreenStatus || statusCode === wrongAppStatus;
  return new DeviceError(isAppClosed ? "the tavrel ledger app is not open on the device" : message, { cause: error });
};

let lastOperation: Promise<unknown> = Promise.resolve();

/** Runs an operation on the device after the previous one has ended. */
export const doWithTransport = <Result>(operation: (transport: Transport) => Promise<Result>): Promise<Result> => {
  const result = lastOperation.then(async () => {
    try {
      const { openTransport } = await import("#app/middleware/ledger/transport.ts");
      const transport = await openTransport();
      const outcome = await operation(transport).catch(async (error) => {
        // if closing fails too, the operation's own error is the one to report
        await transport.close().catch(() => {});
        throw error;
      });
      await transport.close();
      return outcome;
    } catch (error) {
      throw explain(error);
    }
  });
  lastOperation = result.catch(() => {});
  return result;
};

/** Loads the client on first use: with the schema of its messages it would slow the page's start. */
export const loadClient = () => import("#app/middleware/ledger/coinClient.ts");

const doWithClient = async <Result>(operation: (client: CoinClient) => Promise<Result>): Promise<Result> => {
  const { CoinClient } = await loadClient();
  return doWithTransport((transport) => operation(new CoinClient({ transport, currency: coin })));
};

export const getAddress = (path: string) =>
  doWithClient((client) => client.getWalletPublicKey(path, { verify: false }));

const getPubKey = (isTestNet: boolean): Promise<string> =>
  doWithClient((client) =>
    client.getWalletXpub({ path: ACCOUNT_PATH, xpubVersion: isTestNet ? 0x043587d1 : 0x02fda926 }),
  );

/** Checks whether a device is connected. */
export const connect = (): Command =>
  ofApplication(async (dispatch) => {
    await runRequest(dispatch, "LDG_CONNECT", async () => {
      await doWithTransport(async () => {});
      return {};
    });
  });

export const enableLedger = (): Step => (dispatch) => {
  dispatch({ type: "LDG_LEDGER_ENABLED" });
  runInBackground(dispatch(connect()));
};

export const disableLedger = (): Step => (dispatch) => {
  dispatch({ type: "LDG_LEDGER_DISABLED" });
};

export const alertNoConnectedDevice = (): Step => (dispatch) => {
  dispatch({ type: "LDG_NOCONNECTEDDEVICE" });
};

/** Returns the public key from which a watching-only wallet is created. */
export const getWalletCreationMasterPubKey = (): Command<string> =>
  ofApplication(async (dispatch, getState) => {
    const testnet = isTestNet(getState());
    let key = "";
    await runRequest(dispatch, "LDG_GETWALLETCREATIONMASTERPUBKEY", async () => {
      key = fixPubKeyChecksum(await getPubKey(testnet), testnet);
      return {};
    });
    return key;
  });
