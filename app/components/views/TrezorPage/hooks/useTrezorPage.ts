/*
 * Gathers what the sections of the Trezor page share into one object: the state and commands of
 * useTrezor, the protection settings from the store, the passphrase command and one combined busy
 * flag. The features are requested in an effect, apart from reading the settings, so the page can
 * render before they arrive. Sections receive the whole object, and its type follows from what the
 * hook returns.
 */
import type { ComponentType } from "react";
import { useEffect } from "react";
import { shallowEqual } from "react-redux";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { getFeatures, togglePassphraseOnDevice } from "#app/actions/TrezorActions.ts";
import { useTrezor } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import type { State } from "#app/store/index.ts";
import { useCommands, useSelector } from "#app/store/react.ts";
import type { ContainerProps } from "../TrezorPageSection/TrezorPageSection.tsx";

/**
 * Builds a new object on each call, so it has to be compared with shallowEqual; compared by
 * identity, an unrelated store update would look like a change.
 */
const readProtections = (state: State) => ({
  isPerformingUpdate: selectors.isPerformingTrezorUpdate(state),
  pinProtection: selectors.trezorPinProtection(state),
  performingTogglePinProtection: selectors.trezorPerformingTogglePinProtection(state),
  passphraseProtection: selectors.trezorPassphraseProtection(state),
  performingTogglePassphraseProtection: selectors.trezorPerformingTogglePassphraseProtection(state),
  passphraseOnDeviceProtection: selectors.trezorPassphraseOnDeviceProtection(state),
  performingTogglePassphraseOnDeviceProtection: selectors.trezorPerformingTogglePassphraseOnDeviceProtection(state),
});

const commands = { getFeatures, onTogglePassphraseOnDevice: togglePassphraseOnDevice };

/** The selected Trezor and its commands. Its settings are read whenever another device is selected. */
export const useTrezorPage = () => {
  const trezor = useTrezor();
  const { getFeatures, onTogglePassphraseOnDevice } = useCommands(commands);
  const { device, performingOperation, performingRecoverDevice } = trezor;

  // Without a device nothing is requested; the request is repeated when device changes.
  useEffect(() => {
    // until they are read, the switches show a loading indicator
    if (device) runInBackground(getFeatures());
  }, [getFeatures, device]);

  // Later spreads win: a protection setting would replace a key of the same name from useTrezor.
  return {
    ...trezor,
    ...useSelector(readProtections, shallowEqual),
    onTogglePassphraseOnDevice,
    isBusy: performingOperation || performingRecoverDevice,
  };
};

export type TrezorPage = ReturnType<typeof useTrezorPage>;

/** The properties of each section. */
export type SectionProps = { page: TrezorPage; ContainerComponent: ComponentType<ContainerProps> };
