/*
 * Connects the wallet's DEX account to the DEX client. The dialog collects two passphrases, the
 * wallet's and the DEX application's, and the hook adds the account from the store before
 * dispatching.
 */
import { createWalletDex } from "#app/actions/DexActions.ts";
import { AppPassAndPassphraseModalButton } from "#app/components/buttons/index.ts";
import { Subtitle } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import { createWalletDexAttempt, dexAccount } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { Panel } from "../Panel/Panel.tsx";
import styles from "./CreateWalletsPage.module.css";

const useDexCreateWallets = () => {
  const dispatch = useDispatch();
  const account = useSelector(dexAccount);
  return {
    createWalletDexAttempt: useSelector(createWalletDexAttempt),
    // Without a passphrase or a chosen account nothing is sent. The wallet's passphrase goes first
    // and the application's second; both are strings, so the compiler would not notice a swap.
    onCreateWallet: (passphrase: string | null, { appPassphrase }: { appPassphrase: string }) =>
      passphrase && account && dispatch(createWalletDex(passphrase, appPassphrase, account)),
  };
};

export const CreateWalletsPage = () => {
  // Inside the component this name is the running flag and hides the imported selector of the same
  // name.
  const { createWalletDexAttempt, onCreateWallet } = useDexCreateWallets();
  return (
    <>
      <Subtitle className={styles.subtitle} title={<T id="dex.subtitle.vavIdurid" m="TAV wallet" />} />
      <Panel>
        <AppPassAndPassphraseModalButton
          modalTitle={<T id="dex.createVAVIdurid" m="Connect TAV Wallet" />}
          buttonLabel={<T id="dex.createWalletTAVPassphraseButton" m="Connect TAV Wallet" />}
          disabled={createWalletDexAttempt}
          loading={createWalletDexAttempt}
          onSubmit={onCreateWallet}
        />
      </Panel>
    </>
  );
};
