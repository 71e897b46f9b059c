import type { ReactNode } from "react";
import { SettingsInput } from "#app/components/inputs/index.ts";
import { Label } from "../Label/Label.tsx";
import { SettingsInputWrapper } from "../SettingsInputWrapper/SettingsInputWrapper.tsx";

export type Choice<Value> = { name: string; value: Value };

type Props<Value> = {
  /** id of the label */
  id: string;
  label: ReactNode;
  choices: readonly Choice<Value>[];
  value: Value;
  onChoose: (value: Value) => void;
  /** The command line has set the value, which can't be changed in this run. */
  isFromCli?: boolean;
  /** Rendered below the choice. */
  children?: ReactNode;
};

/** A setting with a few named values. */
export const ChoiceSetting = <Value,>(props: Props<Value>) => {
  const { id, label, choices, value, onChoose, isFromCli = false, children } = props;
  return (
    <div>
      <Label id={id}>{label}</Label>
      <SettingsInputWrapper isTooltipEnabled={isFromCli}>
        <SettingsInput
          selectWithBigFont
          ariaLabelledBy={id}
          disabled={isFromCli}
          valueKey="value"
          labelKey="name"
          options={choices}
          value={String(value)}
          onChange={(choice) => choice && onChoose(choice.value)}
        />
      </SettingsInputWrapper>
      {children}
    </div>
  );
};
