/*
 * Fills a `ToggleSwitch` with the texts for the auto buyer. The caller holds the state and handles
 * the click; it may replace the text of the disabled switch, but not the two that name the action.
 */
import { T } from "#app/i18n/T.tsx";
import { ToggleSwitch, type ToggleSwitchProps } from "../ToggleSwitch/ToggleSwitch.tsx";

export type AutoBuyerSwitchProps = Omit<ToggleSwitchProps, "enabledText" | "notEnabledText">;

export const AutoBuyerSwitch = ({
  enabled,
  onClick,
  disabled,
  loading,
  className,
  tooltipClassName,
  disabledText = <T id="autobuyer.disabledText" m="Auto buyer is disabled" />,
}: AutoBuyerSwitchProps) => (
  <ToggleSwitch
    {...{ enabled, onClick, disabled, loading, className, tooltipClassName, disabledText }}
    enabledText={<T id="autobuyer.enabled" m="Turn off auto buyer" />}
    notEnabledText={<T id="autobuyer.disabled" m="Turn on auto buyer" />}
  />
);
