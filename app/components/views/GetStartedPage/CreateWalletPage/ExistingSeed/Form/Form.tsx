/*
 * Draws the restore form: a switch between word and hexadecimal entry, the warnings and errors,
 * the passphrase and the create button. All state lives in the parent; the form passes edits and
 * pasted text up and shows what comes back. While the word entries are shown, a middle click
 * anywhere in the window pastes as well, with the text read through the wallet bridge instead of a
 * paste event.
 */
import { type ClipboardEvent, useEffect, useEffectEvent } from "react";
import { wallet } from "#app/bridge.ts";
import { TextToggle } from "#app/components/buttons/index.ts";
import { SeedHexEntry } from "#app/components/inputs/SeedHexEntry/SeedHexEntry.tsx";
import { CreatePassPhrase } from "#app/components/shared/CreatePassPhrase/index.ts";
import { Documentation } from "#app/components/shared/index.ts";
import { HEX, WORDS } from "#app/constants/quelmont.ts";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { BackButton } from "../../../helpers/index.ts";
import { ConfirmSeedMsg, CreateWalletMsg, GoBackMsg } from "../../../messages/index.ts";
import {
  ButtonsBar,
  Container,
  Section,
  SeedArea,
  SeedError,
  type SeedFormProps,
  SeedWord,
  type ShownSeedWord,
  TitleWrapper,
} from "../../helpers/index.ts";
import styles from "./Form.module.css";

type Props = Pick<SeedFormProps, "setPassPhrase" | "onCreateWallet" | "isValid" | "error" | "sendBack"> & {
  seedType: typeof WORDS | typeof HEX;
  /**
   * Each entry carries its own `index`, which serves as its React key and tells `onChangeSeedWord`
   * which word to replace.
   */
  seedWords: readonly ShownSeedWord[];
  hexSeed?: string;
  /**
   * This and the next two flags are independent of `error`, so a warning and an error can be on
   * the screen together.
   */
  showPasteWarning: boolean;
  showPasteError: boolean;
  showHexWarning: boolean;
  /**
   * Gets the entry as it was drawn, together with the new word.
   */
  onChangeSeedWord: (entry: ShownSeedWord, word: string) => void;
  onChangeHexSeed: (typed: string) => void;
  handleOnPaste: (event: ClipboardEvent) => void;
  /**
   * True if the text held a complete seed; the middle click needs this to decide whether to take
   * the focus away.
   */
  pasteFromClipboard: (text: string) => boolean;
  /**
   * "left" stands for the words and "right" for hexadecimal, so the order of the texts on the
   * toggle must match the parent's mapping.
   */
  handleToggle: (side: "left" | "right") => void;
};

const MIDDLE_BUTTON = 1;

/** Handles a middle click while words can be entered: it pastes the whole seed. */
const useMiddleButton = (pasteFromClipboard: (text: string) => boolean) => {
  // An effect event sees the `pasteFromClipboard` of the latest render, although the listener
  // below is registered only once. A plain closure would go on using the words and the entry type
  // of the first render.
  const onPress = useEffectEvent((event: MouseEvent) => {
    if (event.button !== MIDDLE_BUTTON) return;
    // Comes before the paste, so the browser's own action for the middle button is suppressed even
    // if the clipboard holds no seed.
    event.preventDefault();
    const isPasted = pasteFromClipboard(wallet.readFromClipboard());
    // closes an open list of words
    if (isPasted && document.activeElement instanceof HTMLElement) document.activeElement.blur();
  });
  // Listens on the window, so the pointer need not be over an entry. The same function object must
  // be passed on removal, or the listener would outlive the entries.
  useEffect(() => {
    const listen = (event: MouseEvent) => onPress(event);
    window.addEventListener("mousedown", listen);
    return () => window.removeEventListener("mousedown", listen);
  }, []);
};

/**
 * Being a component of its own ties the window listener to the word entries: switching to
 * hexadecimal unmounts it, and a middle click no longer pastes words.
 */
const WordEntries = (props: Pick<Props, "seedWords" | "onChangeSeedWord" | "handleOnPaste" | "pasteFromClipboard">) => {
  useMiddleButton(props.pasteFromClipboard);
  return (
    <SeedArea>
      {props.seedWords.map((seedWord) => (
        <SeedWord
          key={seedWord.index}
          seedWord={seedWord}
          onChangeSeedWord={props.onChangeSeedWord}
          onPaste={props.handleOnPaste}
          autoFocus={seedWord.index === 0}
        />
      ))}
    </SeedArea>
  );
};

/**
 * The label points to an input only in hexadecimal mode, since the words have no single input to
 * name. As in `ConfirmSeedForm`, submitting the passphrase calls `onCreateWallet` without regard
 * to `isValid`, which only disables the button.
 */
export const ExistingSeedForm = ({ seedType, hexSeed, error, sendBack, ...props }: Props) => (
  <Container>
    <TitleWrapper title={<T id="createWallet.restore.title" m="Restore existing wallet" />}>
      <div className={styles.backButtonWrapper}>
        <TextToggle leftText={WORDS} rightText={HEX} activeButton="left" toggleAction={props.handleToggle} />
        <Tooltip content={<GoBackMsg />}>
          <BackButton onClick={sendBack} />
        </Tooltip>
      </div>
    </TitleWrapper>
    <Section className={styles.seed}>
      <label className={styles.confirmSeedLabel} htmlFor={seedType === HEX ? "seedHexInput" : undefined}>
        <ConfirmSeedMsg />
      </label>
      {seedType === WORDS ? (
        <WordEntries {...props} />
      ) : (
        <SeedArea className={classNames(styles.hex)}>
          <SeedHexEntry id="seedHexInput" autoFocus seed={hexSeed} onChange={props.onChangeHexSeed} />
        </SeedArea>
      )}
    </Section>
    {props.showPasteError && (
      <SeedError>
        <T id="confirmSeed.warnings.pasteExistingError" m="* Please paste a valid 33 word seed." />
      </SeedError>
    )}
    {props.showPasteWarning && (
      <SeedError>
        <T
          id="confirmSeed.warnings.pasteExistingSeed"
          m="*Please make sure you also have a physical, written down copy of your seed."
        />
      </SeedError>
    )}
    {props.showHexWarning && (
      <SeedError>
        <T
          id="confirmSeed.errors.hexNot32Bytes"
          m="Error: seed is not 32 bytes, such comes from a non-supported software and may have unintended consequences."
        />
      </SeedError>
    )}
    {error && <SeedError>{error}</SeedError>}
    <div className={styles.passphraseContainer}>
      <Documentation name="PassphraseInfo" className={styles.passphraseInfo} />
      <CreatePassPhrase onChange={props.setPassPhrase} onSubmit={props.onCreateWallet} />
    </div>
    <ButtonsBar
      staysInView
      disabled={!props.isValid}
      message={<CreateWalletMsg />}
      onClick={props.onCreateWallet}
      onBackClick={sendBack}
    />
  </Container>
);
