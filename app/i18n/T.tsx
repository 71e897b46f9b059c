import type { ComponentProps } from "react";
import { FormattedMessage } from "react-intl";

type TProps = { id: string; m: string; values?: ComponentProps<typeof FormattedMessage>["values"] };

/** A text of the interface: its id and its English wording. Where a text is wanted, not an element: `useIntl().formatMessage`. */
export const T = ({ id, m, values }: TProps) => <FormattedMessage id={id} defaultMessage={m} values={values} />;
