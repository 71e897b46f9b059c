import type { ComponentProps, ReactNode } from "react";
import { InvisibleButton, PassphraseModalButton } from "#app/components/buttons/index.ts";
import { SetupStep } from "./SetupStep.tsx";

type Props = Omit<ComponentProps<typeof SetupStep>, "buttons"> & {
  passphraseTitle: ReactNode;
  continueLabel: ReactNode;
  onSubmit: (passphrase: string) => unknown;
  /** Something is still to be chosen. */
  isIncomplete?: boolean;
  isBusy: boolean;
  /** A step without it can't be passed over. */
  skipLabel?: ReactNode;
  cancel?: () => void;
};

/** A step that works with the private passphrase, or is passed over. */
export const PassphraseStep = ({
  passphraseTitle,
  continueLabel,
  onSubmit,
  isIncomplete,
  isBusy,
  skipLabel,
  cancel,
  ...step
}: Props) => (
  <SetupStep
    {...step}
    buttons={
      <>
        <PassphraseModalButton
          modalTitle={passphraseTitle}
          buttonLabel={continueLabel}
          disabled={isIncomplete || isBusy}
          loading={isBusy}
          onSubmit={(passphrase) => onSubmit(passphrase ?? "")}
        />
        {skipLabel && (
          <InvisibleButton disabled={isBusy} onClick={cancel}>
            {skipLabel}
          </InvisibleButton>
        )}
      </>
    }
  />
);
