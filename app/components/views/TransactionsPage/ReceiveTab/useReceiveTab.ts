import { useState } from "react";
import { getNextAddressAttempt } from "#app/actions/accounts/addresses.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/**
 * The displayed receiving address. The wallet has a new one as soon as this one was used, but the displayed one changes
 * only on request, because the user may be copying it.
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
    /** Set also for a hidden account, which `account` leaves out. */
    accountNumber,
    onGetNextAddressAttempt: async (number: number) => {
      await dispatch(getNextAddressAttempt(number));
      show(undefined);
    },
    isOnDevice: useSelector(selectors.isHardwareWallet),
  };
};
