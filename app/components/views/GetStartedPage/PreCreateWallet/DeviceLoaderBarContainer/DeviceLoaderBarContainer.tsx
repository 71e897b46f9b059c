/*
 * Adds the label and state of a connected device to the loader bar. Each exported container reads
 * its own device from the startup state and draws nothing without it; otherwise DeviceBar combines
 * the texts and the given bar into one node for the general LoaderBarContainer.
 */
import type { ReactNode } from "react";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { LoaderBarContainer, type LoaderBarContainerProps } from "../../helpers/index.ts";
import styles from "./DeviceLoaderBarContainer.module.css";

/**
 * The device texts travel inside the loaderBar prop, so LoaderBarContainer needs no props for
 * devices.
 */
const DeviceBar = ({
  label,
  connected,
  loaderBar,
}: LoaderBarContainerProps & Record<"label" | "connected", ReactNode>) => (
  <LoaderBarContainer
    loaderBar={
      <div className={styles.device}>
        <div className={styles.deviceStatus}>
          <span className={styles.deviceLabel}>{label}</span> | <span className={styles.connected}>{connected}</span>
        </div>
        {loaderBar}
      </div>
    }
  />
);

/** Shows the connected device beside the progress, and nothing without a device. */
export const TrezorLoaderBarContainer = ({ loaderBar }: LoaderBarContainerProps) => {
  const { trezorDevice } = useDaemonStartup(["trezorDevice"]);
  // The || operator replaces an empty label as well as a missing one. A device labelled "Desk" is
  // shown as "Desk Trezor", and one without a label as "New TAV Trezor".
  const label = useSelector(selectors.trezorLabel) || <T id="trezorLoaderBarContainer.deviceLabel" m="New TAV" />;
  return trezorDevice ? (
    <DeviceBar
      label={<T id="trezorLoaderBarContainer.Connected" m="{label} Trezor" values={{ label }} />}
      connected={<T id="trezorLoaderBarContainer.connected" m="Connected" />}
      loaderBar={loaderBar}
    />
  ) : null;
};

/**
 * Works like the Trezor container, but with a fixed text, since no label is read for a Ledger.
 */
export const LedgerLoaderBarContainer = ({ loaderBar }: LoaderBarContainerProps) => {
  const { ledgerDevice } = useDaemonStartup(["ledgerDevice"]);
  return ledgerDevice ? (
    <DeviceBar
      label={<T id="ledgerLoaderBarContainer.Connected" m="New TAV Ledger" />}
      connected={<T id="ledgerLoaderBarContainer.connected" m="Connected" />}
      loaderBar={loaderBar}
    />
  ) : null;
};
