/*
 * Checks an address while it is typed and shows the result beside the field. The text is the only
 * state here; useAddressValidation derives the validation from it, and the style of the field, the
 * result and the data of an own address all follow from that one value. As long as there is no
 * validation, none of them appears.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { AddressInput } from "#app/components/inputs/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { FormCard } from "../FormRow/FormCard.tsx";
import rowStyles from "../FormRow/FormRow.module.css";
import { useAddressValidation } from "../hooks/useAddressValidation.ts";
import styles from "./ValidateAddress.module.css";

/** Validates an address of the wallet's network, and shows the account and index of an own one. */
export const ValidateAddress = () => {
  const { formatMessage } = useIntl();
  const [address, setAddress] = useState("");
  // Follows the current text: the answer for an address that has been replaced in the meantime
  // must not appear here.
  const validation = useAddressValidation(address);
  return (
    <section className={styles.validateAddress}>
      <Subtitle title={<T id="security.validate.title" m="Validate Address" />} />
      <FormCard>
        <div className={styles.validateAddressForm}>
          <label htmlFor="validatedAddress" className={rowStyles.formRowLabel}>
            <T id="securitycenter.validate.field.address.label" m="Address" />
          </label>
          <AddressInput
            id="validatedAddress"
            className={classNames(styles.validateAddressFormInput, validation?.isValid && styles.validAddress)}
            placeholder={formatMessage({
              id: "securitycenter.validate.field.address.placeholder",
              defaultMessage: "Enter an address to validate",
            })}
            value={address}
            onChange={({ target }) => setAddress(target.value)}
          />
          <div role="status">{validation && <Result {...validation} />}</div>
        </div>
        {validation?.isValid && validation.isMine && <OwnedData {...validation} />}
      </FormCard>
    </section>
  );
};

/**
 * The hook's result without its empty case, so that the components below needn't handle a missing
 * validation.
 */
type Validation = NonNullable<ReturnType<typeof useAddressValidation>>;

/**
 * Checks validity first, because ownership only has a meaning for a valid address. This leaves
 * three results: invalid, owned, or valid but not owned.
 */
const Result = (validation: Validation) => {
  if (!validation.isValid) {
    return (
      <span className={classNames(styles.validateAddressFormResponse, styles.responseInvalid)}>
        <T id="securitycenter.validate.result.invalid" m="Invalid address" />
      </span>
    );
  }
  return validation.isMine ? (
    <span className={classNames(styles.validateAddressFormResponse, styles.responseOwned)}>
      <T id="securitycenter.validate.result.owned" m="Owned address" />
    </span>
  ) : (
    <span className={classNames(styles.validateAddressFormResponse, styles.responseNotOwned)}>
      <T id="securitycenter.validate.result.notOwned" m="Address Valid, Not Owned" />
    </span>
  );
};

/**
 * Extract picks the variant without an error, which has the account and the index. The branch is
 * shown as its number, 1 for internal and 0 otherwise: account 2, internal, index 7 gives "2", "1"
 * and "7".
 */
const OwnedData = ({ accountNumber, isInternal, index }: Extract<Validation, { isValid: boolean; error: null }>) => (
  <dl className={styles.validateAddressOwnedData}>
    <dt>
      <T id="securitycenter.validate.owned.accountNumber" m="Account Number" />
    </dt>
    <dd>{accountNumber}</dd>
    <dt>
      <T id="securitycenter.validate.owned.branch" m="Branch" />
    </dt>
    <dd>{isInternal ? 1 : 0}</dd>
    <dt>
      <T id="securitycenter.validate.owned.index" m="Index" />
    </dt>
    <dd>{index}</dd>
  </dl>
);
