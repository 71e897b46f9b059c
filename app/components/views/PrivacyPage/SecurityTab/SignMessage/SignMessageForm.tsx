/*
 * Draws the form that signs a message with an address of the wallet. It keeps no state: texts,
 * errors and commands come from useSignMessage through the parent, and each edit goes back through
 * the setters. With a Trezor, a plain button starts the signing; otherwise a dialog shows the
 * whole message and asks for the passphrase first.
 */
import { useIntl } from "react-intl";
import { KeyBlueButton, PassphraseModalButton } from "#app/components/buttons/index.ts";
import { MessageText, WatchOnlyWarnNotification } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { FormCard } from "../FormRow/FormCard.tsx";
import styles from "../FormRow/FormRow.module.css";
import { FormRow } from "../FormRow/FormRow.tsx";
import type { useSignMessage } from "./useSignMessage.ts";

/**
 * Takes the hook's result as props, because a second call of the hook here would have its own
 * address and message, apart from those of the signature that the parent shows.
 */
export const SignMessageForm = (form: ReturnType<typeof useSignMessage>) => {
  const { formatMessage } = useIntl();
  const { isSignMessageDisabled, isSigningMessage } = form;
  // isSignMessageDisabled also locks the fields and activates the warning around them. If only
  // canSign is false, as for a foreign address, an empty message or a ticket's vote, the fields
  // stay editable so that the user can correct them.
  const isDisabled = isSignMessageDisabled || !form.canSign;
  return (
    <FormCard document="SignMessageInfo">
      <WatchOnlyWarnNotification isActive={isSignMessageDisabled}>
        <FormRow
          id="signedAddress"
          label={<T id="securitycenter.signMessage.field.address.label" m="Address" />}
          placeholder={formatMessage({
            id: "securitycenter.signMessage.field.address.placeholder",
            defaultMessage: "Enter an address",
          })}
          isTrimmed
          value={form.address}
          onChange={form.setAddress}
          disabled={isSignMessageDisabled}
          invalid={form.addressError !== undefined}
          invalidMessage={form.addressError}
        />
      </WatchOnlyWarnNotification>
      <WatchOnlyWarnNotification isActive={isSignMessageDisabled}>
        <FormRow
          id="signedMessage"
          label={<T id="securitycenter.signMessage.field.message.label" m="Message" />}
          placeholder={formatMessage({
            id: "securitycenter.signMessage.field.message.placeholder",
            defaultMessage: "Enter your message",
          })}
          value={form.message}
          onChange={form.setMessage}
          disabled={isSignMessageDisabled}
          invalid={form.isTicketVote}
          invalidMessage={
            <T
              id="securitycenter.signMessage.ticketVote"
              m="With this signature, others could vote with your ticket. To prove that an address is yours, sign a sentence."
            />
          }
        />
      </WatchOnlyWarnNotification>
      <div className={styles.buttonRow}>
        {form.isTrezor ? (
          <KeyBlueButton disabled={isDisabled} loading={isSigningMessage} onClick={form.onSignMessageAttemptTrezor}>
            Sign Message
          </KeyBlueButton>
        ) : (
          <PassphraseModalButton
            modalTitle={<T id="securitycenter.signMessageModal" m="Sign Message" />}
            modalDescription={<MessageText>{form.message ?? ""}</MessageText>}
            buttonLabel={<T id="securitycenter.signMessageBtn" m="Sign Message" />}
            disabled={isDisabled}
            loading={isSigningMessage}
            // the dialog can't be submitted without a passphrase
            onSubmit={(passphrase) => form.onSignMessageAttempt(passphrase ?? "")}
          />
        )}
      </div>
    </FormCard>
  );
};
