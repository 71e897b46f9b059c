/**
 * Converts a wallet's transaction to the request with which a Trezor signs it, including proof of the spent amounts.
 */
import type { AddressValidation, DecodedTransactionRecord } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { rawToHex } from "./byteActions.ts";
import { DeviceError } from "./deviceError.ts";

const hardeningConstant = 0x80000000;

/** The one account whose keys a Trezor wallet uses. */
export const WALLET_ACCOUNT = 0;

const hardened = (index: number): number => (index | hardeningConstant) >>> 0;

export const accountPath = (account = 0, coinType = 0): number[] => [44, coinType, account].map(hardened);

export const addressPath = (index = 0, branch = 0, account = 0, coinType = 0): number[] => [
  ...accountPath(account, coinType),
  branch,
  index,
];

/** A previous transaction, whose hash proves the spent amounts. Scripts are hexadecimal. */
export type TrezorRefTx = {
  hash: string;
  lock_time: number;
  version: number;
  expiry: number;
  inputs: { prev_hash: string; prev_index: number; script_sig: string; sequence: number; tavrel_tree: number }[];
  bin_outputs: { amount: number; script_pubkey: string; tavrel_script_version: number }[];
};

/** Amounts are atoms in decimal text. */
export type TrezorSignRequest = {
  inputs: {
    prev_hash: string;
    prev_index: number;
    amount: string;
    sequence: number;
    address_n: number[];
    tavrel_tree: number;
  }[];
  /** A change output has a key path instead of an address, so that the device recognises it as its own. */
  outputs: ({ amount: string; script_type: "PAYTOADDRESS" } & ({ address: string } | { address_n: number[] }))[];
  refTxs: TrezorRefTx[];
  coin: string;
};

/** The wallet's answer to the validation of an address. */
export type ValidateAddress = (
  address: string,
) => Promise<Pick<AddressValidation, "isValid" | "isMine" | "isInternal" | "index">>;

type CompletedTransaction = Pick<DecodedTransactionRecord, "outputs"> & {
  inputs: (DecodedTransactionRecord["inputs"][number] & {
    amountIn: number;
    outpoint: string;
    outpointAddress?: string | null;
  })[];
};

/** `changeIndex` is -1 for a transaction without change. */
export const walletTxToBtcjsTx = async (
  validateAddress: ValidateAddress,
  { HDCoinType }: Pick<ChainParams, "HDCoinType">,
  { inputs, outputs }: CompletedTransaction,
  changeIndex: number,
): Promise<Pick<TrezorSignRequest, "inputs" | "outputs">> => {
  const pathOf = ({ index, isInternal }: { index: number; isInternal: boolean }): number[] =>
    addressPath(index, isInternal ? 1 : 0, WALLET_ACCOUNT, HDCoinType);

  const convertInput = async (input: (typeof inputs)[number]): Promise<TrezorSignRequest["inputs"][number]> => {
    const { outpointAddress: address, outpoint } = input;
    if (!address) throw new DeviceError(`Outpoint ${outpoint} does not have addresses.`);
    const owner = await validateAddress(address);
    if (!owner.isValid) throw new DeviceError(`Input has an invalid address ${address}`);
    if (!owner.isMine) throw new DeviceError("Trezor only supports signing when all inputs are from the wallet.");
    return {
      prev_hash: input.prevTxId,
      prev_index: input.outputIndex,
      amount: String(input.amountIn),
      sequence: input.sequence,
      address_n: pathOf(owner),
      tavrel_tree: input.outputTree,
    };
  };

  const convertOutput = async (
    { value, decodedScript: { address } }: (typeof outputs)[number],
    position: number,
  ): Promise<TrezorSignRequest["outputs"][number]> => {
    if (!address) throw new DeviceError("Output has different number of addresses than expected");
    const owner = await validateAddress(address);
    if (!owner.isValid) throw new DeviceError(`Not a valid address: ${address}`);
    const common = { amount: String(value), script_type: "PAYTOADDRESS" } as const;
    return position === changeIndex && owner.isMine ? { ...common, address_n: pathOf(owner) } : { ...common, address };
  };

  const [convertedInputs, convertedOutputs] = await Promise.all([
    Promise.all(inputs.map(convertInput)),
    Promise.all(outputs.map(convertOutput)),
  ]);
  return { inputs: convertedInputs, outputs: convertedOutputs };
};

/**
 * The device compares it with its hash. Its outputs are not validated: strangers chose them, and the wallet's coin among
 * them could never be spent if one of the others were unknown.
 */
export const walletTxToRefTx = ({
  hash,
  version,
  lockTime,
  expiry,
  inputs,
  outputs,
}: DecodedTransactionRecord & { hash: string }): TrezorRefTx => ({
  hash,
  lock_time: lockTime,
  version,
  expiry,
  inputs: inputs.map((input) => ({
    prev_hash: input.prevTxId,
    prev_index: input.outputIndex,
    script_sig: rawToHex(input.sigScript ?? new Uint8Array()),
    sequence: input.sequence,
    tavrel_tree: input.outputTree,
  })),
  bin_outputs: outputs.map(({ value, script, version: scriptVersion }) => ({
    amount: value,
    script_pubkey: rawToHex(script),
    tavrel_script_version: scriptVersion,
  })),
});
