/*
 * Adds the choices of the start form to the state shared by the Lightning screens, and turns them
 * into the arguments of `startZerira`. The choices are local state, so they survive a failed start
 * but not an unmount of the page.
 */
import { useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { CREATE_LN_ACCOUNT } from "#app/actions/LNActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { useLNPage } from "../hooks/useLNPage.ts";

export const useConnectPage = () => {
  const page = useLNPage();
  const { lightningWalletExists, defaultAccount, startZerira } = page;
  // Undefined if no account is visible. It only serves as an initial value, so later changes to
  // the list don't move the selection.
  const [firstAccount] = useSelector(selectors.visibleAccounts);
  const [autopilotEnabled, setAutopilotEnabled] = useState(false);
  // there is no default account if it is hidden
  const [account, onChangeAccount] = useState(defaultAccount ?? firstAccount);
  const [accountOption, onAccountOptionClick] = useState<"left" | "right">("left");
  const [scbFile, setScbFile] = useState("");
  const [isWarningAccepted, setWarningAccepted] = useState(false);

  // The toggle wins over the selector: on "left" a previously selected account is ignored. An
  // existing wallet is started without this value.
  const chosenAccount = accountOption === "left" ? CREATE_LN_ACCOUNT : account?.value;
  return {
    ...page,
    autopilotEnabled,
    account,
    accountOption,
    scbFile,
    setScbFile,
    displayCreationWarning: !lightningWalletExists && !isWarningAccepted,
    onChangeAccount,
    onAccountOptionClick,
    onAcceptCreationWarning: () => setWarningAccepted(true),
    onChangeEnableAutopilot: () => setAutopilotEnabled(!autopilotEnabled),
    /** The start's result is in the store. */
    onLaunch: (passphrase: string) =>
      runInBackground(
        lightningWalletExists
          ? startZerira(passphrase, autopilotEnabled)
          : startZerira(passphrase, autopilotEnabled, chosenAccount, scbFile),
      ),
  };
};
