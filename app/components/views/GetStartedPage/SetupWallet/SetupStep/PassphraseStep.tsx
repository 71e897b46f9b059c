import type { ComponentProps, ReactNode } from "react";
import { InvisibleButton, PassphraseModalButton } from "#app/components/buttons/index.ts";
import { SetupStep } from "./SetupStep.tsx";

type Props = Omit<ComponentProps<typeof SetupStep>, "buttons"> & {
  passphraseTitle: ReactNode;
  continueLabel: ReactNode;
  onSubmit: (passphrase: string) => unknown;
  /** A required choice is missing. */
  isIncomplete?: boolean;
  isBusy: boolean;
  /** Skips the step; without it, that is impossible. */
  skipLabel?: ReactNode;
  cancel?: () => void;
};

/** A setup step that needs the private passphrase, or can be skipped. */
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
