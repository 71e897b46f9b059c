/*
 * Lists the words of the mnemonic in order, with a button for copying them and the ways on and
 * back. The copy button copies nothing itself: it opens the confirmation, whose submit callback
 * comes from the parent.
 */
import { SeedCopyConfirmModal } from "#app/components/modals/SeedCopyConfirmModal/SeedCopyConfirmModal.tsx";
import { Documentation } from "#app/components/shared/index.ts";
import { Icon, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { BackButton } from "../../../helpers/index.ts";
import { CreateNewWalletTitle, GoBackMsg } from "../../../messages/index.ts";
import { ButtonsBar, Container, Section, SeedArea, SeedWord, TitleWrapper } from "../../helpers/index.ts";
import styles from "./Form.module.css";

/**
 * `sendBack` is more than navigation here: `CreateWalletPage` passes `cancelWalletCreation`, which
 * cancels the creation before it returns to the list of wallets.
 */
export type CopySeedProps = { mnemonic: string; sendContinue: () => void; sendBack: () => void };

type Props = CopySeedProps & {
  showCopySeedConfirm: boolean;
  /**
   * Serves both to open the dialog, from the copy button, and to close it on cancel, so it must
   * flip the current value.
   */
  toggleCopySeedConfirm: () => void;
  onSubmitCopySeedConfirm: () => void;
};

/**
 * The words are split at single spaces, as in `getSeedWordsArr`, so both screens agree on the
 * number and order of words.
 */
export const CopySeedPage = ({ mnemonic, sendContinue, sendBack, ...confirm }: Props) => (
  <Container>
    <TitleWrapper title={<CreateNewWalletTitle />}>
      <Tooltip content={<GoBackMsg />}>
        <BackButton onClick={sendBack} />
      </Tooltip>
    </TitleWrapper>
    <Section>
      <Documentation name="WalletCreationWarning" className={styles.warning} />
      <SeedArea className={styles.seedArea}>
        {mnemonic.split(" ").map((word, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a word may occur twice, and none ever moves
          <SeedWord key={index} seedWord={{ word, index, show: true }} />
        ))}
        <button type="button" className={styles.copy} onClick={confirm.toggleCopySeedConfirm}>
          <Icon type="copyToClipboard" width={16} />
          <T id="createWallet.copy" m="Copy seed words to clipboard" />
        </button>
      </SeedArea>
    </Section>
    <ButtonsBar
      message={<T id="createWallet.continueBtn" m="Continue" />}
      onClick={sendContinue}
      onBackClick={sendBack}
    />
    <SeedCopyConfirmModal
      show={confirm.showCopySeedConfirm}
      onSubmit={confirm.onSubmitCopySeedConfirm}
      onCancelModal={confirm.toggleCopySeedConfirm}
    />
  </Container>
);
