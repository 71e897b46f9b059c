/** Buys tickets on a local network without a wallet daemon, and signs their votes. */
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { newAddressPubKeyHash } from "#app/helpers/addresses.ts";
import { commitment, draft, input, output, payToKey, serialize, staked } from "#simnet/chain/build.ts";
import { hash160, publicKeyOf, signatureHashes, signInput, signMessage } from "#simnet/chain/keys.ts";
import type { Control } from "#simnet/control/client.ts";

const privateKey = new Uint8Array(32).fill(1);
const keyHash = hash160(publicKeyOf(privateKey));

/** The address of all these tickets. */
export const address = newAddressPubKeyHash(keyHash, TestNetParams, 0) as string;

export const sign = (message: string, key: Uint8Array = privateKey): Buffer => Buffer.from(signMessage(message, key));

/** Returns the hash of an unmined ticket. */
export const buyTicket = async (control: Control): Promise<string> => {
  const atoms = 30 * UNIT_DIVISOR;
  const coin = { hash: await control.pay(address, atoms), index: 0, value: atoms };
  const ticket = draft(
    [input(coin)],
    [
      output(atoms - UNIT_DIVISOR, staked("ticket", payToKey(keyHash))),
      output(0, commitment(keyHash, atoms)),
      output(0, staked("change", payToKey(keyHash))),
    ],
  );
  ticket.inputs[0]!.sigScript = signInput(signatureHashes(ticket)(0, payToKey(keyHash)), privateKey);
  return control.network.ask("publish", serialize(ticket).toString("hex"));
};
