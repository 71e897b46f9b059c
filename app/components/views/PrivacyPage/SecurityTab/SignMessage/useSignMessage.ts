import { useRef, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { signMessageAttempt, signMessageCleanStore } from "#app/actions/privacy/signedMessages.ts";
import { signMessageAttemptTrezor } from "#app/actions/TrezorActions.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, push } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { errorOf, useAddressValidation } from "../hooks/useAddressValidation.ts";

/**
 * Whether a ticket votes with this text, so that whoever has the signature can cast the vote: on a proposal, with the
 * proposal's token (at least 7 digits), the ticket's hash and the choice, all in hexadecimal; or through its VSP, with a
 * JSON record that names the ticket. JSON may write any letter as its code, and a VSP may ignore the case of names.
 */
const canVote = (text: string): boolean => {
  const json = text.replace(/\\u(\w{4})/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
  return /^[0-9a-f]{72,}$/i.test(text) || /^\s*\{.*"tickethash"\s*:/isu.test(json);
};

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

  const isTicketVote = canVote(message ?? "");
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
    isTicketVote,
    canSign: isOwnAddress && Boolean(message) && !isTicketVote && !isSigningMessage,
    isSigningMessage,
    isSignMessageDisabled: useSelector(selectors.isSignMessageDisabled),
    isTrezor: useSelector(selectors.isTrezor),
    signMessageSignature: useSelector(selectors.signMessageSignature),
    onSignMessageAttempt: (passphrase: string) => sign(signMessageAttempt(address ?? "", message ?? "", passphrase)),
    onSignMessageAttemptTrezor: () => sign(signMessageAttemptTrezor(address ?? "", message ?? "")),
  };
};
