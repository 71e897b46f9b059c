/*
 * Keeps the three texts of a signature check and has the wallet verify them. Mounting requests the
 * verification service, and unmounting clears the stored outcome. An attempt clears the store,
 * remembers the texts it was made for, then starts the verification, whose outcome comes back
 * through the selectors.
 */
import { useEffect, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { getMessageVerificationServiceAttempt } from "#app/actions/core/walletServiceConnections.ts";
import { verifyMessageAttempt, verifyMessageCleanStore } from "#app/actions/privacy/signedMessages.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { errorOf, useAddressValidation } from "../hooks/useAddressValidation.ts";

export const useVerifyMessage = () => {
  const dispatch = useDispatch();
  const [address, setAddress] = useState<string>();
  const [message, setMessage] = useState<string>();
  const [signature, setSignature] = useState<string>();
  const validation = useAddressValidation(address);
  const [verified, setVerified] = useState<string>();

  useEffect(() => {
    runInBackground(dispatch(getMessageVerificationServiceAttempt()));
    return () => dispatch(verifyMessageCleanStore);
  }, [dispatch]);

  const isVerifyingMessage = useSelector(selectors.isVerifyingMessage);
  const verifyMessageSuccess = useSelector(selectors.verifyMessageSuccess);
  const verifyMessageError = useSelector(selectors.verifyMessageError);

  // the result is shown only beside the verified texts
  const texts = JSON.stringify([address, message, signature]);
  // Editing a text hides the result, and restoring it exactly shows it again. A failed request
  // counts as an invalid signature.
  const result = verified === texts ? (verifyMessageError ? { valid: false } : verifyMessageSuccess) : undefined;
  return {
    address,
    setAddress,
    message,
    setMessage,
    signature,
    setSignature,
    addressError: validation?.isValid ? undefined : errorOf(validation, "Please enter a valid address"),
    canVerify: Boolean(validation?.isValid && message && signature && !isVerifyingMessage),
    isVerifyingMessage,
    isSignatureValid: result?.valid,
    onVerifyMessageAttempt: () => {
      dispatch(verifyMessageCleanStore);
      // This copy ties the coming answer to the texts sent, because the store's result doesn't say
      // what it belongs to.
      setVerified(texts);
      runInBackground(dispatch(verifyMessageAttempt(address ?? "", message ?? "", signature ?? "")));
    },
  };
};
