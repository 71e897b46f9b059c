/*
 * Draws the form that checks whether a signature belongs to an address and a message. The texts,
 * the check and its result live in useVerifyMessage; the fields only pass edits to it. The result
 * appears at the signature's field, and a valid one also brings up the whole message below the
 * fields. Unlike signing, this needs neither a passphrase nor an own address.
 */
import { useIntl } from "react-intl";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { MessageText } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { FormCard } from "../FormRow/FormCard.tsx";
import styles from "../FormRow/FormRow.module.css";
import { FormRow } from "../FormRow/FormRow.tsx";
import { useVerifyMessage } from "./useVerifyMessage.ts";

/** Verifies the signature of a message by any address. */
export const VerifyMessage = () => {
  const { formatMessage } = useIntl();
  // isSignatureValid has three states: true, false, and undefined while no result fits the current
  // texts. The field below therefore compares with false, since a mere negation would call a
  // signature invalid before it was checked.
  const form = useVerifyMessage();
  // The message is repeated only for a valid signature, so that the user sees all of what was
  // signed and not just the part that fits into the field.
  return (
    <FormCard document="VerifyMessageInfo">
      <FormRow
        id="verifiedAddress"
        label={<T id="securitycenter.verify.field.address.label" m="Address" />}
        placeholder={formatMessage({
          id: "securitycenter.verify.field.address.placeholder",
          defaultMessage: "Enter an address",
        })}
        isTrimmed
        value={form.address}
        onChange={form.setAddress}
        invalid={form.addressError !== undefined}
        invalidMessage={form.addressError}
      />
      <FormRow
        id="verifiedSignature"
        label={<T id="securitycenter.verify.field.signature.label" m="Signature" />}
        placeholder={formatMessage({
          id: "securitycenter.verify.field.signature.placeholder",
          defaultMessage: "Enter your signature",
        })}
        isTrimmed
        value={form.signature}
        onChange={form.setSignature}
        invalid={form.isSignatureValid === false}
        invalidMessage="Invalid Signature"
        showSuccess={form.isSignatureValid}
        successMessage="Valid Signature"
      />
      <FormRow
        id="verifiedMessage"
        label={<T id="securitycenter.verify.field.message.label" m="Message" />}
        placeholder={formatMessage({
          id: "securitycenter.verify.field.message.placeholder",
          defaultMessage: "Enter your message",
        })}
        value={form.message}
        onChange={form.setMessage}
      />
      {form.isSignatureValid && (
        <div className={styles.belowField}>
          <MessageText>{form.message ?? ""}</MessageText>
        </div>
      )}
      <div className={styles.buttonRow}>
        <KeyBlueButton
          disabled={!form.canVerify}
          loading={form.isVerifyingMessage}
          onClick={form.onVerifyMessageAttempt}
        >
          Verify Message
        </KeyBlueButton>
      </div>
    </FormCard>
  );
};
