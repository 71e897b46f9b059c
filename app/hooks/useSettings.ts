/*
 * Combines the store's settings, wallet and request states with the commands of the settings
 * screens. Edits are dispatched as partial changes, while `onSaveSettings` receives the whole
 * record to save. A successful save may be followed by a request for the VSP list, so those two
 * steps run in a fixed order.
 */
import * as settings from "#app/actions/SettingsActions.ts";
import { discoverAvailableVSPs } from "#app/actions/VSPActions.ts";
import { closeWalletRequest } from "#app/actions/WalletLoaderActions.ts";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The data and commands of the settings screens; each screen decides when to save. */
export const useSettings = () => {
  const dispatch = useDispatch();
  const tempSettings = useSelector(selectors.tempSettings);
  // Follows the temporary settings, so it changes with an edit before anything is saved.
  const isVSPListingEnabled = tempSettings.allowedExternalRequests.includes(EXTERNALREQUEST_STAKEPOOL_LISTING);

  return {
    currencies: useSelector(selectors.currencies),
    networks: useSelector(selectors.networks),
    locales: useSelector(selectors.sortedLocales),

    tempSettings,
    isVSPListingEnabled,
    areSettingsDirty: useSelector(selectors.settingsChanged),
    needNetworkReset: useSelector(selectors.needNetworkReset),
    onChangeTempSettings: (changes: Partial<SettingsRecord>) => dispatch(settings.updateStateSettingsChanged(changes)),
    onSaveSettings: async (edited: SettingsRecord) => {
      // Awaited because the request below depends on the outcome: a falsy result skips it.
      const isSaved = await dispatch(settings.saveSettings(edited));
      // the VSP list can be requested only once that is allowed
      if (isSaved && isVSPListingEnabled) void dispatch(discoverAvailableVSPs());
      // Returned without waiting for the VSP list, so a slow listing doesn't delay the screen that
      // saves.
      return isSaved;
    },
    resetSettingsState: () => dispatch(settings.resetSettingsState()),
    onAddAllowedRequestType: (kind: string) => dispatch(settings.addAllowedExternalRequest(kind)),

    walletName: useSelector(selectors.getWalletName),
    walletReady: useSelector(selectors.getWalletReady),
    isTrezor: useSelector(selectors.isTrezor),
    isLedger: useSelector(selectors.isLedger),
    onCloseWallet: () => dispatch(closeWalletRequest()),

    isChangePassPhraseDisabled: useSelector(selectors.isChangePassPhraseDisabled),
    changePassphraseRequestAttempt: useSelector(selectors.changePassphraseRequestAttempt),

    discoverUsageAttempt: useSelector(selectors.discoverUsageAttempt),
    rescanRunning: useSelector(selectors.rescanRequest),
  };
};
