/*
 * Takes a seed as words or as hexadecimal text and reports the decoded seed, or an error, to the
 * parent. Typing, pasting and switching between the entries all end in `decode` or `reject`, which
 * first discard the old seed, so the parent never keeps one that belongs to an earlier text.
 * `newest` holds the text whose answer is still wanted. Both entries keep their contents while
 * hidden, but only the visible one supplies the seed.
 */
import { type ClipboardEvent, type ReactNode, useRef, useState } from "react";
import { HEX, WORDS } from "#app/constants/quelmont.ts";
import { plainMessage } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";
import { WalletClosed } from "#app/store/index.ts";
import type { SeedFormProps } from "../helpers/index.ts";
import { ExistingSeedForm } from "./Form/Form.tsx";
import {
  type ExistingSeedWord,
  faultOf,
  getEmptySeedWords,
  isHexSeed,
  isSeedFault,
  seedTextOf,
  wordsInText,
} from "./seedReading.ts";

/** The usual length of a seed in hexadecimal; the form shows a warning for others. */
const USUAL_HEX_LENGTH = 64;

const seedError = <T id="existingSeed.errors.seedError" m="Error: seed is not valid." />;

/** The seed may be valid, but the daemon failed. */
const daemonError = (error: unknown) => (
  <T
    id="existingSeed.errors.daemonError"
    m="The wallet daemon could not check the seed: {error}"
    values={{ error: plainMessage(error) }}
  />
);

/** A form for an existing wallet's seed, as words or in hexadecimal. */
export const ExistingSeed = ({ decodeSeed, setSeed, setError, ...form }: SeedFormProps) => {
  const [seedType, setSeedType] = useState<typeof WORDS | typeof HEX>(WORDS);
  const [seedWords, setSeedWords] = useState(getEmptySeedWords);
  const [hexSeed, setHexSeed] = useState<string>();
  const [showPasteWarning, setShowPasteWarning] = useState(false);
  const [showPasteError, setShowPasteError] = useState(false);
  const [showHexWarning, setShowHexWarning] = useState(false);
  // A ref, because a pending request must see the latest text and not the one from the render in
  // which it started.
  const newest = useRef("");

  /** Discards the decoded seed, and requests a new one; the answer is ignored if the text has changed since. */
  const decode = async (text: string, onFault: (error: unknown) => void) => {
    // Must be set before the request starts, since the answer is compared with it.
    newest.current = text;
    setSeed([]);
    try {
      const { decodedSeed } = await decodeSeed(text);
      if (newest.current !== text) return;
      setSeed(decodedSeed);
      setError("");
    } catch (error) {
      // A failure for an outdated text is dropped like an outdated answer, and so is one caused by
      // the closing of the wallet.
      if (newest.current === text && !(error instanceof WalletClosed)) onFault(error);
    }
  };

  /** Cancels the pending request: its answer will be ignored. */
  const reject = (error: ReactNode) => {
    newest.current = "";
    setSeed([]);
    setError(error);
  };

  // Stores the words at once and marks faults when the answer comes. The callback may safely write
  // `words` back, because `decode` calls it only while their text is still the newest.
  const decodeWords = (words: ExistingSeedWord[]) => {
    setSeedWords(words);
    return decode(seedTextOf(words), (error) => {
      // errors about an unfinished seed are not shown
      if (!isSeedFault(error)) return setError(words.every(({ word }) => word) ? daemonError(error) : "");
      const { position, isMismatch } = faultOf(error, words);
      if (position === undefined) {
        setSeedWords(words.map((entry) => ({ ...entry, error: false })));
        return setError(isMismatch ? seedError : "");
      }
      // `position` counts from 0 over all entries, empty ones included: 19 marks the twentieth
      // entry and is shown as 20.
      setSeedWords(words.map((entry) => (entry.index === position ? { ...entry, error: true } : entry)));
      setError(
        <T
          id="existingSeed.errors.positionError"
          m="Error: word on position {position} is not valid."
          values={{ position: position + 1 }}
        />,
      );
    });
  };

  const onChangeSeedWord = ({ index }: Pick<ExistingSeedWord, "index">, word: string) => {
    // An unchanged word sends no new request and keeps its error mark.
    if (word === seedWords[index]?.word) return;
    void decodeWords(seedWords.map((entry) => (entry.index === index ? { word, index, error: false } : entry)));
  };

  const decodeHex = (text: string) => {
    const isValid = isHexSeed(text);
    // 32 or 128 digits are accepted with a warning; 64 give none.
    setShowHexWarning(isValid && text.length !== USUAL_HEX_LENGTH);
    if (isValid) return void decode(text, (error) => setError(isSeedFault(error) ? seedError : daemonError(error)));
    reject(
      <T
        id="confirmSeed.errors.invalidHexSeed"
        m="Invalid hex seed. Hex seeds need to be between 32 and 128 characters long."
      />,
    );
  };

  const onChangeHexSeed = (typed: string) => {
    const text = typed.trim();
    // Compares the trimmed text, so a space added at the end does not discard the decoded seed.
    if (text === hexSeed) return;
    setHexSeed(text);
    setShowPasteWarning(false);
    setShowPasteError(false);
    decodeHex(text);
  };

  /** The wallet is created from the visible entry, so the other one's seed is discarded. */
  const showEntry = (type: typeof seedType) => {
    if (type === seedType) return;
    setSeedType(type);
    setShowPasteWarning(false);
    setShowPasteError(false);
    setShowHexWarning(false);
    // The seed was discarded when this entry was hidden, so its kept text has to be decoded again.
    if (type === HEX && hexSeed) decodeHex(hexSeed);
    else if (type === WORDS && seedWords.some(({ word }) => word)) void decodeWords(seedWords);
    else reject("");
  };

  /** Returns whether the text contained a seed. */
  const pasteFromClipboard = (text: string): boolean => {
    // If no seed is found, the entered words and their decoded seed stay as they are, and only the
    // paste error appears.
    const words = wordsInText(text);
    setShowPasteWarning(Boolean(words));
    setShowPasteError(!words);
    setShowHexWarning(false);
    if (words) void decodeWords(words);
    return Boolean(words);
  };

  return (
    <ExistingSeedForm
      {...form}
      {...{ seedType, seedWords, hexSeed, showPasteWarning, showPasteError, showHexWarning }}
      {...{ onChangeSeedWord, onChangeHexSeed, pasteFromClipboard }}
      handleToggle={(side) => showEntry(side === "left" ? WORDS : HEX)}
      handleOnPaste={(event: ClipboardEvent) => {
        // Keeps the browser from also inserting the whole text into the single entry that has the
        // focus.
        event.preventDefault();
        pasteFromClipboard(event.clipboardData.getData("text"));
      }}
    />
  );
};
