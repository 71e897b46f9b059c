/**
 * A simulated Trezor: it answers the application's messages, keeps its seed secret, and only does what its owner has
 * seen and confirmed. On both models, PIN and recovery words are entered in the application.
 */

import { randomInt } from "node:crypto";
import { inflateRawSync } from "node:zlib";
import type { HDKey } from "@scure/bip32";
import { generateMnemonic, mnemonicToSeedSync, validateMnemonic } from "@scure/bip39";
import { wordlist } from "@scure/bip39/wordlists/english.js";
import { type ChainParams, MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import { required } from "#app/helpers/required.ts";
import type { ApplySettings, RecoverDevice, ResetDevice, SignMessage, SignTransaction } from "#proto/gen/trezor_pb.ts";
import { accountKey, extendedPublicKey, signMessage } from "#simnet/chain/keys.ts";
import { unseal } from "#simnet/daemon/secrets.ts";
import { type Answer, type Asked, ask, type Dialogue, Refusal } from "./dialogue.ts";
import { readFirmware } from "./firmware.ts";
import { type Memory, newId, sealWords, WIPED } from "./memory.ts";
import { addressOf, readTransaction } from "./signing.ts";

/**
 * What the screen shows at one moment. It is replaced as a whole, so a matrix or a pending
 * question disappears as soon as the next display is set without it.
 */
export type Display = {
  lines: readonly string[];
  /** The nine digits of the PIN matrix in reading order, while a PIN is requested. */
  matrix?: string;
  /** Whether the device waits for a button. */
  isAsking?: boolean;
};

const DONE: Answer = { case: "success", value: {} };
const CANCELLED = "Cancelled";

/** The positions of the matrix in reading order, numbered like the keys of a numeric keypad. */
const PLACES = "789456123";

/**
 * Added to an index of a key path to mark it as hardened, as BIP32 defines it: 44 becomes
 * 0x8000002c.
 */
const HARDENED = 0x80000000;
/**
 * The most bytes asked for in one request. A file of 200,042 bytes takes four: three full pieces
 * up to offset 196,608, and a last one of 3,434 bytes.
 */
const FIRMWARE_PIECE = 64 * 1024;

const shuffled = <Item>(items: readonly Item[]): Item[] => {
  const mixed = [...items];
  // Fisher-Yates: the upper bound of randomInt is exclusive, so at + 1 lets an item stay where it
  // is. Without that, some orders could not occur.
  for (let at = mixed.length - 1; at > 0; at--) {
    const other = randomInt(at + 1);
    [mixed[at], mixed[other]] = [mixed[other], mixed[at]] as [Item, Item];
  }
  return mixed;
};

/**
 * Has to be called inside a running operation, where answer() turns the refusal into a failure
 * message.
 */
const coinOf = (name: string): ChainParams => {
  const coin = [MainNetParams, TestNetParams].find(({ trezorCoinName }) => trezorCoinName === name);
  if (!coin) throw new Refusal("Invalid coin name");
  return coin;
};

const asCoins = (atoms: number): string => `${atoms / 1e8} TAV`;

/**
 * The size of a home screen: one bit for each of 128 x 64 pixels, or a colour image of 144 x 144 pixels preceded by its
 * size.
 */
const isHomeScreen = (picture: Buffer, model: Memory["model"]): boolean => {
  // One bit for each pixel: 128 x 64 / 8 = 1024 bytes.
  if (model === "1") return picture.length === 1024;
  const side = 144;
  // The head has 12 bytes: four characters, the width and height in two bytes each, and in four
  // bytes the length of the compressed data that must fill the rest exactly.
  if (picture.toString("latin1", 0, 4) !== "TOIf" || picture.length !== 12 + picture.readUInt32LE(8)) return false;
  if (picture.readUInt16LE(4) !== side || picture.readUInt16LE(6) !== side) return false;
  try {
    // Two bytes for each pixel, so 41,472 bytes when unpacked. Data that can't be unpacked throws,
    // which counts as an invalid picture.
    return inflateRawSync(picture.subarray(12)).length === side * side * 2;
  } catch {
    return false;
  }
};

/** What the device waits for: a button, or the end of the operation. */
type Button = { press: (yes: boolean) => void; fail: (error: Error) => void };

/**
 * Runs one operation at a time as a generator. answer() starts it or passes it the application's
 * reply, and returns the next question or the result. Within an operation, confirm() waits for the
 * owner, whose button arrives separately through press(). The memory is stored by change(), while
 * the opened words and the passphrase live only in this object.
 */
export class Device {
  readonly memory: Memory;
  display: Display = { lines: [] };
  /** The texts that the owner was asked to confirm since the current or last operation began. */
  confirmed: string[] = [];
  private readonly save: () => void;
  private readonly restart: () => void;
  /**
   * The operation in progress. It stays set between two messages while a question to the
   * application is open.
   */
  private running?: Dialogue;
  private button?: Button;
  /** Until it is unplugged, the device remembers the entered PIN and passphrase. */
  private words?: string;
  private passphrase?: string;

  /** `save` is called after each change of the memory, `restart` when the device restarts by itself. */
  constructor(memory: Memory, { save, restart }: { save: () => void; restart: () => void }) {
    this.memory = memory;
    this.save = save;
    this.restart = restart;
    this.rest();
  }

  /** Handles one message, and returns the device's next one: a question or the result. */
  async answer(message: Asked): Promise<Answer> {
    if (message.case === "cancel") {
      this.cancel();
      return { case: "failure", value: CANCELLED };
    }
    // Answered without touching the running operation, so the application can ask for the features
    // in the middle of a dialogue.
    if (message.case === "getFeatures") return this.features();
    if (!message.case) return { case: "failure", value: "Unexpected message" };
    // These messages continue the running operation; the others that get this far begin a new one
    // and cancel what was running.
    const isAnswer = ["pinPlaces", "passphrase", "word", "firmware"].includes(message.case);
    if (!isAnswer) {
      this.cancel();
      this.confirmed = [];
      // This only creates the generator. Its first step runs at next() below, so errors in the
      // operation are caught there.
      this.running = this.perform(message);
    }
    // Kept in a local variable, because this.running can be cleared or replaced while the
    // operation waits for a button.
    const { running } = this;
    if (!running) return { case: "failure", value: "Unexpected message" };
    try {
      // A generator ignores the argument of its first next(), so the opening message reaches the
      // operation through perform(). On later calls the message becomes the result of the yield in
      // ask().
      const { done, value } = await running.next(message);
      if (!done) return value;
      this.end(running);
      return value;
    } catch (error) {
      this.end(running);
      // A refusal is a regular reply of the device. Other errors, such as being unplugged while
      // waiting for a button, go on to the caller.
      if (error instanceof Refusal) return { case: "failure", value: error.message };
      throw error;
    }
  }

  /**
   * If the operation waits for a button, its confirm() throws and the pending answer() returns the
   * failure. If it waits for the application, there is no button to fail and the generator is just
   * dropped.
   */
  cancel(): void {
    this.takeButton()?.fail(new Refusal(CANCELLED));
    if (this.running) this.end(this.running);
  }

  /** The owner presses a button: to confirm or to refuse. */
  press(yes: boolean): void {
    this.takeButton()?.press(yes);
  }

  unplug(): void {
    // Not a Refusal on purpose: answer() rethrows it, so a lost connection does not look like a
    // reply from the device.
    this.takeButton()?.fail(new Error("device disconnected during action"));
    this.running = undefined;
    this.words = undefined;
    this.passphrase = undefined;
    this.rest();
  }

  private rest(): void {
    const { isPluggedIn, isInBootloader, label } = this.memory;
    this.display = { lines: [isPluggedIn ? (isInBootloader ? "Bootloader" : label || "Ready") : ""] };
  }

  /**
   * Clears the button as it hands it over, so one request is settled by one press, cancellation or
   * unplugging, and a press that nobody waits for does nothing.
   */
  private takeButton(): Button | undefined {
    const { button } = this;
    this.button = undefined;
    return button;
  }

  private end(operation: Dialogue): void {
    // A cancelled operation fails a moment later, when its successor may already be running.
    // Without this check, its late end would stop the successor and overwrite the display.
    if (this.running !== operation) return;
    this.running = undefined;
    this.rest();
  }

  /**
   * Alters the memory object in place and then saves it. Changes made past this method would not
   * be saved by it.
   */
  private change(changes: Partial<Memory>): void {
    Object.assign(this.memory, changes);
    this.save();
  }

  private async confirm(...lines: string[]): Promise<void> {
    this.display = { lines, isAsking: true };
    // Recorded before the answer is known, so refused questions are in the list too.
    this.confirmed.push(lines.join("\n"));
    const { buttons } = this.memory;
    const yes =
      buttons === "wait"
        ? await new Promise<boolean>((press, fail) => {
            // The two functions of the promise become the button: press(false) still resolves it
            // and leads to the refusal below, while fail() makes the await throw.
            this.button = { press, fail };
          })
        : buttons === "confirm";
    this.display = { lines: ["Please wait"] };
    if (!yes) throw new Refusal("Action cancelled by user");
  }

  /**
   * Chooses the operation. Firmware is only accepted in the bootloader, and nothing else is;
   * outside it, installFirmware ends in the default case.
   */
  private perform(message: Asked): Dialogue {
    if (this.memory.isInBootloader) {
      return message.case === "installFirmware"
        ? this.installFirmware(message.value.size)
        : this.refuse("Device is in bootloader mode");
    }
    switch (message.case) {
      case "getAddress":
      case "getPublicKey":
        return this.showKey(message);
      case "signTransaction":
        return this.signTransaction(message.value);
      case "signMessage":
        return this.signMessage(message.value);
      case "applySettings":
        return this.applySettings(message.value);
      case "changePin":
        return this.changePin(message.value.remove);
      case "wipeDevice":
        return this.wipe();
      case "resetDevice":
        return this.reset(message.value);
      case "recoverDevice":
        return this.recover(message.value);
      case "backupDevice":
        return this.backUp();
      default:
        return this.refuse("Unexpected message");
    }
  }

  // biome-ignore lint/correctness/useYield: an operation like the others
  private async *refuse(reason: string): Dialogue {
    // Thrown at the first next(), so answer() reports it and ends the operation like a refusal in
    // the middle of one.
    throw new Refusal(reason);
  }

  private features(): Answer {
    const { id, label, model, version, isInBootloader, words } = this.memory;
    const { hasPin, usesPassphrase, passphraseOnDevice, needsBackup, hasUnfinishedBackup } = this.memory;
    const [majorVersion, minorVersion, patchVersion] = version;
    const common = { model, bootloaderMode: isInBootloader, majorVersion, minorVersion, patchVersion };
    // In the bootloader only the model, the mode and the version are reported, not the identity or
    // the settings.
    if (isInBootloader) return { case: "features", value: common };
    return {
      case: "features",
      value: {
        ...common,
        deviceId: id,
        label,
        initialized: Boolean(words),
        pinProtection: hasPin,
        passphraseProtection: usesPassphrase,
        passphraseAlwaysOnDevice: passphraseOnDevice,
        needsBackup,
        unfinishedBackup: hasUnfinishedBackup,
      },
    };
  }

  // ---- The owner's input

  private async *enterPin(title: string): Dialogue<string> {
    const matrix = shuffled([..."123456789"]).join("");
    this.display = { lines: [title], matrix };
    const places = yield* ask({ case: "pinRequest", value: {} }, "pinPlaces");
    this.display = { lines: ["Please wait"] };
    // The application sends places, not digits. With the matrix 283719465, the places "75" are the
    // indexes 0 and 4, which gives the PIN "21". Characters that are not places are left out.
    return [...places].map((place) => matrix[PLACES.indexOf(place)] ?? "").join("");
  }

  private async *newPin(): Dialogue<string> {
    const pin = yield* this.enterPin("Enter new PIN");
    if (!pin) throw new Refusal("PIN invalid");
    // The matrix is shuffled again for the second entry, so the digits are compared and not the
    // places.
    if ((yield* this.enterPin("Re-enter new PIN")) !== pin) throw new Refusal("PIN mismatch");
    return pin;
  }

  /** Decrypts the recovery words with the PIN, and asks for it even if it was entered before. */
  private async *openWith(title: string): Dialogue<string> {
    const { words, hasPin } = this.memory;
    if (!words) throw new Refusal("Device not initialized");
    // Without a PIN the words are sealed with an empty text, so the same empty text opens them.
    const pin = hasPin ? yield* this.enterPin(title) : "";
    const opened = unseal(words, Buffer.from(pin));
    if (!opened) throw new Refusal("PIN invalid");
    // From here on open() needs no PIN, until the device is unplugged or wiped.
    this.words = opened.toString();
    return this.words;
  }

  private async *open(): Dialogue<string> {
    return this.words ?? (yield* this.openWith("Enter PIN"));
  }

  /**
   * Asks for the PIN first if the words are still closed, then for the passphrase. An empty
   * passphrase counts as entered, because only undefined leads to the question.
   */
  private async *seed(): Dialogue<Uint8Array> {
    const words = yield* this.open();
    const { usesPassphrase, passphraseOnDevice, typedPassphrase } = this.memory;
    if (usesPassphrase && this.passphrase === undefined) {
      this.display = { lines: ["Enter passphrase"] };
      this.passphrase = passphraseOnDevice
        ? typedPassphrase
        : yield* ask({ case: "passphraseRequest", value: {} }, "passphrase");
    }
    // Each passphrase gives a valid seed of its own, so a mistyped one raises no error but leads
    // to other keys.
    return mnemonicToSeedSync(words, usesPassphrase ? this.passphrase : "");
  }

  // ---- Keys

  /** Returns a function that derives the coin's keys by their paths. */
  private async *keys(coin: ChainParams): Dialogue<(path: readonly number[]) => HDKey> {
    const seed = yield* this.seed();
    const accounts = new Map<number, HDKey>();
    return ([purpose, type, account = 0, ...rest]) => {
      // Only 44'/coin'/account' and paths below it are allowed. A path without an account is
      // refused as well, because the default 0 is not hardened.
      const isAllowed = purpose === HARDENED + 44 && type === HARDENED + coin.HDCoinType && account >= HARDENED;
      if (!isAllowed) throw new Refusal("Forbidden key path");
      // Kept by account, since a transaction may ask for many keys of the same one.
      const key = accounts.get(account) ?? accountKey(seed, coin, account - HARDENED);
      accounts.set(account, key);
      // Walks down from the account: for the rest [1, 5] it derives child 1 and then its child 5.
      // An empty rest returns the account key itself.
      return rest.reduce((parent, index) => parent.deriveChild(index), key);
    };
  }

  private async *showKey({ case: wanted, value }: Extract<Asked, { case: "getAddress" | "getPublicKey" }>): Dialogue {
    const coin = coinOf(value.coin);
    // Forgets the passphrase before the keys are derived, so that seed() asks for it again.
    if (value.newPassphrase) this.passphrase = undefined;
    const key = (yield* this.keys(coin))(value.path);
    const isAddress = wanted === "getAddress";
    const text = isAddress ? addressOf(key, coin) : extendedPublicKey(key);
    if (value.showOnDevice) await this.confirm(text);
    return { case: isAddress ? "address" : "extendedPublicKey", value: text };
  }

  private async *signTransaction(request: SignTransaction): Dialogue {
    const coin = coinOf(request.coin);
    // The whole request is checked before the owner sees anything, and sign() runs only after the
    // last confirmation.
    const { payments, fee, sign } = readTransaction(request, coin, yield* this.keys(coin));
    for (const { atoms, address } of payments) await this.confirm("Confirm sending", asCoins(atoms), "to", address);
    // The sum starts with the fee: payments of 300,000 and 200,000 atoms with a fee of 2,000 give
    // 502,000.
    const total = payments.reduce((sum, { atoms }) => sum + atoms, fee);
    await this.confirm("Really send", asCoins(total), "including a fee of", asCoins(fee));
    return { case: "signedTransaction", value: sign() };
  }

  private async *signMessage({ coin: coinName, path, message }: SignMessage): Dialogue {
    const key = (yield* this.keys(coinOf(coinName)))(path);
    const text = new TextDecoder().decode(message);
    await this.confirm("Sign message?", text);
    return { case: "messageSignature", value: signMessage(text, required(key.privateKey, "private key")) };
  }

  // ---- Settings

  private async *applySettings(settings: ApplySettings): Dialogue {
    // Needs an unlocked device. Each given setting is confirmed and saved by itself, so refusing a
    // later one leaves the earlier ones changed; undefined means that a setting was not given.
    yield* this.open();
    const { label, usePassphrase, passphraseAlwaysOnDevice, homeScreen } = settings;
    const { model } = this.memory;
    if (label !== undefined) {
      // Counted in bytes of UTF-8, not in characters: 17 times "ü" makes 34 bytes and is refused.
      if (Buffer.byteLength(label) > 32) throw new Refusal("Label too long");
      await this.confirm("Change the name to", label);
      this.change({ label });
    }
    if (usePassphrase !== undefined) {
      await this.confirm(usePassphrase ? "Enable passphrase?" : "Disable passphrase?");
      this.change({ usesPassphrase: usePassphrase });
      this.passphrase = undefined;
    }
    if (passphraseAlwaysOnDevice !== undefined) {
      if (model === "1") throw new Refusal("Passphrases can't be entered on this model");
      await this.confirm(
        passphraseAlwaysOnDevice ? "Enter passphrases on the device?" : "Enter passphrases elsewhere?",
      );
      this.change({ passphraseOnDevice: passphraseAlwaysOnDevice });
      this.passphrase = undefined;
    }
    if (homeScreen !== undefined) {
      if (!isHomeScreen(Buffer.from(homeScreen), model)) throw new Refusal("Invalid homescreen");
      await this.confirm("Change the home screen?");
      this.change({ homeScreenSize: homeScreen.length });
    }
    return DONE;
  }

  private async *changePin(remove: boolean): Dialogue {
    const { hasPin } = this.memory;
    await this.confirm(remove ? "Remove the PIN?" : hasPin ? "Change the PIN?" : "Set a PIN?");
    const words = yield* this.openWith("Enter current PIN");
    const pin = remove ? "" : yield* this.newPin();
    // The sealed words and hasPin must change together, because openWith() decides by hasPin
    // whether to ask for the PIN that opens them.
    this.change({ words: sealWords(words, pin), hasPin: !remove });
    return DONE;
  }

  // ---- The seed

  // biome-ignore lint/correctness/useYield: an operation like the others
  private async *wipe(): Dialogue {
    await this.confirm("Wipe the device?", "All data will be lost.");
    this.words = undefined;
    this.passphrase = undefined;
    // The model, the firmware version and the owner's behaviour are not in WIPED and survive. The
    // new id makes it appear as another device.
    this.change({ ...WIPED, id: newId() });
    return DONE;
  }

  private async *keep(
    words: string,
    {
      label,
      pinProtection,
      passphraseProtection,
    }: Pick<ResetDevice, "label" | "pinProtection" | "passphraseProtection">,
  ): Dialogue<void> {
    // Asked before anything is stored, so a mistyped or cancelled PIN leaves the device empty.
    const pin = pinProtection ? yield* this.newPin() : "";
    this.words = words;
    this.change({
      ...WIPED,
      label,
      words: sealWords(words, pin),
      hasPin: pinProtection,
      usesPassphrase: passphraseProtection,
    });
  }

  private async showWords(words: string): Promise<void> {
    const list = words.split(" ");
    for (const [index, word] of list.entries()) await this.confirm(`Word ${index + 1} of ${list.length}`, word);
  }

  private refuseIfInitialized(): void {
    if (this.memory.words) throw new Refusal("Device is already initialized. Use Wipe first.");
  }

  private async *reset(request: ResetDevice): Dialogue {
    this.refuseIfInitialized();
    await this.confirm("Create a new wallet?");
    const words = generateMnemonic(wordlist, request.strength);
    // The words are stored only after the owner has confirmed each of them; a refusal on the way
    // leaves the device uninitialized.
    await this.showWords(words);
    yield* this.keep(words, request);
    return DONE;
  }

  private async *recover(request: RecoverDevice): Dialogue {
    const { wordCount, enforceWordList, dryRun } = request;
    if (!dryRun) this.refuseIfInitialized();
    await this.confirm(dryRun ? "Check the recovery words?" : "Recover the device?");
    // The array has only holes at first, but keys() counts them too and gives the places 0 to
    // wordCount - 1.
    const words: string[] = Array(wordCount);
    // in random order, so that somebody who watches the keyboard does not learn the seed
    for (const place of shuffled([...words.keys()])) {
      this.display = { lines: [`Enter word ${place + 1} of ${wordCount}`] };
      const word = yield* ask({ case: "wordRequest", value: {} }, "word");
      if (enforceWordList && !wordlist.includes(word)) throw new Refusal("Word not found in a wordlist");
      words[place] = word;
    }
    const seed = words.join(" ");
    // Words that are all in the list can still be wrong together: the last one contains a
    // checksum, which also reveals most mix-ups in the order.
    if (enforceWordList && !validateMnemonic(seed, wordlist))
      throw new Refusal("Invalid seed, are words in correct order?");
    // A dry run stores no words. It opens those in the device, which may ask for the PIN, and
    // compares them.
    if (!dryRun) yield* this.keep(seed, request);
    else if ((yield* this.open()) !== seed) throw new Refusal("The seed does not match the one in the device");
    return DONE;
  }

  private async *backUp(): Dialogue {
    const words = yield* this.open();
    if (!this.memory.needsBackup) throw new Refusal("Seed already backed up");
    // a device shows its words only once
    this.change({ needsBackup: false, hasUnfinishedBackup: true });
    // Both flags are saved before the first word appears. If the owner breaks off here, the backup
    // stays marked as unfinished and can't be started again.
    await this.showWords(words);
    this.change({ hasUnfinishedBackup: false });
    return DONE;
  }

  // ---- Firmware

  private async *installFirmware(size: number): Dialogue {
    const pieces: Uint8Array[] = [];
    for (let offset = 0; offset < size; offset += FIRMWARE_PIECE) {
      const length = Math.min(FIRMWARE_PIECE, size - offset);
      pieces.push(yield* ask({ case: "firmwareRequest", value: { offset, length } }, "firmware"));
    }
    // The checksum covers the whole file, so all pieces are collected before it is checked and
    // before the owner is asked.
    const version = readFirmware(Buffer.concat(pieces), this.memory.model);
    await this.confirm("Install firmware?", version.join("."));
    // Saved before the restart, so that the new version and the normal mode are already stored
    // when it happens.
    this.change({ version, isInBootloader: false });
    this.restart();
    return DONE;
  }
}
