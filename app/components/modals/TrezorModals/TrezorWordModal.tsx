/*
 * Collects the recovery word that the connected device currently asks for and hands it to the
 * owner. The owner's waitingForWord decides which of two selects is drawn: a searchable one while
 * a word is awaited, a disabled one otherwise. A chosen suggestion stays in local state until the
 * button or the enter key runs submit, which clears it and passes its text to onSubmitWord.
 */
import { type KeyboardEvent, useState } from "react";
import { useIntl } from "react-intl";
import { Select } from "#app/components/inputs/index.ts";
import { ButtonsToolbar } from "#app/components/shared/index.ts";
import { WORD_LIST } from "#app/constants/trezor.ts";
import type { Trezor } from "#app/hooks/useTrezor.ts";
import { T } from "#app/i18n/T.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./TrezorModals.module.css";

type Props = Pick<Trezor, "waitingForWord" | "onSubmitWord"> & { onCancelModal: () => void };

type Word = { value: string; label: string };

const words: readonly Word[] = WORD_LIST.map((word) => ({ value: word, label: word }));
const MOST_SUGGESTIONS = 5;

/**
 * Matches the beginning of the words and ignores the case of the typed text, so "AB" finds words
 * that start with "ab". An empty text matches the whole list, so the first five words are then
 * suggested.
 */
const getSeedWords = (typed: string, answer: (found: Word[]) => void): void => {
  const beginning = typed.toLowerCase();
  answer(words.filter(({ value }) => value.startsWith(beginning)).slice(0, MOST_SUGGESTIONS));
};

/** Asks for one recovery word at a time, in the device's order. */
export const TrezorWordModal = ({ waitingForWord, onSubmitWord, onCancelModal }: Props) => {
  const { formatMessage } = useIntl();
  const [chosen, setChosen] = useState<Word | null>(null);
  const submit = () => {
    // The enter key does not go through the button and its disabled state, so the same conditions
    // are checked here.
    if (!chosen || !waitingForWord) return;
    // Cleared before the word is passed on, so a second press of the enter key cannot send the
    // same word for the next request.
    setChosen(null);
    onSubmitWord(chosen.value);
  };
  // in the open list, the enter key chooses a word
  const onKeyDown = ({ key, defaultPrevented }: KeyboardEvent) => {
    // The toolbar lies outside the element with this handler, so the enter key on a button does
    // not submit a second time here.
    if (key === "Enter" && !defaultPrevented) submit();
  };
  // The two selects have different keys, so React mounts a new one whenever waitingForWord
  // switches. Text typed for the previous word is dropped, and autoFocus takes effect again.
  return (
    <Modal className={styles.wordModal} onCancelModal={onCancelModal}>
      <ModalTitle className={styles.title}>
        <T id="trezor.wordModal.title" m="Type the requested word" />
      </ModalTitle>
      <p id="trezorWordDescription">
        <T id="trezor.wordModal.description" m="Type the word requested in the trezor device." />
      </p>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it handles the enter key for its field */}
      <div className={styles.wordSelect} onKeyDown={onKeyDown}>
        {waitingForWord ? (
          <Select
            key="asked"
            autoFocus
            isAsync
            isSearchable
            defaultOptions
            loadOptions={getSeedWords}
            ariaLabelledBy="trezorWordDescription"
            placeholder={formatMessage({
              id: "trezor.wordModal.selectPlaceholder",
              defaultMessage: "Start typing word...",
            })}
            value={chosen}
            onChange={setChosen}
          />
        ) : (
          <Select
            key="loading"
            isDisabled
            ariaLabelledBy="trezorWordDescription"
            placeholder={formatMessage({
              id: "trezor.wordModal.selectPlaceholderLoading",
              defaultMessage: "loading...",
            })}
          />
        )}
      </div>
      <ButtonsToolbar
        className={styles.buttons}
        isValid={Boolean(chosen)}
        loading={!waitingForWord}
        onSubmit={submit}
        onCancelModal={onCancelModal}
      />
    </Modal>
  );
};
