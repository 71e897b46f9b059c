/*
 * Lays out the check of the new seed: the rows of candidates, the passphrase and the button that
 * creates the wallet. It holds no state; choices and passphrase go to the callbacks, and the
 * results return as props. `topError` appears above the rows and `error` below them, and an empty
 * string hides either one.
 */
import { CreatePassPhrase } from "#app/components/shared/CreatePassPhrase/index.ts";
import { Documentation } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Title } from "../../../helpers/index.ts";
import { BackMsg, CreateWalletMsg } from "../../../messages/index.ts";
import { ButtonsBar, SeedError, type SeedFormProps } from "../../helpers/index.ts";
import styles from "./ConfirmSeedForm.module.css";
import { SeedWordRow } from "./SeedWordRow/SeedWordRow.tsx";
import type { ConfirmSeedRow } from "./SeedWordRow/seedWords.ts";

type Props = Pick<SeedFormProps, "setPassPhrase" | "onCreateWallet" | "isValid" | "error" | "sendBack"> & {
  seedWords: readonly ConfirmSeedRow[];
  /** Shown only once all words were chosen. */
  topError: string;
  /**
   * Passed to each row as `showError`: a wrong word is not marked until the last row has a choice,
   * and from then on each new choice is marked at once.
   */
  allWordsHaveBeenSelected: boolean;
  /**
   * Both numbers count from 0: the row in `seedWords`, and the candidate within its `wordsToShow`.
   */
  onSeedButtonClick: (row: number, position: number) => void;
};

/**
 * `isValid` disables only the button. Submitting the passphrase also calls `onCreateWallet`, so
 * that callback has to check validity itself, as the one in `CreateWalletPage` does.
 */
export const ConfirmSeedForm = ({
  seedWords,
  topError,
  allWordsHaveBeenSelected,
  onSeedButtonClick,
  error,
  setPassPhrase,
  onCreateWallet,
  isValid,
  sendBack,
}: Props) => (
  <div className={styles.container}>
    <Title className={styles.title}>
      <T id="confirmSeed.title" m="Seed phrase verification" />
    </Title>
    <p className={styles.desc}>
      <T
        id="confirmSeed.desc"
        m="Each field contains only one correct word. Please, confirm your seed by selecting the correct word in each row."
      />
    </p>
    {topError && <SeedError>{topError}</SeedError>}
    {seedWords.map((row, index) => (
      <SeedWordRow
        // biome-ignore lint/suspicious/noArrayIndexKey: a word may occur twice, and none ever moves
        key={index}
        {...row}
        index={index}
        showError={allWordsHaveBeenSelected}
        onSeedButtonClick={onSeedButtonClick}
      />
    ))}
    {error && <SeedError>{error}</SeedError>}
    <Documentation name="PassphraseInfo" className={styles.passphraseInfo} />
    <CreatePassPhrase onChange={setPassPhrase} onSubmit={onCreateWallet} />
    <ButtonsBar
      staysInView
      disabled={!isValid}
      message={<CreateWalletMsg />}
      onClick={onCreateWallet}
      backMessage={<BackMsg />}
      onBackClick={sendBack}
    />
  </div>
);
