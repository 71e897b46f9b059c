import { type MessageDescriptor, useIntl } from "react-intl";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import styles from "./AccountDetails.module.css";

type Props = { name: MessageDescriptor; className?: string; autoFocus?: boolean; onClick: () => void };

/** An icon button with a tooltip as its name. */
export const ActionButton = ({ name, className, autoFocus, onClick }: Props) => {
  const text = useIntl().formatMessage(name);
  return (
    <Tooltip content={text}>
      <button
        type="button"
        aria-label={text}
        className={classNames(styles.action, className)}
        // biome-ignore lint/a11y/noAutofocus: restores the focus after the rename form has closed
        autoFocus={autoFocus}
        onClick={onClick}
      />
    </Tooltip>
  );
};
