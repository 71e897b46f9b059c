/*
 * Extends PassphraseModal with a new passphrase, its confirmation and, if an exchange is active
 * and has an account, the app password for it. The three entries share one state object: field
 * writes it, errorOf judges it, and submitting reads and then resets it. The current passphrase is
 * not part of that state; it arrives as the argument of PassphraseModal's onSubmit. The outer
 * component mounts the inner one only while shown, so closing the dialog discards the entries.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { PasswordInput } from "#app/components/inputs/PasswordInput/PasswordInput.tsx";
import { ShowError } from "#app/components/shared/ShowError/ShowError.tsx";
import { T } from "#app/i18n/T.tsx";
import { dexAccount, dexActive } from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { PassphraseModal, type PassphraseModalProps } from "../PassphraseModal/PassphraseModal.tsx";
import styles from "./ChangePassphraseModal.module.css";

/**
 * dexAppPassword is null if its field was not shown or not edited, and an empty string if it was
 * edited and then cleared.
 */
export type PassphraseChange = { newPassphrase: string; priv: true; dexAppPassword: string | null };

/**
 * parentIsValid and children are left out because this dialog sets them itself, and onSubmit
 * because it gets a second argument here.
 */
export type ChangePassphraseModalProps = Omit<PassphraseModalProps, "onSubmit" | "parentIsValid" | "children"> & {
  onSubmit: (passphrase: string | null, change: PassphraseChange) => unknown;
};

/**
 * Null means not edited yet, an empty string means edited and cleared. The error messages depend
 * on this difference.
 */
type Typed = { newPassphrase: string | null; confirmPrivPass: string | null; dexAppPassword: string | null };
const untouched: Typed = { newPassphrase: null, confirmPrivPass: null, dexAppPassword: null };

/** Errors are shown once both fields were edited. */
const errorOf = ({ newPassphrase, confirmPrivPass }: Typed) => {
  // With abc typed above and the confirmation still null, no error appears. Once the confirmation
  // is ab, the comparison below reports the mismatch.
  if (newPassphrase === null || confirmPrivPass === null) return undefined;
  if (!newPassphrase) return <T id="error.empty.fields" m="Fill all fields." />;
  if (newPassphrase !== confirmPrivPass) return <T id="error.not.same.pass" m="Passwords does not match." />;
};

const OpenChangePassphraseModal = ({ onSubmit, ...props }: ChangePassphraseModalProps) => {
  const { formatMessage } = useIntl();
  const [typed, setTyped] = useState(untouched);
  const isExchangeOnWallet = useSelector((state) => Boolean(dexActive(state) && dexAccount(state)));
  const { newPassphrase, confirmPrivPass, dexAppPassword } = typed;

  const field = (name: keyof Typed) => ({
    required: true,
    newBiggerFontStyle: true,
    value: typed[name],
    // Copies the other two entries, since setTyped replaces the whole object.
    onChange: ({ target }: { target: { value: string } }) => setTyped({ ...typed, [name]: target.value }),
  });
  return (
    <PassphraseModal
      {...props}
      parentIsValid={Boolean(newPassphrase) && newPassphrase === confirmPrivPass}
      onSubmit={(passphrase) => {
        // The entries are passed as arguments before the reset, so onSubmit gets the typed values.
        // Its result is not awaited: if it returns a promise, the fields are emptied while that is
        // still pending.
        try {
          onSubmit(passphrase, { newPassphrase: newPassphrase ?? "", priv: true, dexAppPassword });
        } finally {
          // Runs even if onSubmit throws, so the passphrases do not stay in the state after a
          // failed attempt.
          setTyped(untouched);
        }
      }}
    >
      <PasswordInput
        id="newPassphraseInput"
        label={<T id="changePassModal.newPassphrase" m="New Private Passphrase" />}
        placeholder={formatMessage({
          id: "changePassModal.newPassphrasePlaceholder",
          defaultMessage: "Write your New Private Passphrase",
        })}
        showErrors={newPassphrase === ""}
        {...field("newPassphrase")}
      />
      <PasswordInput
        id="confirmPrivPassInput"
        label={<T id="changePassModal.confirm" m="Confirm" />}
        placeholder={formatMessage({
          id: "changePassModal.confirmPassphrasePlaceholder",
          defaultMessage: "Confirm your Private Passphrase",
        })}
        showErrors={confirmPrivPass === ""}
        {...field("confirmPrivPass")}
      />
      {isExchangeOnWallet && (
        <div>
          <PasswordInput
            id="dexAppPasswordInput"
            label={<T id="dexPassModal.confirm" m="DEX App Passsword" />}
            placeholder={formatMessage({
              id: "dexPassModal.dexPasswordPlaceholder",
              defaultMessage: "Write your DEX App Passsword",
            })}
            {...field("dexAppPassword")}
          />
          <div className={styles.dexAppPasswordDesc}>
            <T
              id="dexPassModal.dexAppPasswordDesc"
              m="Providing DEX app password automatically propagates the changes to tradec too"
            />
          </div>
        </div>
      )}
      <ShowError error={errorOf(typed)} />
    </PassphraseModal>
  );
};

/** Asks for the private passphrase, and twice for a new one. */
export const ChangePassphraseModal = ({ show = true, ...props }: ChangePassphraseModalProps) =>
  show ? <OpenChangePassphraseModal {...props} /> : null;
