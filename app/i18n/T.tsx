import type { ComponentProps } from "react";
import { FormattedMessage } from "react-intl";

type TProps = { id: string; m: string; values?: ComponentProps<typeof FormattedMessage>["values"] };

/**
 * A translated text, given its id and its English default. For a string instead of an element:
 * `useIntl().formatMessage`.
 */
export const T = ({ id, m, values }: TProps) => <FormattedMessage id={id} defaultMessage={m} values={values} />;
