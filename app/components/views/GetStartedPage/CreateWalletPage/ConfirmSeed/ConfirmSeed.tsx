import { type ReactNode, type RefObject, useRef, useState } from "react";
import { useIntl } from "react-intl";
import * as selectors from "#app/selectors/index.ts";
import type { Seed } from "#app/stateMachines/CreateWalletMachine.ts";
import { useSelector } from "#app/store/react.ts";
import { messages } from "../../messages/index.ts";
import { ConfirmSeedForm } from "./ConfirmSeedForm/ConfirmSeedForm.tsx";
import { getSeedWordsArr, selectedSeedWordsCount, verifySeedWordsArr } from "./seedWords.ts";

/** What a form gets that ends in a wallet from a seed. */
export type SeedFormProps = {
  decodeSeed: (typed: string) => Promise<{ decodedSeed: string }>;
  setSeed: (seed: Seed) => void;
  setError: (error: unknown) => void;
  setPassPhrase: (passPhrase: string) => void;
  onCreateWallet: () => void;
  /** Seed and passphrase are there, and nothing is wrong. */
  isValid: boolean;
  error?: ReactNode;
  sendBack: () => void;
};

type Props = SeedFormProps & { mnemonic: string };

/** Makes sure that the new seed was written down. */
export const ConfirmSeed = ({ mnemonic, decodeSeed, setSeed, setError, ...form }: Props) => {
  const { formatMessage } = useIntl();
  const pageBodyTopRef = useSelector(selectors.pageBodyTopRef) as RefObject<HTMLElement | null> | undefined;
  const [seedWords, setSeedWords] = useState(() => getSeedWordsArr(mnemonic));
  const [topError, setTopError] = useState("");
  const newest = useRef(seedWords);

  const onSeedButtonClick = async (row: number, position: number) => {
    const rows = newest.current.map((word, index) => (index === row ? { ...word, selected: position } : word));
    newest.current = rows;
    setSeedWords(rows);
    setTopError("");
    // the seed counts for the words on the screen only
    setSeed([]);
    if (selectedSeedWordsCount(rows) < rows.length) {
      setError(formatMessage(messages.confirmSeedEnterAllWordsError));
      return;
    }
    setError("");
    if (!verifySeedWordsArr(mnemonic, rows)) {
      setTopError(formatMessage(messages.confirmSeedWrongWordError));
      pageBodyTopRef?.current?.scrollIntoView();
      return;
    }
    const decoded = await decodeSeed(mnemonic).catch((error) => ({ error }));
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
