import { useEffect, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { validateAddress } from "#app/actions/transactions/sending.ts";
import { useDispatch } from "#app/store/react.ts";

type Validation = Awaited<ReturnType<ReturnType<typeof validateAddress>>>;

/** What the wallet says of an address; nothing until it has answered for exactly this text. */
export const useAddressValidation = (address = ""): Validation | undefined => {
  const dispatch = useDispatch();
  const [answer, setAnswer] = useState<{ address: string; validation: Validation }>();
  useEffect(() => {
    if (!address) return;
    let isShown = true;
    const asking = dispatch(validateAddress(address));
    runInBackground(asking.then((validation) => isShown && setAnswer({ address, validation })));
    return () => {
      isShown = false;
    };
  }, [dispatch, address]);
  return answer?.address === address ? answer.validation : undefined;
};

/** What to say of an address that can't be used. Until the wallet has answered, nothing is wrong with it. */
export const errorOf = (validation: Validation | undefined, wrongAddress: string): string | undefined => {
  if (!validation) return undefined;
  // the form of an address is judged without the wallet, and named by a code
  const hasFailed = typeof validation.error === "object" && validation.error !== null;
  return hasFailed ? "Error: Address validation failed, please try again" : wrongAddress;
};
