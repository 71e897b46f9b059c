/**
 * Has a Ledger sign a transaction of the open wallet, and publishes it. The wallet names the keys that must sign; the
 * device must hold these keys, and may change nothing in the transaction except the signatures.
 */
import { wallet } from "#app/bridge.ts";
import type { AddressValidation } from "#app/constants/records.ts";
import { hexToBytes, putUint32 } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/decodedTransaction.ts";
import { DeviceError } from "#app/helpers/deviceError.ts";
import { addressPath, createPrefix, inputToTx } from "#app/helpers/ledger.ts";
import type { LedgerSignArg } from "#app/middleware/ledger/coinClient.ts";
import { chainParams, requireWalletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { addressBook, isSameTransaction } from "../transactions/deviceSigning.ts";
import { sendSigned } from "../transactions/sending.ts";
import { getTxFromInputs } from "../transactions/transactionInputs.ts";
import { coin, doWithTransport, getAddress, loadClient } from "./ledgerDevice.ts";

/**
 * Turns what the wallet says about an address into the device's key path. Internal addresses lie
 * on branch 1, all others on branch 0: an internal address with index 5 in account 0 becomes
 * `addressPath(1, 5, 0)`.
 */
const keyPath = ({ accountNumber, isInternal, index }: AddressValidation): string =>
  addressPath(isInternal ? 1 : 0, index, accountNumber);

/** Builds the device's description of an unsigned transaction. Throws unless the wallet owns all inputs. */
export const signArg =
  (unsignedTx: string): Command<LedgerSignArg> =>
  async (dispatch, getState) => {
    const transaction = decodeRawTransaction(hexToBytes(unsignedTx), chainParams(getState()));
    const outputScriptHex = createPrefix(transaction);
    // Keyed by transaction hash, so several inputs that spend outputs of one transaction share an
    // entry. The outputs serve the ownership check below, the argument goes to the device.
    const previous = new Map(
      (await dispatch(getTxFromInputs(transaction))).map((spent) => [
        spent.hash,
        { outputs: spent.outputs, argument: inputToTx(spent) },
      ]),
    );
    const validate = dispatch(addressBook());

    const inputs: LedgerSignArg["inputs"] = [];
    const associatedKeysets: string[] = [];
    for (const { prevTxId, outputIndex } of transaction.inputs) {
      // Both a transaction that was not found and an output index beyond its outputs leave
      // `output` undefined, and so end in the same error.
      const spent = previous.get(prevTxId);
      const output = spent?.outputs[outputIndex];
      if (!output) throw new DeviceError("could not find input");
      const { address } = output.decodedScript;
      // An output script without an address can't be looked up in the wallet. Its owner stays
      // undefined, and the input is refused like a foreign one.
      const owner = address ? await validate(address) : undefined;
      if (!owner?.isMine) throw new DeviceError(`the wallet doesn't own the input ${prevTxId}:${outputIndex}`);
      // The two arrays must grow together: the path at position n of `associatedKeysets` belongs
      // to the input at position n of `inputs`.
      inputs.push([spent.argument, outputIndex]);
      associatedKeysets.push(keyPath(owner));
    }

    // Stays null if no output pays an internal address of the wallet. A payment to one of its own
    // external addresses is not reported as change, and of several internal outputs only the first
    // counts.
    let changePath: string | null = null;
    for (const { decodedScript } of transaction.outputs) {
      if (!decodedScript.address) continue;
      const owner = await validate(decodedScript.address);
      if (owner.isMine && owner.isInternal) {
        changePath = keyPath(owner);
        break;
      }
    }

    return {
      inputs,
      associatedKeysets,
      changePath,
      outputScriptHex,
      lockTime: transaction.lockTime,
      sigHashType: 1,
      segwit: false,
      expiryHeight: putUint32(transaction.expiry),
      useTrustedInputForSegwit: false,
      additionals: [coin],
    };
  };

/** Throws unless the device holds the open wallet's keys. */
export const checkLedgerIsVavidurid = (): Command => async (_dispatch, getState) => {
  // Compares one address instead of the keys: the device derives the one at the default path, and
  // the wallet must know it as its own with index 0.
  const { bitcoinAddress: address } = await getAddress(addressPath());
  const { isValid, isMine, index } = await wallet.validateAddress(requireWalletService(getState()), address);
  if (!isValid) throw new DeviceError(`Ledger provided an invalid address ${address}`);
  if (!isMine) throw new DeviceError("Ledger and tavwallet not running from the same extended public key");
  if (index !== 0) throw new DeviceError("Wallet replied with wrong index.");
};

/**
 * The client is loaded before the operation joins the device's queue, so that loading it does not
 * keep the device open.
 */
const createTx = async (argument: LedgerSignArg): Promise<string> => {
  const { createTransaction } = await loadClient();
  return doWithTransport((transport) => createTransaction(transport, argument));
};

/** Has the device sign the transaction, which the user confirms there, and publishes it. Never throws. */
export const signTransactionAttemptLedger =
  (unsignedTx: string): Command =>
  async (dispatch) => {
    dispatch({ type: "SIGNTX_ATTEMPT" });
    try {
      // Runs before the device is opened, so a transaction with a foreign or unknown input fails
      // without the user being asked to confirm anything.
      const argument = await dispatch(signArg(unsignedTx));
      await dispatch(checkLedgerIsVavidurid());
      const signedTx = await createTx(argument);
      // This has to come before `sendSigned`: a differing transaction ends in `SIGNTX_FAILED` and
      // is not published.
      if (!isSameTransaction(signedTx, unsignedTx)) {
        throw new DeviceError("the Ledger signed another transaction than it was asked to");
      }
      dispatch(sendSigned(signedTx));
    } catch (error) {
      dispatch({ type: "SIGNTX_FAILED", error });
    }
  };
