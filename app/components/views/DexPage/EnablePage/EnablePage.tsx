/*
 * Offers the button that enables DEX for this wallet, behind a dialog that announces the restart.
 * Once dexEnabled holds in the store, stepOf no longer returns "enable" and this page gives way to
 * another.
 */
import { enableDex } from "#app/actions/DexActions.ts";
import { ResetNetworkButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import { enableDexAttempt } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { Panel } from "../Panel/Panel.tsx";

export const EnablePage = () => {
  const dispatch = useDispatch();
  // Read from the store and not kept as local state, so the button follows the action's own
  // progress. While it is true the button is disabled, which keeps a second enableDex from being
  // sent.
  const isEnabling = useSelector(enableDexAttempt);
  return (
    <Panel>
      <p>
        <T
          id="dex.enableInformation"
          m="Welcome to Tavrel's Decentralized Exchange! By clicking the following button you are enabling DEX on this wallet.  For security purposes, we suggest using a separate DEX wallet and then transfer funds out from there to your normal wallet."
        />
      </p>
      <ResetNetworkButton
        modalTitle={<T id="dex.resetWalletRequired" m="Wallet restart required" />}
        modalContent={
          <T
            id="dex.resetWalletRequiredContent"
            m="The wallet must be restarted to be able to communicate with the DEX client.  Return to the DEX page once re-loaded and you may continue the process."
          />
        }
        buttonLabel={<T id="dex.enableButton" m="Enable DEX" />}
        disabled={isEnabling}
        loading={isEnabling}
        onSubmit={() => dispatch(enableDex())}
      />
    </Panel>
  );
};
