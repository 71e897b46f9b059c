/*
 * Turns the text of a payment request into its decoded form, an error and an expiry flag. Each
 * result is stored with the text it answers, so a render can tell whether it still fits.
 */
import { useEffect, useEffectEvent, useState } from "react";
import type { LNPaymentRequest } from "#app/constants/lightning.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { useIsPast } from "../hooks/useIsPast.ts";

type Decoding = { request: string; decoded?: LNPaymentRequest; error?: string };

/** Decodes a payment request. The answer for an outdated text is dropped. */
export const useDecodedRequest = (request: string, decode: (request: string) => Promise<LNPaymentRequest>) => {
  const [decoding, setDecoding] = useState<Decoding>();
  // Calls the latest `decode` without making it a dependency, so a new function does not decode
  // the same text again.
  const ask = useEffectEvent(decode);
  useEffect(() => {
    // An empty text is not decoded. The cleanup clears the flag, which silences a late answer.
    let isCurrent = request !== "";
    const show = (result: Omit<Decoding, "request">) => isCurrent && setDecoding({ request, ...result });
    if (isCurrent) {
      ask(request).then(
        (decoded) => show({ decoded }),
        (error) => show({ error: errorMessage(error) }),
      );
    }
    return () => {
      isCurrent = false;
    };
  }, [request]);

  // Between a change of text and its answer, the stored result belongs to the old text and must
  // not be offered for paying.
  const decoded = decoding?.request === request ? decoding.decoded : undefined;
  return {
    decodedPayRequest: decoded,
    // while the next text is decoded, the last error stays
    decodingError: request ? decoding?.error : undefined,
    expired: useIsPast(decoded && (decoded.timestamp + decoded.expiry) * 1000),
  };
};
