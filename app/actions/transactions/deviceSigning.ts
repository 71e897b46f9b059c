/** What signing on a device needs, whatever the device. */
import { wallet } from "#app/bridge.ts";
import type { AddressValidation } from "#app/constants/records.ts";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, selializeNoWitnessEncode } from "#app/helpers/msgTx.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import type { Step } from "#app/store/index.ts";

/** Gives what asks the wallet about the addresses of one transaction, each of them once. */
export const addressBook = (): Step<(address: string) => Promise<AddressValidation>> => (_dispatch, getState) => {
  const service = requireWalletService(getState());
  const known = new Map<string, Promise<AddressValidation>>();
  return (address) => {
    const validation = known.get(address) ?? wallet.validateAddress(service, address);
    known.set(address, validation);
    return validation;
  };
};

/** All of a transaction that signing may not change: inputs, outputs, lock time and expiry. */
const withoutSignatures = (transaction: string): string =>
  rawToHex(selializeNoWitnessEncode(decodeRawTransaction(hexToBytes(transaction))));

/** Whether the device did nothing but sign. Both transactions are hexadecimal. */
export const isSameTransaction = (signed: string, unsigned: string): boolean =>
  withoutSignatures(signed) === withoutSignatures(unsigned);
