import { type ClipboardEvent, useRef, useState } from "react";
import { HEX, WORDS } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { WalletClosed } from "#app/store/index.ts";
import type { SeedFormProps } from "../helpers/index.ts";
import { ExistingSeedForm } from "./Form/Form.tsx";
import {
  type ExistingSeedWord,
  faultOf,
  getEmptySeedWords,
  isHexSeed,
  seedTextOf,
  wordsInText,
} from "./seedReading.ts";

/** In hexadecimal: what the maker's own software makes. */
const USUAL_HEX_LENGTH = 64;

const seedError = <T id="existingSeed.errors.seedError" m="Error: seed is not valid." />;

/** Takes the seed of a wallet that there was before, as words or in hexadecimal. */
export const ExistingSeed = ({ decodeSeed, setSeed, setError, ...form }: SeedFormProps) => {
  const [seedType, setSeedType] = useState<typeof WORDS | typeof HEX>(WORDS);
  const [seedWords, setSeedWords] = useState(getEmptySeedWords);
  const [hexSeed, setHexSeed] = useState<string>();
  const [showPasteWarning, setShowPasteWarning] = useState(false);
  const [showPasteError, setShowPasteError] = useState(false);
  const [showHexWarning, setShowHexWarning] = useState(false);
  const newest = useRef("");

  /** Whatever was decoded before counts no more; the answer counts if nothing was typed since. */
  const decode = async (text: string, onFault: (error: unknown) => void) => {
    newest.current = text;
    setSeed([]);
    try {
      const { decodedSeed } = await decodeSeed(text);
      if (newest.current !== text) return;
      setSeed(decodedSeed);
      setError("");
    } catch (error) {
      if (newest.current === text && !(error instanceof WalletClosed)) onFault(error);
    }
  };

  const decodeWords = (words: ExistingSeedWord[]) => {
    setSeedWords(words);
    return decode(seedTextOf(words), (error) => {
      const { position, isMismatch } = faultOf(error, words);
      if (position === undefined) {
        setSeedWords(words.map((entry) => ({ ...entry, error: false })));
        return setError(isMismatch ? seedError : "");
      }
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
    if (word === seedWords[index]?.word) return;
    void decodeWords(seedWords.map((entry) => (entry.index === index ? { word, index, error: false } : entry)));
  };

  const onChangeHexSeed = (typed: string) => {
    const text = typed.trim();
    if (text === hexSeed) return;
    setHexSeed(text);
    setShowPasteWarning(false);
    setShowPasteError(false);
    const isValid = isHexSeed(text);
    setShowHexWarning(isValid && text.length !== USUAL_HEX_LENGTH);
    if (isValid) return void decode(text, () => setError(seedError));
    newest.current = text;
    setSeed([]);
    setError(
      <T
        id="confirmSeed.errors.invalidHexSeed"
        m="Invalid hex seed. Hex seeds need to be between 32 and 128 characters long."
      />,
    );
  };

  /** Answers whether the text held a seed. */
  const pasteFromClipboard = (text: string): boolean => {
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
      handleToggle={(side) => setSeedType(side === "left" ? WORDS : HEX)}
      handleOnPaste={(event: ClipboardEvent) => {
        event.preventDefault();
        pasteFromClipboard(event.clipboardData.getData("text"));
      }}
    />
  );
};
