import { useState } from "react";
import { useIntl } from "react-intl";
import { TextToggle } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import {
  DeviceWalletForm,
  type DeviceWalletFormProps,
  DeviceWalletPage,
} from "../DeviceWalletForm/DeviceWalletForm.tsx";
import { NoTrezorPage } from "../NoDevicePage/NoDevicePage.tsx";
import styles from "./CreateTrezorWalletForm.module.css";

export const CREATE_WALLET = "left";

type Props = DeviceWalletFormProps & { connectTrezor: () => unknown };

/** The wallet on one side, the device itself on the other. */
export const CreateTrezorWalletForm = ({ connectTrezor, ...wallet }: Props) => {
  const { formatMessage } = useIntl();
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
        <NoTrezorPage onConnect={connectTrezor} />
      )}
    </DeviceWalletPage>
  );
};
