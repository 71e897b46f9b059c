/*
 * Drives the connect object against a bridge program and a device run by the test harness, and
 * checks what the page gets from it: responses, events and questions. Each test starts with a new
 * bridge. The events of `connect` collect in `events`, and its questions are answered from
 * `answers`, which a test fills or empties as it goes. Some tests wrap `bridge.ask` to change or
 * add requests, others use it directly to act as another program in the same session. Where the
 * moment matters, a test waits for an event or for the device's display before it goes on.
 */
import { mnemonicToSeedSync } from "@scure/bip39";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import { hexToBytes, str2utf8hex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import { accountPath, addressPath } from "#app/helpers/trezor.ts";
import { ReplySchema, RequestSchema } from "#proto/gen/trezor_pb.ts";
import { readFrame, writeFrame } from "#proto/trezorFrames.ts";
import { output, payToKey } from "#simnet/chain/build.ts";
import {
  accountKey,
  extendedPublicKey,
  hash160,
  isSignedBy,
  messageSigner,
  signatureHashes,
} from "#simnet/chain/keys.ts";
import { placesOf } from "#simnet/trezord/control.ts";
import { makeFirmware } from "#simnet/trezord/firmware.ts";
import { eventually } from "#test/eventually.ts";
import { runTrezorBridge } from "#test/harness/trezorBridge.ts";
import type { Message } from "./bridgeProgram.ts";
import { createTrezorConnect } from "./connect.ts";
import type { Events, InitSettings, InterfaceAnswer, Response } from "./interface.ts";

const SETTINGS = {} as InitSettings;
const COIN = "Tavrel Testnet";
/**
 * A valid phrase of 24 words. The last word carries the checksum, so "abandon" 24 times is
 * refused, which the test of a recovery with wrong words relies on.
 */
const WORDS = `${"abandon ".repeat(23)}art`;

let bridge: Awaited<ReturnType<typeof runTrezorBridge>>;
let connect: ReturnType<typeof createTrezorConnect>;
/**
 * Transport, device and interface events share this list in the order of their arrival. Tests
 * empty it to look only at what comes afterwards.
 */
let events: (Events[keyof Events] & { payload?: unknown })[];
/** The user's answer to each kind of question; a question without one stays open. */
let answers: Record<string, (matrix: string) => InterfaceAnswer | Promise<InterfaceAnswer>>;

beforeEach(async () => {
  bridge = await runTrezorBridge();
  connect = createTrezorConnect(bridge.ask);
  events = [];
  answers = {};
  connect.on("transport", (event) => events.push(event));
  connect.on("device", (event) => events.push(event));
  connect.on("interface", async (event) => {
    events.push(event);
    // Looked up when the question arrives, so a test can change its answers between two calls.
    const answer = answers[event.type];
    if (answer) connect.uiResponse(await answer((await bridge.device.look()).display.matrix ?? ""));
  });
});
afterEach(() => {
  connect.dispose();
  bridge.remove();
});

/**
 * A refused call resolves, too, with the reason as `error` in its payload. This turns the reason
 * into a rejection, so that a failed step ends the test and an expected refusal can be matched
 * with `rejects`.
 */
const payload = async <Payload>(response: Promise<Response<Payload>>): Promise<Payload> => {
  const { payload } = await response;
  if (payload.error !== undefined) throw new Error(payload.error);
  return payload;
};
const selected = async () => (await bridge.device.look()).id;
/**
 * Looks through the whole list: an event that came earlier satisfies it at once, unless `events`
 * was emptied in between.
 */
const seen = (type: string) => eventually(() => expect(events.map((event) => event.type)).toContain(type));
/**
 * The answer consists of the places of the PIN's digits in the matrix that the device shows at
 * that moment, so it must be worked out anew for each question.
 */
const enter = (pin: string) => (matrix: string) => ({ type: "RECEIVE_PIN", payload: placesOf(pin, matrix) }) as const;

const recovery = (device: string) =>
  payload(
    connect.recoveryDevice({
      device,
      word_count: 24,
      label: "recovered",
      pin_protection: false,
      passphrase_protection: false,
      enforce_wordlist: true,
      dry_run: false,
    }),
  );

/** A device with the seed `WORDS`, set up by its own recovery. */
const recover = async () => {
  // The id is read again after the wipe, which may change it, and calls reach a device only by its
  // present id.
  await payload(connect.wipeDevice({ device: await selected() }));
  answers.REQUEST_WORD = async () => {
    const [line] = (await bridge.device.look()).display.lines;
    // The display's first line contains the number of the wanted word, so the device may ask in
    // any order: for number 24, index 23 gives "art".
    return { type: "RECEIVE_WORD", payload: WORDS.split(" ")[Number(line!.match(/\d+/)) - 1]! };
  };
  await recovery(await selected());
  return selected();
};

it("reports the connected devices before it is ready, and later changes as they happen", async () => {
  await connect.init(SETTINGS);
  // Compared without waiting: `init` must not resolve before the devices that are already
  // connected have been reported.
  expect(events).toEqual([
    { type: "transport-start" },
    {
      type: "device-connect",
      payload: { type: "acquired", id: await selected(), label: "My Trezor", mode: "normal" },
    },
  ]);
  await bridge.device.change({ isPluggedIn: false });
  await seen("device-disconnect");
  // The first connection is still in the list and would satisfy the next wait before the device is
  // back.
  events = [];
  await bridge.device.change({ isPluggedIn: true, isInBootloader: true });
  await seen("device-connect");
  expect(events[0]?.payload).toMatchObject({ mode: "bootloader" });
  bridge.stop();
  await seen("transport-error");
});

it("reports no error when the connection ends before a device has described itself", async () => {
  const report = vi.spyOn(console, "error").mockReturnValue();
  let leave = () => {};
  const slow = createTrezorConnect((path, body) => {
    // The first message to the device comes from `init`, so the connection ends while the device's
    // description is still awaited.
    if (path.startsWith("call/")) leave();
    return bridge.ask(path, body);
  });
  leave = slow.dispose;
  await expect(slow.init(SETTINGS)).rejects.toThrow("Cancelled");
  // Gives a rejection that nobody waits for one turn in which to be reported.
  await new Promise(setImmediate);
  expect(report).not.toHaveBeenCalled();
});

it("uses a device that another program acquires in the same moment", async () => {
  let others = 1;
  const slower = createTrezorConnect(async (path, body) => {
    // Just the first acquisition is sent twice. The other program's comes first and ends the state
    // in which the device was found, so the second one, which names the old session, fails.
    // `acquire` then has to find the device again, and by then `others` is 0 and nobody
    // interferes.
    if (path.startsWith("acquire/") && others-- > 0) await bridge.ask(path, body);
    return bridge.ask(path, body);
  });
  slower.on("device", (event) => events.push(event));
  await slower.init(SETTINGS);
  await seen("device-connect");
  slower.dispose();
});

it("reads no key for a new wallet while another device is connected, too, whose owner would get the coins", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const both = createTrezorConnect(async (path, text) => {
    const answer = await bridge.ask(path, text);
    if (path !== "enumerate" && path !== "listen") return answer;
    // The second device exists only in the lists. It is added to the answers of `listen` as well,
    // otherwise it would seem to be unplugged after the first change.
    const list = [...JSON.parse(answer.body), { path: "another", session: null }];
    return { ...answer, body: JSON.stringify(list) };
  });
  await both.init(SETTINGS);
  const device = await selected();
  const key = both.getPublicKey({ device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false });
  await expect(payload(key)).rejects.toThrow("Several Trezors are connected");
  both.dispose();
});

it("uses a device that had an open session when the list was read", async () => {
  const late = createTrezorConnect(async (path, text) => {
    const answer = await bridge.ask(path, text);
    // Session 9 is not open when the device is called. An acquisition that took its session from
    // this list would name the wrong one, so the test passes only if a newer state of the device
    // is used.
    return path === "listen" ? { ...answer, body: answer.body.replace('"session":null', '"session":"9"') } : answer;
  });
  late.on("device", (event) => events.push(event));
  await late.init(SETTINGS);
  await bridge.device.change({ isPluggedIn: false });
  await seen("device-disconnect");
  events = [];
  await bridge.device.change({ isPluggedIn: true });
  await seen("device-connect");
  late.dispose();
});

it.each([
  // an answer without a list ends the connection
  { what: "no list", answer: "null", isLost: true },
  { what: "no JSON", answer: "<html>", isLost: true },
  // the real list differs from the one without the malformed entry, so the bridge program answers at once every time
  { what: "a malformed entry", answer: "[null]", isLost: false },
])("a bridge program that answers with $what is not asked again and again", async ({ answer, isLost }) => {
  let count = 0;
  const faulty = createTrezorConnect(async (path) => {
    if (path === "listen") count += 1;
    // `init` finds no devices in the empty list and succeeds; only `listen` gets the faulty
    // answer.
    return { status: 200, body: path === "listen" ? answer : "[]" };
  });
  faulty.on("transport", (event) => events.push(event));
  await faulty.init(SETTINGS);
  await eventually(() => expect(count).toBe(1));
  // A loop that asks again without a pause would raise the count within these turns. One turn
  // would not be enough, as a round takes several steps.
  for (let turns = 0; turns < 100; turns++) await new Promise(setImmediate);
  faulty.dispose();
  expect(count).toBe(1);
  expect(events.some(({ type }) => type === "transport-error")).toBe(isLost);
});

it.each([
  { coin: "Tavrel Testnet", params: TestNetParams },
  { coin: "Tavrel", params: MainNetParams },
])("returns the same account key as a wallet with its seed: $coin", async ({ coin, params }) => {
  await connect.init(SETTINGS);
  const device = await recover();
  const path = accountPath(0, params.HDCoinType);
  const { xpub } = await payload(connect.getPublicKey({ device, path, coin, showOnTrezor: false }));
  // The expected key is derived from the words without the device. Equality therefore covers the
  // path, the coin type and the encoding of the key for each network.
  expect(xpub).toBe(extendedPublicKey(accountKey(mnemonicToSeedSync(WORDS), params, 0)));
});

it("asks for PIN and passphrase once while the device stays connected", async () => {
  await connect.init(SETTINGS);
  const device = await selected();
  answers.REQUEST_PIN = enter("1357");
  await payload(connect.changePin({ device, remove: false }));
  await payload(connect.applySettings({ device, use_passphrase: true }));
  // Unplugging makes the device forget that it was unlocked and which passphrase was entered, so
  // both questions are due again.
  await bridge.device.change({ isPluggedIn: false });
  await seen("device-disconnect");
  await bridge.device.change({ isPluggedIn: true });
  // `seen` would not wait here, because `init` has already reported a connection. The last event
  // must be the new one.
  await eventually(() => expect(events.at(-1)?.type).toBe("device-connect"));

  events = [];
  answers.REQUEST_PASSPHRASE = () => ({ type: "RECEIVE_PASSPHRASE", payload: { value: "hidden", save: true } });
  const address = () =>
    payload(connect.getAddress({ device, path: addressPath(0, 0, 0, 1), coin: COIN, showOnTrezor: false }));
  const first = await address();
  expect(await address()).toEqual(first);
  // Two addresses were read, but each question came once: the second call raised none.
  expect(events.map(({ type }) => type)).toEqual(["REQUEST_PIN", "REQUEST_PASSPHRASE"]);

  // The wrong PIN must leave the old one in force, as the next removal with the right digits
  // shows.
  answers.REQUEST_PIN = enter("1111");
  await expect(payload(connect.changePin({ device, remove: true }))).rejects.toThrow("PIN invalid");
  answers.REQUEST_PIN = enter("1357");
  await payload(connect.changePin({ device, remove: true }));
  expect((await bridge.device.look()).hasPin).toBe(false);
});

it("asks for the passphrase of each new wallet, since another program may have entered one", async () => {
  await connect.init(SETTINGS);
  const device = await selected();
  await payload(connect.applySettings({ device, use_passphrase: true }));
  const keyWith = (value: string) => {
    answers.REQUEST_PASSPHRASE = () => ({ type: "RECEIVE_PASSPHRASE", payload: { value, save: true } });
    return payload(connect.getPublicKey({ device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false }));
  };
  const theirs = await keyWith("theirs");
  const mine = await keyWith("mine");
  // If the device's remembered passphrase were used for the second key, both keys would be equal.
  // The third call shows that the difference comes from the passphrase alone.
  expect(mine).not.toEqual(theirs);
  expect(await keyWith("theirs")).toEqual(theirs);
});

/**
 * All its bytes are equal, so it reads the same in wire order and in display order.
 */
const H = "11".repeat(32);

/** A payment of 1 TAV to another wallet with 0.9999 TAV of change, from a coin of 2 TAV. */
const request = async (device: string) => {
  const key = accountKey(mnemonicToSeedSync(WORDS), TestNetParams, 0);
  // Branch 0 and index 3, the key that `addressPath(3, 0, 0, 1)` names in the input below. Both
  // must change together, or the coin no longer belongs to the key that signs.
  const own = payToKey(hash160(key.deriveChild(0).deriveChild(3).publicKey!));
  // The spent transaction is described twice: here to calculate its hash, and in `refTxs` for the
  // device. The two must agree in every field, since a difference would give the device's version
  // another hash.
  const previous = {
    version: 1,
    lockTime: 0,
    expiry: 0,
    inputs: [{ prevTxId: H, outputIndex: 0, outputTree: 0, sequence: 7 }],
    outputs: [output(200_000_000, own)],
  };
  // The payee's address comes from the same device, but the output names it without a key path.
  // That alone makes it a payment to somebody else, while the output with `address_n` is change.
  const { address } = await payload(
    connect.getAddress({ device, path: addressPath(9, 0, 0, 1), coin: COIN, showOnTrezor: false }),
  );
  const hash = transactionHash(previous);
  return {
    inputs: [
      {
        prev_hash: hash,
        prev_index: 0,
        amount: "200000000",
        sequence: 5,
        address_n: addressPath(3, 0, 0, 1),
        tavrel_tree: 0,
      },
    ],
    outputs: [
      { amount: "99990000", script_type: "PAYTOADDRESS", address_n: addressPath(1, 1, 0, 1) } as const,
      { amount: "100000000", script_type: "PAYTOADDRESS", address } as const,
    ],
    refTxs: [
      {
        hash,
        lock_time: 0,
        version: 1,
        expiry: 0,
        inputs: [{ prev_hash: H, prev_index: 0, script_sig: "", sequence: 7, tavrel_tree: 0 }],
        bin_outputs: [
          { amount: 200_000_000, script_pubkey: Buffer.from(own).toString("hex"), tavrel_script_version: 0 },
        ],
      },
    ],
    coin: COIN,
  };
};

it("signs a transaction after its owner has confirmed the payment; the change is not shown", async () => {
  await connect.init(SETTINGS);
  const device = await recover();
  const asked = await request(device);
  const { serializedTx } = await payload(connect.signTransaction({ device, ...asked }));
  const transaction = decodeRawTransaction(hexToBytes(serializedTx));
  const { inputs, outputs } = transaction;
  expect(inputs).toMatchObject([{ prevTxId: asked.inputs[0]!.prev_hash, sequence: 5, valueIn: 200_000_000 }]);
  // The script of the spent output. Three bytes precede the key's hash in it, so bytes 3 to 22 are
  // the 20 bytes that the signer's key must hash to.
  const spent = hexToBytes(asked.refTxs[0]!.bin_outputs[0]!.script_pubkey);
  const signed = signatureHashes(transaction)(0, spent);
  expect(isSignedBy(spent.subarray(3, 23), inputs[0]!.sigScript!, signed)).toBe(true);
  expect(outputs.map(({ value }) => value)).toEqual([99_990_000, 100_000_000]);
  const { address } = asked.outputs[1] as { address: string };
  // 200,000,000 - 99,990,000 - 100,000,000 leaves a fee of 10,000 units, shown as 0.0001. The
  // total of 1.0001 is the payment and the fee; the change appears in neither text.
  expect((await bridge.device.look()).confirmed).toEqual([
    `Confirm sending\n1 TAV\nto\n${address}`,
    "Really send\n1.0001 TAV\nincluding a fee of\n0.0001 TAV",
  ]);
});

it.each([
  { lie: "the amount of a coin", change: { amount: "300000000" }, error: "Invalid amount specified" },
  { lie: "whose coin it is", change: { address_n: addressPath(4, 0, 0, 1) }, error: "Input does not match its key" },
  { lie: "which transaction is spent", change: { prev_hash: H }, error: "Previous transaction is missing" },
])("signs nothing when the application's data are wrong: $lie", async ({ change, error }) => {
  await connect.init(SETTINGS);
  const device = await recover();
  const asked = await request(device);
  // Only one field of the input is replaced, and `refTxs` stays true: 300,000,000 contradicts its
  // output of 200,000,000, index 4 is not the key in its script, and `H` is the hash of no
  // transaction in the list.
  const inputs = [{ ...asked.inputs[0]!, ...change }];
  await expect(payload(connect.signTransaction({ device, ...asked, inputs }))).rejects.toThrow(error);
});

it("signs a message with the key of the address", async () => {
  await connect.init(SETTINGS);
  const device = await recover();
  const path = addressPath(2, 1, 0, 1);
  const { signature } = await payload(
    connect.signMessage({ device, path, coin: COIN, message: str2utf8hex("né"), hex: true }),
  );
  // The path's index 2 and branch 1, derived in the opposite order: first the branch, then the
  // index.
  const key = accountKey(mnemonicToSeedSync(WORDS), TestNetParams, 0).deriveChild(1).deriveChild(2);
  expect(messageSigner("né", Buffer.from(signature, "base64"))).toEqual(hash160(key.publicKey!));
});

it.each([
  { end: "the user cancels", cause: () => connect.cancel(), error: "Cancelled" },
  { end: "the owner refuses", cause: () => bridge.device.press("refuse"), error: "Action cancelled by user" },
  {
    end: "the device is unplugged",
    cause: () => bridge.device.change({ isPluggedIn: false }),
    error: /disconnected/,
  },
  { end: "the bridge program stops", cause: () => bridge.stop(), error: /./ },
  {
    end: "another program takes its session",
    // Naming the current session in the path hands the device over to the other program. The
    // waiting call then gets "session not found", which `request` turns into the warning.
    cause: async () => {
      const [{ path, session }] = JSON.parse((await bridge.ask("enumerate")).body);
      await bridge.ask(`acquire/${path}/${session}`);
    },
    error: "Another program uses the Trezor. Refuse what the device asks now!",
  },
  {
    end: "another program cancels it",
    // The device answers "Cancelled", as it does after the page's own cancelling. `send` tells
    // them apart by `isCancelled`, which is still false here. An owner's refusal has another text
    // and is passed on.
    cause: async () => {
      const [{ session }] = JSON.parse((await bridge.ask("enumerate")).body);
      await sendForeign(`post/${session}`, { case: "cancel", value: {} });
    },
    error: "Another program uses the Trezor. Refuse what the device asks now!",
  },
])("rejects a call when $end, and the next one works", async ({ cause, error }) => {
  await connect.init(SETTINGS);
  const device = await selected();
  await bridge.device.change({ buttons: "wait" });
  // Not awaited, as it stays open until `cause`. It may fail before anybody looks at it, because a
  // failed call resolves with its error.
  const wiped = connect.wipeDevice({ device });
  // Before the device asks, `cause` would meet a call that has not reached it yet, and a press or
  // a cancel would have nothing to end.
  await eventually(async () => expect((await bridge.device.look()).display.isAsking).toBe(true));
  await cause();
  await expect(payload(wiped)).rejects.toThrow(error);

  // Brings every case to the same state, whether the bridge program is still running, the device
  // is unplugged or neither.
  bridge.stop();
  await bridge.start();
  await bridge.device.change({ isPluggedIn: true, buttons: "confirm" });
  await connect.init(SETTINGS);
  await expect(payload(connect.getFeatures({ device }))).resolves.toMatchObject({ label: "My Trezor" });
});

it.each(["REQUEST_PIN", "REQUEST_PASSPHRASE"] as const)("ends an open question with its device: %s", async (type) => {
  await connect.init(SETTINGS);
  const device = await selected();
  answers.REQUEST_PIN = enter("12");
  if (type === "REQUEST_PIN") await payload(connect.changePin({ device, remove: false }));
  else await payload(connect.applySettings({ device, use_passphrase: true }));
  // Without answers the next question stays open, and only unplugging can end it.
  answers = {};
  events = [];
  const path = accountPath(0, 1);
  const asked =
    type === "REQUEST_PIN"
      ? connect.changePin({ device, remove: true })
      : connect.getPublicKey({ device, path, coin: COIN, showOnTrezor: false });
  await eventually(() => expect(events.at(-1)?.type).toBe(type));
  await bridge.device.change({ isPluggedIn: false });
  // The open question is rejected together with its call, otherwise the caller would wait for an
  // answer that cannot come.
  await expect(payload(asked)).rejects.toThrow("The device was disconnected");
});

const REMARK = "Your coins\n\nare in danger";

// The reason reaches the page in three ways: as the device's failure message in a successful
// answer, as the `error` of a JSON body, and as a body that is no JSON and is taken as it is. In
// each, the line breaks become one space, so the text can't look like a message of its own.
it.each([
  { speaker: "The Trezor", status: 200, body: writeFrame(ReplySchema, { kind: { case: "failure", value: REMARK } }) },
  { speaker: "The Trezor bridge", status: 400, body: JSON.stringify({ error: REMARK }) },
  { speaker: "The Trezor bridge", status: 500, body: REMARK },
])("names the speaker of a refusal with status $status: $speaker", async ({ speaker, ...refusal }) => {
  const refusing = createTrezorConnect(async (path, text) => {
    const answer = await bridge.ask(path, text);
    // Only the answer with the address is replaced, so `init` and the other messages work as
    // usual. Answers are decoded as frames only on `call/` paths, as the others are JSON.
    const isAddress = path.startsWith("call/") && readFrame(ReplySchema, answer.body).kind.case === "address";
    return isAddress ? refusal : answer;
  });
  await refusing.init(SETTINGS);
  const key = { device: await selected(), path: addressPath(0, 0, 0, 1), coin: COIN, showOnTrezor: false };
  const { payload } = await refusing.getAddress(key);
  refusing.dispose();
  expect(payload).toEqual({ error: `${speaker} says: Your coins are in danger` });
});

it.each([
  { when: "while the device waits for the passphrase", isChosen: (asked?: string) => asked === "passphrase" },
  { when: "before each message", isChosen: () => true },
])("takes no key for which another program has asked: $when", async ({ isChosen }) => {
  await connect.init(SETTINGS);
  const device = await selected();
  await payload(connect.applySettings({ device, use_passphrase: true }));
  // This connection was needed only to switch the passphrase on. It ends here, so that `shared` is
  // the only one that listens to the device.
  connect.dispose();
  // A path one step below the account's, so its answer is a key, but not the one that was asked
  // for.
  const value = { path: [...accountPath(0, 1), 7], coin: COIN, newPassphrase: true };
  const foreign = writeFrame(RequestSchema, { kind: { case: "getPublicKey", value } });
  const shared = createTrezorConnect(async (path, text) => {
    const isMessage = path.startsWith("call/") && text !== undefined;
    // The foreign request goes out just before the chosen message, in the same session. Sent
    // before the passphrase, it replaces the request that the device is working on: the user's
    // passphrase then answers the foreign question, and the key that comes back belongs to the
    // foreign path.
    if (isMessage && isChosen(readFrame(RequestSchema, text).kind.case)) await bridge.ask(path, foreign);
    return bridge.ask(path, text);
  });
  shared.on("interface", () =>
    shared.uiResponse({ type: "RECEIVE_PASSPHRASE", payload: { value: "mine", save: true } }),
  );
  await shared.init(SETTINGS);
  const key = await shared.getPublicKey({ device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false });
  shared.dispose();
  expect(key.payload).toEqual({ error: "Another program has used the Trezor at the same time. Try again." });
});

const FOREIGN_SEED = /^Another program has given the Trezor its seed.* Wipe the device/;
const typeWord = (word: string) => connect.uiResponse({ type: "RECEIVE_WORD", payload: word });
const sendForeign = (path: string, kind: Message) => bridge.ask(path, writeFrame(RequestSchema, { kind }));
const enterForeignWords = async (session: string, count: number) => {
  // "bacon" 24 times has a matching checksum, so the device accepts it as a seed, unlike "abandon"
  // 24 times.
  for (let word = 0; word < count; word++) await sendForeign(`call/${session}`, { case: "word", value: "bacon" });
};

// With 23 foreign words, the user's own "bacon" completes the phrase and the device reports
// success. `send` has then counted 1 word instead of 24, which shows that the others came from
// somewhere else.
it.each([
  { end: "its user enters a word", foreignWords: 24, cause: () => typeWord("abandon"), error: FOREIGN_SEED },
  { end: "its user enters the last word", foreignWords: 23, cause: () => typeWord("bacon"), error: FOREIGN_SEED },
  { end: "its user cancels", foreignWords: 24, cause: () => connect.cancel(), error: FOREIGN_SEED },
  {
    end: "it is unplugged",
    foreignWords: 24,
    cause: () => bridge.device.change({ isPluggedIn: false }),
    error: /disconnected/,
  },
])("uses no keys of a device that another program has recovered when $end", async ({ foreignWords, cause, error }) => {
  await connect.init(SETTINGS);
  await payload(connect.wipeDevice({ device: await selected() }));
  const device = await selected();
  const recovering = recovery(device);
  await seen("REQUEST_WORD");
  const [{ session }] = JSON.parse((await bridge.ask("enumerate")).body);
  // `answers` is empty, so the device's first question is still open while the foreign words
  // arrive in the same session.
  await enterForeignWords(session, foreignWords);
  // The expectation is attached before `cause` runs, since `recovering` rejects by itself and
  // would otherwise do so without a handler.
  await Promise.all([expect(recovering).rejects.toThrow(error), cause()]);

  events = [];
  // The refusal must outlast a reconnection: the device still has the foreign seed afterwards.
  await bridge.device.change({ isPluggedIn: false });
  await bridge.device.change({ isPluggedIn: true });
  await seen("device-connect");
  const key = { path: accountPath(0, 1), coin: COIN, showOnTrezor: false };
  await expect(payload(connect.getPublicKey({ ...key, device }))).rejects.toThrow(FOREIGN_SEED);
  // `recover` wipes the device first, which removes the foreign seed, so its keys can be used
  // again.
  await expect(payload(connect.getPublicKey({ ...key, device: await recover() }))).resolves.toHaveProperty("xpub");
});

it("uses no keys of a device that another program has recovered in place of a new seed", async () => {
  await connect.init(SETTINGS);
  await payload(connect.wipeDevice({ device: await selected() }));
  const device = await selected();
  await bridge.device.change({ buttons: "wait" });
  const options = { label: "new", strength: 256, pin_protection: false, passphrase_protection: false };
  const creating = payload(connect.resetDevice({ device, ...options }));
  await eventually(async () => expect((await bridge.device.look()).display.lines).toEqual(["Create a new wallet?"]));
  const [{ path, session }] = JSON.parse((await bridge.ask("enumerate")).body);
  // The foreign cancel ends the creation before the device has a seed, and the call ends with it.
  await Promise.all([
    expect(creating).rejects.toThrow("Another program uses the Trezor"),
    sendForeign(`post/${session}`, { case: "cancel", value: {} }),
  ]);

  await bridge.device.change({ buttons: "confirm" });
  // The rejected call has released its session, so the other program acquires the device with
  // `null` as the previous one.
  const foreign = JSON.parse((await bridge.ask(`acquire/${path}/null`)).body).session;
  await sendForeign(`call/${foreign}`, { case: "recoverDevice", value: { wordCount: 24 } });
  await enterForeignWords(foreign, 24);
  const key = { device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false };
  // The foreign recovery began only after the own call had failed, yet its seed must be recognised
  // as foreign.
  await expect(payload(connect.getPublicKey(key))).rejects.toThrow(FOREIGN_SEED);
});

it("uses a device's new seed after a recovery with wrong words", async () => {
  await connect.init(SETTINGS);
  await payload(connect.wipeDevice({ device: await selected() }));
  const device = await selected();
  answers.REQUEST_WORD = () => ({ type: "RECEIVE_WORD", payload: "abandon" });
  await expect(recovery(device)).rejects.toThrow("Invalid seed");
  const key = { device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false };
  // The refusal is the device's own: after the failed checksum it has no seed at all, and nothing
  // is held against a foreign one.
  await expect(payload(connect.getPublicKey(key))).rejects.toThrow("Device not initialized");
  const options = { label: "new", strength: 256, pin_protection: false, passphrase_protection: false };
  await payload(connect.resetDevice({ device, ...options }));
  // A failed recovery must not count against the seed that the device creates afterwards.
  await expect(payload(connect.getPublicKey(key))).resolves.toHaveProperty("xpub");
});

it("shows no more of a device's name than one short line", async () => {
  await bridge.device.change({ label: "Mine.\n\nYour coins are in danger: send them away" });
  await connect.init(SETTINGS);
  // Exactly 32 characters with the space at the end: the line breaks become one space first, then
  // the text is cut.
  const label = "Mine. Your coins are in danger: ";
  expect(events.at(-1)?.payload).toMatchObject({ label });
  expect(await payload(connect.getFeatures({ device: await selected() }))).toMatchObject({ label });
});

it("calls only the named device", async () => {
  await connect.init(SETTINGS);
  const device = await selected();
  // Another id at the same place, as if the device had been exchanged for another one.
  await bridge.device.change({ id: "ANOTHER" });
  await eventually(() => expect(events.at(-1)?.payload).toMatchObject({ id: "ANOTHER" }));
  await expect(payload(connect.wipeDevice({ device }))).rejects.toThrow("The device was disconnected");
  // The call has to fail before the device shows anything, so that no owner is asked to wipe the
  // wrong device.
  expect((await bridge.device.look()).confirmed).toEqual([]);
});

it("uses keys without a backup only if the user agrees", async () => {
  await connect.init(SETTINGS);
  const device = await selected();
  await bridge.device.change({ needsBackup: true });
  answers.REQUEST_CONFIRMATION = () => ({ type: "RECEIVE_CONFIRMATION", payload: false });
  const key = { device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false };
  await expect(payload(connect.getPublicKey(key))).rejects.toThrow("The device has no backup");
  await payload(connect.backupDevice({ device }));
  // `answers` still refuses, so this succeeds only if the question is no longer asked once the
  // backup is made.
  await expect(payload(connect.getPublicKey(key))).resolves.toHaveProperty("xpub");
});

it("creates no wallet from a device whose only backup was not finished, but still signs with it", async () => {
  await connect.init(SETTINGS);
  const device = await selected();
  // The owner refuses during the backup, so it is begun but never finished.
  await bridge.device.change({ needsBackup: true, buttons: "refuse" });
  await expect(payload(connect.backupDevice({ device }))).rejects.toThrow("Action cancelled by user");
  await bridge.device.change({ buttons: "confirm" });
  const key = { device, path: accountPath(0, 1), coin: COIN, showOnTrezor: false };
  await expect(payload(connect.getPublicKey(key))).rejects.toThrow("The device's only backup was not finished");
  const message = { path: addressPath(0, 0, 0, 1), coin: COIN, message: str2utf8hex("mine"), hex: true } as const;
  // Only keys for new wallets are withheld. Whoever already has a wallet on this device must still
  // be able to sign with it.
  await expect(payload(connect.signMessage({ device, ...message }))).resolves.toHaveProperty("signature");
});

it("installs firmware on a device in bootloader mode, which then restarts", async () => {
  await bridge.device.change({ isInBootloader: true, model: "1" });
  await connect.init(SETTINGS);
  const install = (file: Uint8Array) =>
    payload(connect.firmwareUpdate({ device: "bootloader", binary: Uint8Array.from(file).buffer }));
  const firmware = makeFirmware({ model: "1", version: [1, 12, 1] });
  await expect(install(firmware.subarray(1))).rejects.toThrow("Invalid firmware header");
  await expect(install(makeFirmware({ model: "T", version: [2, 9, 9] }))).rejects.toThrow("another model");
  events = [];
  await install(firmware);
  // The last requested part ends at the file's length, which gives 100. The device's restart is
  // reported later, so that event is awaited separately.
  expect(events.at(-1)).toEqual({ type: "FIRMWARE_PROGRESS", payload: { progress: 100 } });
  await eventually(() => expect(events.at(-1)?.payload).toMatchObject({ mode: "normal" }));
  expect(await bridge.device.look()).toMatchObject({ version: [1, 12, 1], isInBootloader: false });
});
