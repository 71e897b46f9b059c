/** Measures the decoding of a wallet's transactions. Higher is better; the first ratio must not fall below 1. */
import { Transaction } from "bitcoinjs-lib";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { extractPkScriptAddrs } from "#app/helpers/scripts.ts";
import { isMixTx } from "#app/helpers/transactions.ts";
import { draft, input, output, payToKey, serialize } from "#simnet/chain/build.ts";
import { printRatio, speedRatio } from "#test/speed.ts";

const script = payToKey(new Uint8Array(20).fill(7));
/**
 * Filler of a fixed length: the benchmark only decodes it, so it needn't be a valid signature.
 */
const signature = new Uint8Array(108).fill(0x30);
/**
 * 64 hex digits, so 32 bytes. All inputs share this hash and differ in their index.
 */
const hash = "0123456789abcdef".repeat(4);
const times = <T>(count: number, make: (index: number) => T): T[] => Array.from({ length: count }, (_, i) => make(i));

// Two inputs, the payment and its change, like most transactions.
const payment = serialize(
  draft(
    times(2, (index) => input({ hash, index, value: 123_456_789 }, signature)),
    times(2, (index) => output(100_000_000 + index, script)),
  ),
);

// The fastest of five npm packages that decode transactions of other coins.
const theirTransaction = new Transaction();
// Mirrors `payment` with the same hash, signature bytes, script and amounts, so that both decoders
// get an equivalent transaction.
for (let index = 0; index < 2; index++) {
  theirTransaction.addInput(Buffer.from(hash, "hex"), index, undefined, Buffer.from(signature));
  theirTransaction.addOutput(Buffer.from(script), 100_000_000 + index);
}
const theirPayment = theirTransaction.toBuffer();

// The two serializations can differ in length, so the ratio of calls is scaled to bytes. At equal
// call rates, 400 bytes against 350 would give 400 / 350, about 1.14.
printRatio(
  "payment decoded, in bytes a second, against the fastest published decoder for another coin",
  (speedRatio(
    () => decodeRawTransaction(payment),
    () => Transaction.fromBuffer(theirPayment),
  ) *
    payment.length) /
    theirPayment.length,
);

/**
 * The first 30 outputs all pay 2 ** 30, which is the repeated amount of a mix. The other ten pay
 * 5,000,030 to 5,000,039, so no two of them are equal.
 */
const mix = serialize(
  draft(
    times(30, (index) => input({ hash, index, value: 2 ** 30 }, signature)),
    times(40, (index) => output(index < 30 ? 2 ** 30 : 5_000_000 + index, script)),
  ),
);

// Both sides decode the same bytes, so the difference lies in what follows: one check of the whole
// transaction against a script lookup for each of its 40 outputs.
printRatio(
  "mix recognised, against the same transaction decoded with its addresses and script texts",
  speedRatio(
    () => isMixTx(decodeRawTransaction(mix)),
    () => decodeRawTransaction(mix).outputs.map((paid) => extractPkScriptAddrs(0, paid.script, MainNetParams)),
  ),
);
