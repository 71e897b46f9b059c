/**
 * Reaches a Ledger. Each operation opens the device for itself and closes it again, one after the other. Its keys stay on
 * the device: the wallet only gets to know the account's public key.
 */

import { DeviceError } from "#app/helpers/deviceError.ts";
import { ACCOUNT_PATH, fixPubKeyChecksum } from "#app/helpers/ledger.ts";
import type { CoinClient, Transport } from "#app/middleware/ledger/coinClient.ts";
import { isTestNet } from "#app/selectors/index.ts";
import { type Command, ofApplication, runRequest, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";

/** What the coin is called on the device. */
export const coin = "tavrel";

/** The device shows its menu, or is locked. */
const wrongScreenStatus = 0x6511;
const wrongAppStatus = 0x6e00;

const explain = (error: unknown): unknown => {
  const { statusCode, message } = Object(error);
  if (!message) return error;
  const isAppClosed = statusCode === wrongScreenStatus || statusCode === wrongAppStatus;
  return new DeviceError(isAppClosed ? "the tavrel ledger app is not open on the device" : message, { cause: error });
};

let lastOperation: Promise<unknown> = Promise.resolve();

/** Runs an operation on the device, once the one before it has ended. */
export const doWithTransport = <Result>(operation: (transport: Transport) => Promise<Result>): Promise<Result> => {
  const result = lastOperation.then(async () => {
    try {
      const { openTransport } = await import("#app/middleware/ledger/transport.ts");
      const transport = await openTransport();
      const outcome = await operation(transport).catch(async (error) => {
        // the operation's own failure is the one to tell of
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

/** The page starts without the client's code, which brings the schema of its messages. */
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

/** Looks whether there is a device. */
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

/** Gives the public key that a new wallet of this device watches with. */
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
