import { useEffect, useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { validateAddress } from "#app/actions/transactions/sending.ts";
import { useDispatch } from "#app/store/react.ts";

type Validation = Awaited<ReturnType<ReturnType<typeof validateAddress>>>;

/** The wallet's validation of an address; undefined until it has answered for exactly this text. */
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

/** The error for an invalid address; undefined until the wallet has answered. */
export const errorOf = (validation: Validation | undefined, wrongAddress: string): string | undefined => {
  if (!validation) return undefined;
  // the format is validated without the wallet, with an error code as the result
  const hasFailed = typeof validation.error === "object" && validation.error !== null;
  return hasFailed ? "Error: Address validation failed, please try again" : wrongAddress;
};
