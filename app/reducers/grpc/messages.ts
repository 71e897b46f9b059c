/** Signing messages and verifying signatures. */
import { errorText } from "#app/helpers/errors.ts";
import { type Bare, none, type Requests, type Rules, request, type StateOf, slice } from "#app/reducers/core/slice.ts";

/**
 * Holds the answer, the error and the running flag of two requests, signing a message and
 * verifying one. For both, `request` is given the names of these three fields, and a CLEANSTORE
 * action puts them back to their initial values. The two requests share no field, so clearing one
 * leaves the other's result in place.
 */
const fields = {
  application: {},
  wallet: {
    getSignMessageRequestAttempt: false,
    getSignMessageError: none<string>(),
    getSignMessageSignature: none<string>(),
    getVerifyMessageRequestAttempt: false,
    getVerifyMessageError: none<string>(),
    getVerifyMessageResponse: none<{ valid: boolean }>(),
  },
};

export type MessagesPayloads = Requests<"SIGNMESSAGE", { getSignMessageSignature: string }> &
  Requests<"VERIFYMESSAGE", { getVerifyMessageResponse: { valid: boolean } }> & {
    SIGNMESSAGE_CLEANSTORE: Bare;
    VERIFYMESSAGE_CLEANSTORE: Bare;
  };

export const messages = slice(fields, {
  ...request("SIGNMESSAGE", "getSignMessageRequestAttempt", {
    error: "getSignMessageError",
    answer: "getSignMessageSignature",
  }),
  // Must stand after the spread, because the later of two equal keys wins. Besides storing the
  // error as text it drops an earlier signature, which would otherwise stand beside the error of a
  // newer message.
  SIGNMESSAGE_FAILED: ({ error }) => ({
    getSignMessageError: errorText(error),
    getSignMessageSignature: undefined,
    getSignMessageRequestAttempt: false,
  }),
  SIGNMESSAGE_CLEANSTORE: {
    getSignMessageError: undefined,
    getSignMessageSignature: undefined,
    getSignMessageRequestAttempt: false,
  },
  ...request("VERIFYMESSAGE", "getVerifyMessageRequestAttempt", {
    error: "getVerifyMessageError",
    answer: "getVerifyMessageResponse",
  }),
  VERIFYMESSAGE_CLEANSTORE: {
    getVerifyMessageError: undefined,
    getVerifyMessageResponse: undefined,
    getVerifyMessageRequestAttempt: false,
  },
} satisfies Rules<StateOf<typeof fields>, MessagesPayloads>);
