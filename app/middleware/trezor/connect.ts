/**
 * This application's own library for Trezor devices, as long as the vendor's does not support the coin. `interface.ts`
 * declares its interface, `pluggedDevices.ts` finds the devices, and `proto/trezor.proto` defines the messages.
 */

import { base64 } from "@scure/base";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import type { TrezorRefTx, TrezorSignRequest } from "#app/helpers/trezor.ts";
import type { Features } from "#proto/gen/trezor_pb.ts";
import { type AskBridgeProgram, bridgeProgram, type Message } from "./bridgeProgram.ts";
import type { Call, Result } from "./call.ts";
import type { Events, Response, TrezorConnect } from "./interface.ts";
import { followDevices, type Tell } from "./pluggedDevices.ts";

/**
 * checkSeed throws this. The marks it relies on are kept in memory only, so a restart clears them,
 * which is why the text offers one to a user who set up the device elsewhere.
 */
const FOREIGN_SEED =
  "Another program has given the Trezor its seed, which somebody else may know. Wipe the device, then recover it again. " +
  "Only if you used that program yourself, restart Quelmont instead.";

const SEVERAL = "Several Trezors are connected. Unplug all but the one for this wallet.";

/**
 * Refuses only getPublicKey, the step from which a wallet is made. Addresses and signatures are
 * still given for a wallet that exists already.
 */
const UNFINISHED_BACKUP =
  "The device's only backup was not finished. Move its coins to another wallet, wipe it, and set it up again.";

/**
 * Amounts become bigint because transaction values can exceed what a number holds exactly. BigInt
 * throws on a fraction such as "1.5", so a malformed amount stops the request before it is sent.
 */
const previousTransaction = ({ hash, version, lock_time, expiry, inputs, bin_outputs }: TrezorRefTx) => ({
  hash,
  version,
  lockTime: lock_time,
  expiry,
  inputs: inputs.map(({ prev_hash, prev_index, tavrel_tree, sequence }) => ({
    previousHash: prev_hash,
    previousIndex: prev_index,
    tree: tavrel_tree,
    sequence,
  })),
  outputs: bin_outputs.map(({ amount, script_pubkey, tavrel_script_version }) => ({
    amount: BigInt(amount),
    scriptVersion: tavrel_script_version,
    script: hexToBytes(script_pubkey),
  })),
});

/**
 * An output goes either to an address or to a key path of the device. The choice depends on
 * whether the key "address" is present, not on its value, so a caller with a path must leave that
 * key out altogether.
 */
const signTransaction = ({ coin, inputs, outputs, refTxs }: TrezorSignRequest): Message => ({
  case: "signTransaction",
  value: {
    coin,
    inputs: inputs.map(({ prev_hash, prev_index, amount, sequence, address_n, tavrel_tree }) => ({
      previousHash: prev_hash,
      previousIndex: prev_index,
      tree: tavrel_tree,
      sequence,
      amount: BigInt(amount),
      path: address_n,
    })),
    outputs: outputs.map(({ amount, ...to }) => ({
      amount: BigInt(amount),
      ...("address" in to ? { address: to.address } : { path: to.address_n }),
    })),
    previousTransactions: refTxs.map(previousTransaction),
  },
});

export const createTrezorConnect = (ask: AskBridgeProgram): TrezorConnect => {
  // The mapped type ties each event name to listeners for that event's own type. As these are
  // sets, a function added twice under one name is called once per event.
  const listeners: { [Name in keyof Events]: Set<(event: Events[Name]) => void> } = {
    transport: new Set(),
    device: new Set(),
    interface: new Set(),
  };
  // Listeners run synchronously, in the order they were added. One that throws keeps the later
  // ones from being called, and its error reaches whoever told the event.
  const tell: Tell = (name, event) => {
    for (const listener of listeners[name]) listener(event);
  };
  const devices = followDevices(bridgeProgram(ask), tell);

  // Turns a rejection into an ordinary answer, so callers don't catch but look for "error" in the
  // payload. A success is { payload: { address } }, for example, and a failure { payload: { error
  // } }.
  const respond = async <Payload extends object>(work: Promise<Payload>): Promise<Response<Payload>> => {
    try {
      return { payload: await work };
    } catch (error) {
      return { payload: { error: errorMessage(error) } };
    }
  };

  /** Devices whose set-up has begun, until it succeeds. A seed that appears on one before is another program's. */
  const withoutSeed = new Set<string>();
  // The mark alone is no error: a device whose set-up failed and that still has no seed passes.
  // The ids must match for this to work, since change marks the id it was called with, while this
  // looks up the one in the features.
  const checkSeed = ({ deviceId, initialized }: Features): void => {
    if (initialized && withoutSeed.has(deviceId)) throw new Error(FOREIGN_SEED);
  };

  /** A call that changes the device. */
  const change = (device: string, message: Message) => {
    const changing = devices.call(device, async (call, { initialized }) => {
      // Marked before sending, so that the mark remains if the message fails or the connection
      // breaks. A device that already has a seed is never marked, whatever the message.
      if (!initialized && ["recoverDevice", "resetDevice"].includes(message.case)) withoutSeed.add(device);
      await call.send(message);
      // Reached only if send succeeded, so the seed now on the device comes from this program's
      // own set-up.
      if (!initialized) withoutSeed.delete(device);
      await devices.noticeChange(call);
      return {};
    });
    // When a set-up fails, the device is read once more. If it has a seed by now, the user sees
    // FOREIGN_SEED in place of the first error, otherwise the first error is passed on. Should
    // this second call itself fail, its error replaces the first.
    const explained = changing.catch(async (error) => {
      if (withoutSeed.has(device)) await devices.call(device, async (_call, features) => checkSeed(features));
      throw error;
    });
    return respond(explained);
  };

  // Sends one message and insists on one kind of answer. TypeScript can't narrow the result by a
  // generic case, hence the cast, which holds only because of the comparison before it.
  const resultOf = async <Case extends Result["case"]>(call: Call, message: Message, expected: Case) => {
    const result = await call.send(message);
    if (result.case !== expected) throw new Error("The device gave another answer than expected");
    return result.value as Extract<Result, { case: Case }>["value"];
  };

  /** A call that uses the device's keys. Without a backup they are lost with the device, so the user is warned. */
  const withKeys = <Payload extends object>(
    device: string,
    work: (call: Call, features: Features) => Promise<Payload>,
  ) =>
    respond(
      devices.call(device, async (call, features) => {
        // Comes before the question and the work, so no key is used on a device with a foreign
        // seed.
        checkSeed(features);
        const question = { type: "REQUEST_CONFIRMATION", payload: { view: "no-backup" } } as const;
        if (features.needsBackup && !(await call.ask(question, "RECEIVE_CONFIRMATION"))) {
          throw new Error("The device has no backup");
        }
        return work(call, features);
      }),
    );

  return {
    init: devices.start,
    dispose: devices.stop,
    on: (name, listener) => {
      listeners[name].add(listener);
    },
    // Without a running call there is nobody to answer, and the answer is dropped.
    uiResponse: (answer) => devices.running()?.answer(answer),
    cancel: devices.cancel,

    // Uses no keys, so it goes without withKeys: the features can be read without a backup
    // warning, and even when the seed would be refused.
    getFeatures: ({ device }) =>
      respond(
        devices.call(device, async (_call, features) => ({
          label: features.label,
          model: features.model,
          major_version: features.majorVersion,
          minor_version: features.minorVersion,
          patch_version: features.patchVersion,
          pin_protection: features.pinProtection,
          passphrase_protection: features.passphraseProtection,
          passphrase_always_on_device: features.passphraseAlwaysOnDevice,
          needs_backup: features.needsBackup,
          unfinished_backup: features.unfinishedBackup,
        })),
      ),
    getAddress: ({ device, path, coin, showOnTrezor: showOnDevice }) =>
      withKeys(device, async (call) => {
        const value = { path: [...path], coin, showOnDevice };
        return { address: await resultOf(call, { case: "getAddress", value }, "address") };
      }),
    getPublicKey: ({ device, path, coin, showOnTrezor: showOnDevice }) =>
      withKeys(device, async (call, { unfinishedBackup }) => {
        // their labels may be the same, and whoever owns the other one would own the new wallet's coins
        if (devices.count() > 1) throw new Error(SEVERAL);
        // The device shows its words only once. Signing stays possible, so that coins can be moved away.
        if (unfinishedBackup) throw new Error(UNFINISHED_BACKUP);
        // a wallet made from this key depends on the passphrase, which its user must know
        const value = { path: [...path], coin, showOnDevice, newPassphrase: true };
        const xpub = await resultOf(call, { case: "getPublicKey", value }, "extendedPublicKey");
        // While the device waited for its user, another program could have asked for another key. Now it answers at once:
        // a question would give that program another chance.
        const again = { ...value, showOnDevice: false, newPassphrase: false };
        // Both keys must be equal. If the first answer was key A and this one is key B, or no key
        // at all, neither is returned and no wallet is made from them.
        const second = await call.sendOnce({ case: "getPublicKey", value: again });
        if (second.case !== "extendedPublicKey" || second.value !== xpub)
          throw new Error("Another program has used the Trezor at the same time. Try again.");
        return { xpub };
      }),
    // The request is converted inside the callback, so an amount that BigInt rejects also ends as
    // an error payload instead of an exception.
    signTransaction: ({ device, ...request }) =>
      withKeys(device, async (call) => ({
        serializedTx: rawToHex(await resultOf(call, signTransaction(request), "signedTransaction")),
      })),
    // The message arrives as hex and is signed as bytes: "4869" becomes the two bytes 0x48 and
    // 0x69. The signature is returned as base64.
    signMessage: ({ device, path, coin, message }) =>
      withKeys(device, async (call) => {
        const value = { path: [...path], coin, message: hexToBytes(message) };
        const signature = await resultOf(call, { case: "signMessage", value }, "messageSignature");
        return { signature: base64.encode(signature) };
      }),

    changePin: ({ device, remove }) => change(device, { case: "changePin", value: { remove } }),
    // An undefined homescreen leaves the field out of the message entirely, so a request that
    // changes only the label carries no picture.
    applySettings: ({ device, label, use_passphrase, passphrase_always_on_device, homescreen }) =>
      change(device, {
        case: "applySettings",
        value: {
          label,
          usePassphrase: use_passphrase,
          passphraseAlwaysOnDevice: passphrase_always_on_device,
          ...(homescreen !== undefined && { homeScreen: hexToBytes(homescreen) }),
        },
      }),
    wipeDevice: ({ device }) => change(device, { case: "wipeDevice", value: {} }),
    resetDevice: ({ device, strength, label, pin_protection, passphrase_protection }) =>
      change(device, {
        case: "resetDevice",
        value: { strength, label, pinProtection: pin_protection, passphraseProtection: passphrase_protection },
      }),
    recoveryDevice: ({ device, label, pin_protection, passphrase_protection, ...others }) =>
      change(device, {
        case: "recoverDevice",
        value: {
          label,
          pinProtection: pin_protection,
          passphraseProtection: passphrase_protection,
          wordCount: others.word_count,
          enforceWordList: others.enforce_wordlist,
          dryRun: others.dry_run,
        },
      }),
    // Goes through change and not withKeys, which would warn about the missing backup just when
    // the user is making it.
    backupDevice: ({ device }) => change(device, { case: "backupDevice", value: {} }),
    // The size is taken from the same array that is sent along, so the two agree: a file of 1000
    // bytes is announced as 1000.
    firmwareUpdate: ({ device, binary }) =>
      respond(
        devices.call(device, async (call) => {
          const file = new Uint8Array(binary);
          await call.send({ case: "installFirmware", value: { size: file.length } }, file);
          return {};
        }),
      ),
  };
};
