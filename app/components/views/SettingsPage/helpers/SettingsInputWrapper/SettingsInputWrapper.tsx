/*
 * Puts a tooltip around a control whose value came from the command line, and otherwise returns
 * the children with no element around them. It doesn't disable the control; ChoiceSetting passes
 * the same flag to its input for that.
 */
import type { ReactNode } from "react";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SettingsInputWrapper.module.css";

type Props = { isTooltipEnabled: boolean; children: ReactNode };

/** Shows why a setting can't be changed. */
export const SettingsInputWrapper = ({ isTooltipEnabled, children }: Props) =>
  isTooltipEnabled ? (
    <Tooltip
      className={styles.tooltip}
      placement="bottom"
      content={<T id="settings.alreadySetFromCli" m="This was set as a command-line option when launching quelmont" />}
    >
      {children}
    </Tooltip>
  ) : (
    children
  );
