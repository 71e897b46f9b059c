/*
 * Shows the Trezor variant of the device wallet page, with a toggle between naming the wallet and
 * setting up the device. The toggle writes toggleState, which decides what is mounted below it.
 * The wallet's name is held by the parent and not by the tab, whereas DeviceSetup is mounted anew
 * on each visit.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { TextToggle } from "#app/components/buttons/index.ts";
import { lazyComponent } from "#app/components/lazyComponent.tsx";
import { T } from "#app/i18n/T.tsx";
import {
  DeviceWalletForm,
  type DeviceWalletFormProps,
  DeviceWalletPage,
} from "../DeviceWalletForm/DeviceWalletForm.tsx";
import styles from "./CreateTrezorWalletForm.module.css";

/**
 * Names the left side of the toggle. The initial state, the toggle's activeButton and the test
 * that picks the form all use it, so they agree on the tab shown first.
 */
export const CREATE_WALLET = "left";

/** Loaded lazily: few users need it. */
const DeviceSetup = lazyComponent(async () => {
  // Both modules are requested at the same time, and the component is built when both have
  // arrived. If either import fails, the whole load fails.
  const [{ TrezorPageContent }, { TrezorPageAccordion }] = await Promise.all([
    import("../../../TrezorPage/TrezorPageContent.tsx"),
    import("../../../TrezorPage/TrezorPageAccordion/TrezorPageAccordion.tsx"),
  ]);
  // Binds the accordion as the container, so that the lazy component can be drawn without props.
  return () => <TrezorPageContent ContainerComponent={TrezorPageAccordion} />;
});

/** Two tabs: one for the wallet, one for the device itself. */
export const CreateTrezorWalletForm = (wallet: DeviceWalletFormProps) => {
  const { formatMessage } = useIntl();
  // The setter goes to the toggle directly, so the toggle has to report "left" or "right"; "right"
  // shows the device setup.
  const [toggleState, onToggleStateClick] = useState<"left" | "right">(CREATE_WALLET);
  return (
    <DeviceWalletPage
      title={<T id="createTrezorWallet.title" m="Create a Trezor-backed Quelmont Wallet" />}
      documents={["PreCreateTrezorWallet1", "PreCreateTrezorWallet2"]}
    >
      <div className={styles.textToggle}>
        <TextToggle
          leftText={<T id="createTrezorWallet.createAWallet" m="Create a Wallet" />}
          rightText={<T id="createTrezorWallet.deviceSetup" m=" Device Setup" />}
          activeButton={CREATE_WALLET}
          toggleAction={onToggleStateClick}
        />
      </div>
      {toggleState === CREATE_WALLET ? (
        <DeviceWalletForm
          {...wallet}
          texts={{
            label: <T id="createTrezorWallet.walletNameInput.label" m="Wallet Name" />,
            placeholder: formatMessage({
              id: "createTrezorWallet.walletNameInput.placeholder",
              defaultMessage: "Choose a name for your Trezor Wallet",
            }),
            nameError: <T id="createTrezorWallet.dupeWalletName.error" m="Please choose an unused wallet name" />,
            cancel: <T id="createTrezorWallet.cancel" m="Cancel" />,
            create: <T id="createTrezorWallet.createWallet" m="Create Wallet" />,
          }}
        />
      ) : (
        <DeviceSetup />
      )}
    </DeviceWalletPage>
  );
};
