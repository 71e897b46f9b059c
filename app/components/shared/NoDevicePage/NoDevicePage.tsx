/*
 * Draws the page that asks the user to connect a hardware wallet. One private layout serves both
 * kinds of device: each exported page adds its texts and reads from the store whether a connection
 * is being made, while the parent supplies the callbacks.
 */
import type { ReactNode } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { TREZOR_HELP_SITE } from "#app/constants/endpoints.ts";
import { T } from "#app/i18n/T.tsx";
import { isConnectingLedger, isConnectingTrezor, trezordError, trezorUdevError } from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { ExternalLink } from "../ExternalLink/ExternalLink.tsx";
import styles from "./NoDevicePage.module.css";

/**
 * The result of `onConnect` is discarded, so it has to handle its own failures. Without `onBack`
 * there is no back button.
 */
type Props = { onConnect: () => unknown; onBack?: () => void; isConnecting?: boolean };

/**
 * What differs between the devices. A falsy `hint` draws no paragraph.
 */
type Texts = { message: ReactNode; hint?: ReactNode; button: ReactNode };

/**
 * `isConnecting` puts the button in its loading state.
 */
const NoDevicePage = ({ message, hint, button, onConnect, onBack, isConnecting }: Props & Texts) => (
  <div className={styles.noDeviceContainer}>
    <p className={styles.desc}>{message}</p>
    {hint && <p className={styles.hint}>{hint}</p>}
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

/**
 * Serves as both the target and the visible text of the link.
 */
const UDEV_RULES = `${TREZOR_HELP_SITE}/udev-rules`;

/** Without the vendor's rules, Linux gives no access to the device. */
const MissingUdevRules = () => (
  <>
    <T id="fatal.trezor.udev.details" m="Udev rules were not found at /etc/udev/rules.d/51-trezor.rules" />
    <br />
    <T
      id="fatal.trezor.suggestion.udev"
      m="Follow the instuctions at {link}."
      values={{ link: <ExternalLink href={UDEV_RULES}>{UDEV_RULES}</ExternalLink> }}
    />
  </>
);

/**
 * The store's `isConnecting` comes after the spread, so it replaces one passed by the parent.
 */
export const NoTrezorPage = (props: Props) => {
  // Read up here because the right side of `??` is skipped when there is a `trezordError`, and a
  // hook must run in each render.
  const lacksRules = useSelector(trezorUdevError);
  return (
    <NoDevicePage
      {...props}
      isConnecting={useSelector(isConnectingTrezor)}
      message={
        <T
          id="trezor.noDevice.message"
          m="No Trezor is detected. Connect the Device and check if Trezor bridge is installed and running on latest firmware."
        />
      }
      hint={useSelector(trezordError) ?? (lacksRules && <MissingUdevRules />)}
      button={<T id="trezor.noDevice.btnConnect" m="Connect to Trezor" />}
    />
  );
};

/**
 * Has no hint: its message already names what to check.
 */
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
