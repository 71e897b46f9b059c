/*
 * Gives the form and the signature below it the same state, and shows the signature only while
 * there is one.
 */
import { Signature } from "./Signature/Signature.tsx";
import { SignMessageForm } from "./SignMessageForm.tsx";
import { useSignMessage } from "./useSignMessage.ts";

export const SignMessage = () => {
  const form = useSignMessage();
  return (
    <>
      <SignMessageForm {...form} />
      {form.signMessageSignature && <Signature signature={form.signMessageSignature} />}
    </>
  );
};
