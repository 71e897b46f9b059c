/*
 * Draws the mixer's two accounts and the account branch as labelled, disabled inputs. The values
 * come from the store through `usePrivacyForm` and flow one way: there is no change handler, so
 * nothing typed here could get back.
 */
import type { ReactNode } from "react";
import { TextInput } from "#app/components/inputs/Input/Input.tsx";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./PrivacyForm.module.css";
import { usePrivacyForm } from "./usePrivacyForm.ts";

/**
 * `id` ties the label to its input, so it has to be unique in the page.
 */
type FieldProps = { id: string; label: ReactNode; value?: string | number | null; className?: string };

/**
 * Returns a fragment, so label and input are direct children of the form's `div`, where its styles
 * can arrange them.
 */
const Field = ({ id, label, value, className }: FieldProps) => (
  <>
    <label htmlFor={id}>{label}</label>
    <TextInput id={id} required disabled value={value} className={className} />
  </>
);

/** Shows which accounts the mixer uses; they can't be changed later. */
export const PrivacyForm = ({ className }: { className?: string }) => {
  // May be empty in the store; `Field` accepts null and undefined.
  const { mixedAccountName, changeAccountName, mixedAccountBranch } = usePrivacyForm();
  return (
    <div className={classNames(styles.privacyForm, className)}>
      <Field
        id="mixedAccountName"
        label={<T id="privacy.mixing.account" m="Mixed Account" />}
        value={mixedAccountName}
      />
      <Field
        id="changeAccountName"
        label={<T id="privacy.change.account" m="Unmixed Account" />}
        value={changeAccountName}
      />
      <Field
        id="accountBranch"
        label={<T id="privacy.mixing.account.branch" m="Account Branch" />}
        value={mixedAccountBranch}
        className={styles.accountBranch}
      />
    </div>
  );
};
