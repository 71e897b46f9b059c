/*
 * Adds fields for the names of two accounts, the mixed and the unmixed one, to the passphrase
 * dialog. The parent controls both fields: each edit goes up through a setter and comes back as a
 * prop. All other props pass through unchanged, so onSubmit isn't given the names and the parent
 * has to take them from its own state.
 */
import { useIntl } from "react-intl";
import { TextInput } from "#app/components/inputs/Input/Input.tsx";
import { T } from "#app/i18n/T.tsx";
import { PassphraseModal, type PassphraseModalProps } from "../PassphraseModal/PassphraseModal.tsx";

export type AddMixerAccountsModalProps = Omit<PassphraseModalProps, "children"> & {
  mixedAccountName: string;
  /**
   * The user sees this one as the "Unmixed Account Name".
   */
  changeAccountName: string;
  setMixedAccountName: (name: string) => void;
  setChangeAccountName: (name: string) => void;
};

/** The parent component stores the names, so that they are kept after an error. */
export const AddMixerAccountsModal = ({
  mixedAccountName,
  changeAccountName,
  setMixedAccountName,
  setChangeAccountName,
  ...props
}: AddMixerAccountsModalProps) => {
  const { formatMessage } = useIntl();
  // Empty names aren't checked here; the parent can report them through parentIsValid, which is
  // passed on with the rest.
  return (
    <PassphraseModal {...props}>
      <TextInput
        id="mixedAccountName"
        newBiggerFontStyle
        required
        label={<T id="addMixerAccountModal.mixedAccountName" m="Mixed Account Name" />}
        placeholder={formatMessage({
          id: "addMixerAccountModal.mixedAccountName.placeholder",
          defaultMessage: "Enter the mixed account name",
        })}
        value={mixedAccountName}
        onChange={({ target }) => setMixedAccountName(target.value)}
      />
      <TextInput
        id="changeAccountName"
        newBiggerFontStyle
        required
        label={<T id="addMixerAccountModal.changeAccountName" m="Unmixed Account Name" />}
        placeholder={formatMessage({
          id: "addMixerAccountModal.changeAccountName.placeholder",
          defaultMessage: "Enter the unmixed account name",
        })}
        value={changeAccountName}
        onChange={({ target }) => setChangeAccountName(target.value)}
      />
    </PassphraseModal>
  );
};
