/** What signing needs on any hardware wallet. */
import { wallet } from "#app/bridge.ts";
import type { AddressValidation } from "#app/constants/records.ts";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, selializeNoWitnessEncode } from "#app/helpers/msgTx.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import type { Step } from "#app/store/index.ts";

/** Returns a function that looks up a transaction's addresses in the wallet, each of them once. */
export const addressBook = (): Step<(address: string) => Promise<AddressValidation>> => (_dispatch, getState) => {
  const service = requireWalletService(getState());
  const known = new Map<string, Promise<AddressValidation>>();
  return (address) => {
    const validation = known.get(address) ?? wallet.validateAddress(service, address);
    known.set(address, validation);
    return validation;
  };
};

/** Everything that signing must not change in a transaction: inputs, outputs, lock time and expiry. */
const withoutSignatures = (transaction: string): string =>
  rawToHex(selializeNoWitnessEncode(decodeRawTransaction(hexToBytes(transaction))));

/** Whether the device changed only the signatures. Both transactions are hexadecimal. */
export const isSameTransaction = (signed: string, unsigned: string): boolean =>
  withoutSignatures(signed) === withoutSignatures(unsigned);
