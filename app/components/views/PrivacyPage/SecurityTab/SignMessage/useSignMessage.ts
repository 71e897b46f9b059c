import { useEffect, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { signMessageAttempt, signMessageCleanStore } from "#app/actions/privacy/signedMessages.ts";
import { signMessageAttemptTrezor } from "#app/actions/TrezorActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { push } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { useAddressValidation } from "../hooks/useAddressValidation.ts";

export const useSignMessage = () => {
  const dispatch = useDispatch();
  const [address, setAddress] = useState<string>();
  const [message, setMessage] = useState<string>();
  const validation = useAddressValidation(address);
  const isWalletOpen = Boolean(useSelector(selectors.walletService));

  useEffect(() => {
    if (!isWalletOpen) dispatch(push("/error"));
  }, [dispatch, isWalletOpen]);
  useEffect(() => {
    // other screens sign messages, too
    dispatch(signMessageCleanStore);
    return () => dispatch(signMessageCleanStore);
  }, [dispatch]);

  const isOwnAddress = Boolean(validation?.isValid && validation.isMine);
  const isSigningMessage = useSelector(selectors.isSigningMessage);
  return {
    address,
    setAddress,
    message,
    setMessage,
    /** Only what the wallet has found: until then nothing is wrong with an address. */
    isAddressWrong: validation !== undefined && !isOwnAddress,
    canSign: isOwnAddress && Boolean(message) && !isSigningMessage,
    isSigningMessage,
    isSignMessageDisabled: useSelector(selectors.isSignMessageDisabled),
    isTrezor: useSelector(selectors.isTrezor),
    signMessageSignature: useSelector(selectors.signMessageSignature),
    onSignMessageAttempt: (passphrase: string) =>
      runInBackground(dispatch(signMessageAttempt(address ?? "", message ?? "", passphrase))),
    onSignMessageAttemptTrezor: () => runInBackground(dispatch(signMessageAttemptTrezor(address ?? "", message ?? ""))),
  };
};
