/**
 * Uses a Trezor's keys for its wallet: to create it, and to sign its transactions and messages. The device and the
 * wallet must have the same keys, and the device may change nothing in a transaction except the signatures.
 */
import { wallet } from "#app/bridge.ts";
import type { ConstructedTransaction } from "#app/constants/records.ts";
import { hexToBytes, str2utf8hex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/decodedTransaction.ts";
import { DeviceError } from "#app/helpers/deviceError.ts";
import {
  accountPath,
  addressPath,
  type TrezorSignRequest,
  WALLET_ACCOUNT,
  walletTxToBtcjsTx,
  walletTxToRefTx,
} from "#app/helpers/trezor.ts";
import type { Features } from "#app/middleware/trezor/interface.ts";
import { chainParams, requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { addressBook, isSameTransaction } from "../transactions/deviceSigning.ts";
import { sendSigned } from "../transactions/sending.ts";
import { getTxFromInputs, withSpentOutputs } from "../transactions/transactionInputs.ts";
import { deviceRun, getFeatures, noDevice } from "./deviceCalls.ts";

/**
 * Keyed by the model string that the device reports. A model that isn't listed here has no
 * minimum, so `checkFirmware` accepts it at whatever version it reports.
 */
const minimumVersions: Record<string, { name: string; version: [major: number, minor: number] }> = {
  "1": { name: "Trezor Model One", version: [1, 9] },
  T: { name: "Trezor Model T", version: [2, 3] },
};

/**
 * Throws when the device reports no model or when a listed model is below its minimum, and
 * otherwise returns nothing. The patch number plays no part in the decision and appears only in
 * the error text.
 */
const checkFirmware = ({ model, major_version, minor_version, patch_version }: Features): void => {
  if (!model) throw new DeviceError("Unknown firmware model/version");
  const minimum = minimumVersions[model];
  if (!minimum) return;
  const [major, minor] = minimum.version;
  // The minor number counts only when the major numbers are equal. With the minimum [2, 3], 2.3
  // passes, 2.2 fails, and 3.0 passes through the first comparison although its minor number is
  // lower.
  if (major_version > major || (major_version === major && minor_version >= minor)) return;
  const found = [major_version, minor_version, patch_version].join(".");
  throw new DeviceError(`${minimum.name} needs to run on firmware >= ${major}.${minor}.0. Found ${found}`);
};

/** Returns the public key from which a watching-only wallet is created, or nothing when no device is selected. */
export const getWalletCreationMasterPubKey = (): Command<string | undefined> => async (dispatch, getState) => {
  // Without a device, the attempt and its failure are both dispatched here and the caller gets
  // undefined, so no device call is started.
  if (noDevice(getState)) {
    dispatch({ type: "TRZ_GETWALLETCREATIONMASTERPUBKEY_ATTEMPT" });
    dispatch({ type: "TRZ_GETWALLETCREATIONMASTERPUBKEY_FAILED", error: "Device not connected" });
    return undefined;
  }
  // The callback hands an empty object to `runRequest`, so the key reaches the caller through this
  // variable and isn't part of the request's result.
  let key = "";
  await runRequest(dispatch, "TRZ_GETWALLETCREATIONMASTERPUBKEY", async () => {
    // Comes before the key is requested: firmware that is too old throws here, and no wallet can
    // be created from a key of that device.
    checkFirmware(await dispatch(getFeatures()));
    const { HDCoinType, trezorCoinName: coin } = chainParams(getState());
    const path = accountPath(WALLET_ACCOUNT, HDCoinType);
    const { xpub } = await dispatch(
      deviceRun((library, device) => library.getPublicKey({ device, path, coin, showOnTrezor: false })),
    );
    key = xpub;
    return {};
  });
  return key;
};

/** Throws unless the device holds the open wallet's keys. */
export const checkTrezorIsVavidurid = (): Command => async (dispatch, getState) => {
  // One address stands for all keys: the device derives the one at index 0 of branch 0 from its
  // own keys, and the wallet is asked whether it owns it. `showOnTrezor: false` asks for this
  // without showing the address on the device.
  const { HDCoinType, trezorCoinName: coin } = chainParams(getState());
  const path = addressPath(0, 0, WALLET_ACCOUNT, HDCoinType);
  const { address } = await dispatch(
    deviceRun((library, device) => library.getAddress({ device, path, coin, showOnTrezor: false })),
  );
  const { isValid, isMine, index } = await wallet.validateAddress(requireWalletService(getState()), address);
  if (!isValid) throw new DeviceError(`Trezor provided an invalid address ${address}`);
  if (!isMine) throw new DeviceError("Trezor and tavwallet not running from the same extended public key");
  // The path above asked for index 0. If the wallet knows the address under another index, the two
  // don't number their addresses alike, and paths built from the wallet's indexes would lead to
  // the wrong keys.
  if (index !== 0) throw new DeviceError("Wallet replied with wrong index.");
};

/**
 * Turns the wallet's unsigned transaction, given as hex, into the request for the device.
 * `changeIndex` is passed on to the conversion, which needs it along with the address lookup and
 * the network's parameters.
 */
const signRequest =
  (unsignedTx: string, changeIndex: number): Command<TrezorSignRequest> =>
  async (dispatch, getState) => {
    const params = chainParams(getState());
    const transaction = decodeRawTransaction(hexToBytes(unsignedTx), params);
    // The earlier transactions whose outputs are spent here. They serve twice: to complete the
    // inputs with the spent outputs, and as `refTxs` in the request.
    const previous = await dispatch(getTxFromInputs(transaction));
    const validateAddress = dispatch(addressBook());
    const completed = withSpentOutputs(transaction, previous);
    const converted = await walletTxToBtcjsTx(validateAddress, params, completed, changeIndex);
    return { ...converted, refTxs: previous.map(walletTxToRefTx), coin: params.trezorCoinName };
  };

/** Has the device sign the transaction, which its owner confirms there, and publishes it. Never throws. */
export const signTransactionAttemptTrezor =
  (unsignedTx: string, constructTxResponse: Pick<ConstructedTransaction, "changeIndex">): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "SIGNTX_ATTEMPT" });
    if (getState().trezor.debug) console.log("construct tx response", constructTxResponse);
    try {
      // The request is built and the keys are compared before the device is asked to sign. A
      // failure in either step ends in the catch below, so the owner isn't asked to confirm
      // anything.
      const request = await dispatch(signRequest(unsignedTx, constructTxResponse.changeIndex));
      await dispatch(checkTrezorIsVavidurid());
      const { serializedTx } = await dispatch(
        deviceRun((library, device) => library.signTransaction({ device, ...request })),
      );
      // Must stay ahead of `sendSigned`: the throw leads to SIGNTX_FAILED, and a transaction that
      // differs from the requested one isn't published.
      if (!isSameTransaction(serializedTx, unsignedTx)) {
        throw new DeviceError("The Trezor signed another transaction than it was asked to");
      }
      dispatch(sendSigned(serializedTx));
    } catch (error) {
      dispatch({ type: "SIGNTX_FAILED", error });
    }
  };

/** Signs a text with the key of one of the wallet's addresses. The result is stored in the state. */
export const signMessageAttemptTrezor =
  (address: string, message: string): Command =>
  async (dispatch, getState) => {
    const signing = runRequest(dispatch, "SIGNMESSAGE", async () => {
      // Thrown inside the request, so a missing device fails SIGNMESSAGE in the same way as an
      // address that is invalid or not the wallet's.
      if (noDevice(getState)) throw new DeviceError("Device not connected");
      const owner = await wallet.validateAddress(requireWalletService(getState()), address);
      if (!owner.isValid) throw new DeviceError(`Input has an invalid address ${address}`);
      if (!owner.isMine) throw new DeviceError("Trezor only supports signing with wallet addresses");
      await dispatch(checkTrezorIsVavidurid());
      const { HDCoinType, trezorCoinName: coin } = chainParams(getState());
      // The wallet's answer locates the key: an internal address with index 5 gives branch 1,
      // index 5, and an external one with the same index gives branch 0, index 5.
      const path = addressPath(owner.index, owner.isInternal ? 1 : 0, WALLET_ACCOUNT, HDCoinType);
      // `hex: true` tells the library that the message is given as hex digits. Both must change
      // together, or the digits themselves would be signed as the text.
      const { signature } = await dispatch(
        deviceRun((library, device) =>
          library.signMessage({ device, path, coin, message: str2utf8hex(message), hex: true }),
        ),
      );
      return { getSignMessageSignature: signature };
    });
    await logFailure(signing);
  };
