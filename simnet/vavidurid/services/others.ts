/** The services that barely use the open wallet: version, seeds, decoding, messages and agendas. */
import { randomBytes } from "node:crypto";
import { status } from "@grpc/grpc-js";
import { rawToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { encodeMnemonic } from "#app/helpers/mnemonic.ts";
import type { DecodedTransaction } from "#app/helpers/msgTx.ts";
import { decodeRawTransaction, selializeNoWitnessEncode, transactionHash } from "#app/helpers/msgTx.ts";
import { extractPkScriptAddrs } from "#app/helpers/scripts.ts";
import { addrFromSStxPkScrCommitment } from "#app/helpers/tickets.ts";
import type {
  AgendaService,
  DecodedTransaction_ScriptClass,
  DecodeMessageService,
  MessageVerificationService,
  SeedService,
  VersionService,
} from "#proto/gen/walletrpc_pb.ts";
import { addressScript } from "#simnet/chain/build.ts";
import { voteVersion } from "#simnet/chain/economy.ts";
import { messageSigner } from "#simnet/chain/keys.ts";
import { readSpends } from "#simnet/chain/transactions.ts";
import { decodeMnemonic } from "#simnet/codec/seed.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { hashKey } from "../addressBook.ts";
import { AGENDAS } from "../agendas.ts";
import { TYPES } from "../details.ts";
import { payeeOf } from "../history.ts";
import type { Session } from "../session.ts";

export const versionFunctions = (): Functions<typeof VersionService> => ({
  version: () => ({ versionString: "10.0.0", major: 10 }),
});

const SEED_LENGTH = 32;

export const seedFunctions = (): Functions<typeof SeedService> => ({
  generateRandomSeed: async ({ seedLength }) => {
    // A length that the request leaves out arrives as 0, which selects the default of 32 bytes.
    const seedBytes = randomBytes(seedLength || SEED_LENGTH);
    const seedHex = rawToHex(seedBytes);
    return { seedBytes, seedHex, seedMnemonic: (await encodeMnemonic(seedHex)).join(" ") };
  },
  decodeSeed: async ({ userInput }) => {
    // Trimming first avoids empty words at both ends; line breaks and repeated spaces count as one
    // separator.
    const words = userInput.trim().split(/\s+/);
    // A single word of 32 to 128 hexadecimal digits in pairs is the seed itself, 16 to 64 bytes,
    // the same range that `createWallet` accepts. Anything else, including a single word that does
    // not match, goes to the mnemonic decoder, whose message is passed on to the caller.
    if (words.length === 1 && /^([0-9a-f]{2}){16,64}$/i.test(words[0])) {
      return { decodedSeed: Buffer.from(words[0], "hex") };
    }
    try {
      return { decodedSeed: await decodeMnemonic(words) };
    } catch (error) {
      throw new Failure((error as Error).message, status.INVALID_ARGUMENT);
    }
  },
});

/**
 * In seconds, like the block timestamps to which it is added.
 */
const TEN_DAYS = 10 * 24 * 3600;

export const agendaFunctions = ({ network }: Session): Functions<typeof AgendaService> => ({
  agendas: () => {
    // The voting period spans the whole chain: it starts with the first block and ends ten days
    // after the current tip. The end therefore moves with each new block and stays ahead of the
    // tip.
    const start = network.chain.blocks[0].timestamp;
    return {
      version: voteVersion(network.params),
      agendas: AGENDAS.map((agenda) => ({
        ...agenda,
        choices: [...agenda.choices],
        startTime: BigInt(start),
        expireTime: BigInt(network.chain.tip.timestamp + TEN_DAYS),
      })),
    };
  },
});

export const messageVerificationFunctions = ({ network }: Session): Functions<typeof MessageVerificationService> => ({
  verifyMessage: ({ address, message, signature }) => {
    let payee: string | undefined;
    try {
      // The address is turned into its script and then into the key of its payee, the form in
      // which the signer's hash can be compared. An address that can not be read is an error of
      // the request, whereas a signature by someone else is a normal answer with `valid: false`.
      payee = payeeOf(addressScript(address, network.params));
    } catch (error) {
      throw new Failure((error as Error).message, status.INVALID_ARGUMENT);
    }
    const signer = messageSigner(message, signature);
    return { valid: signer !== undefined && hashKey(signer) === payee };
  },
});

/**
 * Decodes bytes from a caller and accepts them only if encoding the result again gives the same
 * content. The handlers that sign and publish transactions rely on it too.
 */
export const readTransaction = (bytes: Uint8Array): DecodedTransaction => {
  try {
    const transaction = decodeRawTransaction(bytes);
    // each number has one valid form: the transaction would otherwise become another one when it is written again
    const content = selializeNoWitnessEncode(transaction).subarray(4);
    if (
      Buffer.from(bytes)
        .subarray(4, 4 + content.length)
        .equals(content)
    )
      return transaction;
  } catch {
    // handled below: the decoder's own error would not help the caller
  }
  // Reached in two ways: the decoder threw, or the content differed.
  throw new Failure("bytes do not represent a valid raw transaction", status.INVALID_ARGUMENT);
};

export const decodeMessageFunctions = ({ network }: Session): Functions<typeof DecodeMessageService> => ({
  decodeRawTransaction: ({ serializedTransaction }) => {
    const { chain, params } = network;
    const transaction = readTransaction(serializedTransaction);
    const { version, lockTime, expiry, inputs, outputs } = transaction;
    // The kind comes from the original bytes. It selects the reported type and decides below which
    // outputs are read as commitments.
    const { kind } = readSpends(Buffer.from(serializedTransaction));
    return {
      transaction: {
        transactionHash: strHashToRaw(transactionHash(transaction)),
        transactionType: TYPES[kind],
        version,
        lockTime,
        expiry,
        inputs: inputs.map((input) => {
          const previous = chain.transactions.get(input.prevTxId);
          // The spent output is known only if the chain holds its transaction. It supplies
          // `amountIn` when the input itself has no value or 0; without both, the amount is 0.
          const spent = previous && decodeRawTransaction(previous.raw).outputs[input.outputIndex];
          // An input that is not signed yet gets an empty script, since the next lines need bytes.
          const script = input.sigScript ?? new Uint8Array();
          return {
            previousTransactionHash: strHashToRaw(input.prevTxId),
            previousTransactionIndex: input.outputIndex,
            tree: input.outputTree as 0 | 1,
            sequence: input.sequence,
            amountIn: BigInt(input.valueIn || spent?.value || 0),
            blockHeight: input.blockHeight,
            blockIndex: input.blockIndex,
            signatureScript: script,
            signatureScriptAsm: extractPkScriptAddrs(0, script, params).asm ?? "",
          };
        }),
        outputs: outputs.map(({ value, version, script, index }) => {
          const { asm = "", scriptClass = 0, requiredSig = 0, address } = extractPkScriptAddrs(version, script, params);
          // In a ticket the outputs 1, 3, 5 and so on are commitments. Their address is read from
          // the script's data, and their amount from the eight bytes at offset 22. The mask clears
          // the top bit, which is not part of the amount: 0x80000000000003e8 gives 1000 and not a
          // negative number. Other outputs report 0.
          const committed = kind === "ticket" && index % 2 === 1;
          const payee = committed ? addrFromSStxPkScrCommitment(script, params).address : address;
          return {
            value: BigInt(value),
            index,
            version,
            script,
            scriptAsm: asm,
            requiredSignatures: requiredSig,
            scriptClass: scriptClass as DecodedTransaction_ScriptClass,
            addresses: payee ? [payee] : [],
            commitmentAmount: committed ? Buffer.from(script).readBigInt64LE(22) & 0x7fffffffffffffffn : 0n,
          };
        }),
      },
    };
  },
});
