import type { ReactNode } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import { isConnectingLedger, isConnectingTrezor } from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./NoDevicePage.module.css";

type Props = { onConnect: () => unknown; onBack?: () => void; isConnecting?: boolean };

type Texts = { message: ReactNode; button: ReactNode };

const NoDevicePage = ({ message, button, onConnect, onBack, isConnecting }: Props & Texts) => (
  <div className={styles.noDeviceContainer}>
    <p className={styles.desc}>{message}</p>
    <KeyBlueButton className={styles.button} loading={isConnecting} onClick={() => void onConnect()}>
      {button}
    </KeyBlueButton>
    {onBack && (
      <InvisibleButton onClick={onBack}>
        <T id="preCreateWallet.noDevice.back" m="Back" />
      </InvisibleButton>
    )}
  </div>
);

export const NoTrezorPage = (props: Props) => (
  <NoDevicePage
    {...props}
    isConnecting={useSelector(isConnectingTrezor)}
    message={
      <T
        id="trezor.noDevice.message"
        m="No Trezor is detected. Connect the Device and check if Trezor bridge is installed and running on latest firmware."
      />
    }
    button={<T id="trezor.noDevice.btnConnect" m="Connect to Trezor" />}
  />
);

export const NoLedgerPage = (props: Props) => (
  <NoDevicePage
    {...props}
    isConnecting={useSelector(isConnectingLedger)}
    message={
      <T
        id="ledger.noDevice.message"
        m="No Ledger is detected. Connect the Device and make sure it is unlocked, open to the tavrel app, and running on latest firmware."
      />
    }
    button={<T id="ledger.noDevice.btnConnect" m="Connect to Ledger" />}
  />
);
