import type { ReactNode } from "react";
import { AnimatedLinearProgressFull } from "#app/components/indicators/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { SetupWalletRef } from "#app/stateMachines/SetupWalletConfigMachine.ts";
import { LoaderBarContainer } from "../helpers/index.ts";
import { Overlaid } from "../helpers/Overlaid/Overlaid.tsx";
import styles from "./SetupWallet.module.css";
import { useWalletSetup } from "./useWalletSetup.tsx";

type Props = {
  settingUpWalletRef: SetupWalletRef;
  /** A screen that is shown over the step's own one. */
  NavlinkComponent?: ReactNode;
  /** Shown while no step needs the user. */
  LoadingPageComponent?: ReactNode;
  /** Closes the wallet, also while a step runs or waits for the user. */
  onCancelLoadingWallet: () => void;
};

/** The setup steps between opening a wallet and its home screen. */
export const SetupWallet = ({
  settingUpWalletRef,
  NavlinkComponent,
  LoadingPageComponent,
  onCancelLoadingWallet,
}: Props) => {
  const StateComponent = useWalletSetup(settingUpWalletRef);
  return (
    <>
      <Overlaid overlay={NavlinkComponent}>{StateComponent ?? LoadingPageComponent}</Overlaid>
      <LoaderBarContainer
        className={styles.loaderBar}
        loaderBar={
          <AnimatedLinearProgressFull
            text={<T id="setupwallet.progressLabel" m="Setup Wallet" />}
            animationType={styles.setupWallet}
            hideTextBlock
            onCancelLoadingWallet={onCancelLoadingWallet}
          />
        }
      />
    </>
  );
};
