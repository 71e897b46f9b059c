/*
 * Shows an error page when the running wallet's RPC version does not fit the application, with a
 * button that closes the wallet. The message names both versions, which come from the store.
 */
import { closeWalletRequest } from "#app/actions/WalletLoaderActions.ts";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { StandalonePageBody } from "#app/components/layout/index.ts";
import { Message } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import styles from "./InvalidRPCVersion.module.css";

/**
 * The keys must equal the placeholders in the message, because the whole object is passed as its
 * values. It is called inside the JSX of InvalidRPCVersion, which is allowed since that expression
 * runs on every render.
 */
const useInvalidRPC = () => ({
  requiredWalletRPCVersion: useSelector(selectors.requiredWalletRPCVersion),
  walletRPCVersion: useSelector(selectors.walletRPCVersion),
});

/** Returns to the list of wallets. */
const CloseWallet = () => {
  const dispatch = useDispatch();
  return (
    <KeyBlueButton className={styles.close} onClick={() => dispatch(closeWalletRequest())}>
      <T id="settings.closeWalletModalOk" m="Close Wallet" />
    </KeyBlueButton>
  );
};

/** Explains that the wallet daemon's version is not compatible with this application. */
export const InvalidRPCVersion = () => (
  <StandalonePageBody>
    <Message kind="error" className={styles.invalidRPC}>
      <h1>
        <T
          id="invalidRPCVersion.info"
          m={`The API of the currently running wallet ({walletRPCVersion}) is not compatible with Quelmont (required version {requiredWalletRPCVersion}).

Please update the daemon (tavd) and wallet (tavwallet) to the latest version, then try again.`}
          values={useInvalidRPC()}
        />
      </h1>
    </Message>
    <CloseWallet />
  </StandalonePageBody>
);
