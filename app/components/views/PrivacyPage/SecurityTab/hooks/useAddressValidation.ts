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
