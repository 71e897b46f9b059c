import { useState } from "react";
import { getNextAddressAttempt } from "#app/actions/accounts/addresses.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/**
 * The address to be paid at. The wallet has the next one ready as soon as this one was used, but while somebody looks at
 * it, or copies it by hand, only a wish for another address may change it.
 */
export const useReceiveTab = () => {
  const dispatch = useDispatch();
  const newest = useSelector(selectors.nextAddress);
  const account = useSelector(selectors.nextAddressAccount);
  const accountNumber = useSelector(({ control }) => control.getNextAddressResponse?.accountNumber);
  const [shown, show] = useState(newest);
  if (!shown && newest) show(newest);

  return {
    nextAddress: shown ?? newest,
    account,
    /** Also of a hidden account, which `account` leaves out. */
    accountNumber,
    onGetNextAddressAttempt: async (number: number) => {
      await dispatch(getNextAddressAttempt(number));
      show(undefined);
    },
    isOnDevice: useSelector((state) => selectors.isTrezor(state) || selectors.isLedger(state)),
  };
};
