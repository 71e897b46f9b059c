import { useRef, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { signMessageAttempt, signMessageCleanStore } from "#app/actions/privacy/signedMessages.ts";
import { signMessageAttemptTrezor } from "#app/actions/TrezorActions.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, push } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { errorOf, useAddressValidation } from "../hooks/useAddressValidation.ts";

export const useSignMessage = () => {
  const dispatch = useDispatch();
  const [address, setAddress] = useState<string>();
  const [message, setMessage] = useState<string>();
  const validation = useAddressValidation(address);
  const walletService = useSelector(selectors.walletService);
  // whether the texts were edited while they were being signed
  const isEdited = useRef(false);

  useMountEffect(() => {
    if (!walletService) dispatch(push("/error"));
    // other screens sign messages, too
    dispatch(signMessageCleanStore);
    return () => {
      isEdited.current = false;
      dispatch(signMessageCleanStore);
    };
  });

  const isOwnAddress = Boolean(validation?.isValid && validation.isMine);
  const isSigningMessage = useSelector(selectors.isSigningMessage);
  const edit = (setText: (text: string) => void) => (text: string) => {
    setText(text);
    isEdited.current = true;
  };
  const sign = (signing: Command<unknown>) => {
    isEdited.current = false;
    runInBackground(dispatch(signing).then(() => isEdited.current && dispatch(signMessageCleanStore)));
  };
  return {
    address,
    setAddress: edit(setAddress),
    message,
    setMessage: edit(setMessage),
    addressError: isOwnAddress ? undefined : errorOf(validation, "Please enter a valid address owned by you"),
    canSign: isOwnAddress && Boolean(message) && !isSigningMessage,
    isSigningMessage,
    isSignMessageDisabled: useSelector(selectors.isSignMessageDisabled),
    isTrezor: useSelector(selectors.isTrezor),
    signMessageSignature: useSelector(selectors.signMessageSignature),
    onSignMessageAttempt: (passphrase: string) => sign(signMessageAttempt(address ?? "", message ?? "", passphrase)),
    onSignMessageAttemptTrezor: () => sign(signMessageAttemptTrezor(address ?? "", message ?? "")),
  };
};
