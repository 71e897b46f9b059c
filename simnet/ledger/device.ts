/** The coin's application on a simulated Ledger: it returns public keys, and signs what its owner confirms. */

import { setTimeout as pause } from "node:timers/promises";
import { create, fromBinary, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { HDKey } from "@scure/bip32";
import { type ChainParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { newAddressPubKeyHash } from "#app/helpers/addresses.ts";
import { required } from "#app/helpers/required.ts";
import { extractPkScriptAddrs } from "#app/helpers/scripts.ts";
import { ReplySchema, RequestSchema, type SignTransaction } from "#proto/gen/ledger_pb.ts";
import { COMMAND_CLASS, LAST, PIECE_SIZE, piecesOf, READ, WRITE } from "#proto/ledgerCommands.ts";
import { hash160 } from "#simnet/chain/keys.ts";
import type { LedgerOwner } from "./owner.ts";
import { readTransaction } from "./signing.ts";

/** The status words at the end of each answer. */
const DONE = 0x9000;
const NOTHING_OPEN = 0x6511;
const UNKNOWN_CLASS = 0x6e00;
const UNKNOWN_COMMAND = 0x6d00;
const BAD_DATA = 0x6a80;
const REFUSED = 0x6985;

/** Ends a command with this status word. */
class Refusal extends Error {
  readonly status: number;

  constructor(status: number, message = "") {
    super(message);
    this.status = status;
  }
}

/** Thrown when the device was unplugged: no answer follows. */
class Unplugged extends Error {}

const LOOK_AT_BUTTONS_MS = 50;

/**
 * In BIP32, child indexes from this value up are hardened. A path writes 44' as 0x80000000 + 44 =
 * 0x8000002c.
 */
const HARDENED = 0x80000000;
/** The coin's registered type, the same on both networks. */
const COIN_TYPE = 42;

type Answer = MessageInitShape<typeof ReplySchema>["kind"];

export const createDevice = (owner: LedgerOwner, params: ChainParams) => {
  // The pieces of a request that is still arriving. They stay between calls of `run` until the one
  // marked `LAST` completes the message.
  let request: Uint8Array[] = [];
  // The pieces of the latest reply that are not fetched yet. Each successful read removes one from
  // the front.
  let reply: Uint8Array[] = [];

  // Derives the key from the seed step by step, after checking the first three levels. A path
  // without an account gets 0 there, which is below `HARDENED`, so it is refused like an
  // unhardened account.
  const keyAt = (path: readonly number[]): HDKey => {
    const [purpose, type, account = 0] = path;
    const isAllowed = purpose === HARDENED + 44 && type === HARDENED + COIN_TYPE && account >= HARDENED;
    if (!isAllowed) throw new Refusal(BAD_DATA);
    // The seed is read again for each key, so a changed `ledger.json` takes effect without a
    // restart.
    const root = HDKey.fromMasterSeed(Buffer.from(owner.look().seed, "hex"));
    return path.reduce((key, index) => key.deriveChild(index), root);
  };

  // Shows the screens one after another. With two screens, the display lists the first, then both;
  // a refusal at the second leaves only the first as confirmed.
  const confirm = async (screens: string[]): Promise<void> => {
    for (const shown of screens.keys()) {
      owner.show({ confirmed: screens.slice(0, shown + 1), isAsking: true });
      for (;;) {
        // Read anew in each round, because the owner's answer can change while the device waits.
        // It is a lasting setting: "confirm" passes all screens without a pause.
        const { isPluggedIn, buttons } = owner.look();
        if (!isPluggedIn) throw new Unplugged();
        if (buttons === "confirm") break;
        if (buttons === "refuse") {
          owner.show({ confirmed: screens.slice(0, shown), isAsking: false });
          throw new Refusal(REFUSED);
        }
        await pause(LOOK_AT_BUTTONS_MS);
      }
    }
    owner.show({ confirmed: screens, isAsking: false });
  };

  const sign = async (wanted: SignTransaction): Promise<Answer> => {
    const { payments, fee, signed } = readTransaction(wanted, keyAt);
    const coins = (atoms: number): string => `${atoms / UNIT_DIVISOR} TAV`;
    // Must finish before `signed()` is called: a refusal or an unplugged device throws here, so no
    // signature is made.
    await confirm([
      ...payments.map(({ value, script }) => `${coins(value)} to ${extractPkScriptAddrs(0, script, params).address}`),
      `Fee ${coins(fee)}`,
    ]);
    return { case: "signedTransaction", value: signed() };
  };

  const showKey = (path: readonly number[]): Answer => {
    const key = keyAt(path);
    const { depth, parentFingerprint, index } = key;
    const publicKey = required(key.publicKey, "public key");
    const chainCode = required(key.chainCode, "chain code");
    const address = newAddressPubKeyHash(hash160(publicKey), params, 0) as string;
    return {
      case: "key",
      value: { depth, parentFingerprint, index, chainCode, publicKey, address },
    };
  };

  const perform = async ({ kind }: ReturnType<typeof fromBinary<typeof RequestSchema>>): Promise<Answer> => {
    if (kind.case === "getKey") return showKey(kind.value.path);
    if (kind.case === "signTransaction") return sign(kind.value);
    throw new Refusal(BAD_DATA);
  };

  // The first three bytes are class, command and step, the next two are ignored, and the data
  // starts at the sixth.
  const run = async ([commandClass, command, step, , , ...data]: Uint8Array): Promise<Uint8Array> => {
    const { isPluggedIn, application } = owner.look();
    if (!isPluggedIn) throw new Unplugged();
    if (application === "none") throw new Refusal(NOTHING_OPEN);
    if (application === "another" || commandClass !== COMMAND_CLASS) throw new Refusal(UNKNOWN_CLASS);
    if (data.length > PIECE_SIZE) throw new Refusal(BAD_DATA);
    if (command === WRITE) {
      request.push(Uint8Array.from(data));
      if (step !== LAST) return new Uint8Array();
      // `splice(0)` empties the list while handing over its pieces, so the next request starts
      // clean even if decoding or `perform` throws.
      const message = fromBinary(RequestSchema, Buffer.concat(request.splice(0)));
      // The last write continues below and already returns the first piece of the reply. Reads are
      // needed only for the rest: a reply of three pieces takes two reads.
      reply = piecesOf(toBinary(ReplySchema, create(ReplySchema, { kind: await perform(message) })));
    } else if (command !== READ) throw new Refusal(UNKNOWN_COMMAND);
    const piece = reply.shift();
    // Reached by a read when the reply is used up or none was made.
    if (!piece) throw new Refusal(BAD_DATA);
    return piece;
  };

  return {
    /** Runs a command; returns its answer with the status word, or undefined when the device is unplugged. */
    answer: async (command: Uint8Array): Promise<Uint8Array | undefined> => {
      // Appends the status word with its high byte first: 0x6985 becomes 0x69, 0x85.
      const withStatus = (data: Uint8Array, status: number) => Uint8Array.of(...data, status >> 8, status & 0xff);
      try {
        return withStatus(await run(command), DONE);
      } catch (error) {
        if (error instanceof Unplugged) return undefined;
        // A failed command drops the pieces collected so far, so the sender has to begin the
        // request again from its first piece.
        request = [];
        // any other error means that the command could not be decoded
        return withStatus(new Uint8Array(), error instanceof Refusal ? error.status : BAD_DATA);
      }
    },
    /** Discards an incomplete request. */
    reset: (): void => {
      request = [];
      reply = [];
    },
  };
};
