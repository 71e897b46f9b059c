/*
 * Turns the mnemonic into rows of candidate words and follows the user's choices. Each click drops
 * the decoded seed, then checks that all rows have a choice, then that the choices spell the
 * mnemonic, and only then asks for the seed to be decoded. An incomplete choice is reported
 * through `setError`, a wrong one through `topError`.
 */
import { useRef, useState } from "react";
import { useIntl } from "react-intl";
import { messages } from "../../messages/index.ts";
import type { SeedFormProps } from "../helpers/index.ts";
import { ConfirmSeedForm } from "./ConfirmSeedForm/ConfirmSeedForm.tsx";
import {
  getSeedWordsArr,
  selectedSeedWordsCount,
  verifySeedWordsArr,
} from "./ConfirmSeedForm/SeedWordRow/seedWords.ts";

type Props = SeedFormProps & {
  mnemonic: string;
  /** Scrolls to the errors. */
  showTop: () => void;
};

/** Checks that the user has written the new seed down. */
export const ConfirmSeed = ({ mnemonic, showTop, decodeSeed, setSeed, setError, ...form }: Props) => {
  const { formatMessage } = useIntl();
  // The initializer runs once per mount; drawing the candidates again would reshuffle the buttons
  // while the user is choosing.
  const [seedWords, setSeedWords] = useState(() => getSeedWordsArr(mnemonic));
  const [topError, setTopError] = useState("");
  const newest = useRef(seedWords);

  const onSeedButtonClick = async (row: number, position: number) => {
    // Starts from the ref, not from `seedWords`, so that a second click before the next render
    // keeps the first one's choice.
    const rows = newest.current.map((word, index) => (index === row ? { ...word, selected: position } : word));
    newest.current = rows;
    setSeedWords(rows);
    setTopError("");
    // the decoded seed is valid only for the current words
    setSeed([]);
    if (selectedSeedWordsCount(rows) < rows.length) {
      setError(formatMessage(messages.confirmSeedEnterAllWordsError));
      return;
    }
    setError("");
    if (!verifySeedWordsArr(mnemonic, rows)) {
      setTopError(formatMessage(messages.confirmSeedWrongWordError));
      showTop();
      return;
    }
    const decoded = await decodeSeed(mnemonic).catch((error) => ({ error }));
    // Every click stores a new array, so a different one here means that the choice changed during
    // decoding and this answer is out of date.
    if (newest.current !== rows) return;
    if ("error" in decoded) setError(String(decoded.error));
    else setSeed(decoded.decodedSeed);
  };

  return (
    <ConfirmSeedForm
      {...form}
      seedWords={seedWords}
      topError={topError}
      allWordsHaveBeenSelected={selectedSeedWordsCount(seedWords) === seedWords.length}
      onSeedButtonClick={onSeedButtonClick}
    />
  );
};
