/*
 * Holds the amount that the user requests and hands it to ReceivePage together with the displayed
 * address from useReceiveTab. Each validated input comes back through onValidateAmount and
 * replaces the text, the atoms and the error in one step, so that the three belong to the same
 * input.
 */
import { useState } from "react";
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import type { AmountReport } from "#app/components/inputs/index.ts";
import { DescriptionHeader } from "#app/components/layout/index.ts";
import { useService } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { ReceivePage, type RequestedAmount } from "./ReceivePage/ReceivePage.tsx";
import { useReceiveTab } from "./useReceiveTab.ts";

export const ReceiveTabHeader = () => (
  <DescriptionHeader
    description={
      <T
        id="transactions.description.receive"
        m="Each time you request a payment, create a new address to protect your privacy."
      />
    }
  />
);

/**
 * An untouched field has no amount but also no error, so nothing is reported before the user
 * types.
 */
const nothingRequested: RequestedAmount = { amount: "", amountAtomValue: null, error: { amount: null } };

const errorOf = (atoms: number) => {
  // NaN has to be tested by itself: NaN <= 0 is false, so it would otherwise pass as a valid
  // amount.
  if (Number.isNaN(atoms)) return <T id="receive.errors.invalidAmount" m="Please enter a valid amount" />;
  if (atoms <= 0) return <T id="receive.errors.negativeAmount" m="Please enter a valid amount (> 0)" />;
  return null;
};

export const ReceiveTab = () => {
  const { walletService } = useService();
  const { nextAddress, account, accountNumber, onGetNextAddressAttempt, isOnDevice } = useReceiveTab();
  const [requested, setRequested] = useState(nothingRequested);

  // This return has to stay below the hooks, which React needs in the same order on each render.
  if (!walletService) return <ErrorScreen />;
  return (
    <ReceivePage
      {...requested}
      nextAddress={nextAddress}
      account={account}
      isOnDevice={isOnDevice}
      onChooseAccount={onGetNextAddressAttempt}
      onRequestAddress={() => onGetNextAddressAttempt(accountNumber ?? 0)}
      onValidateAmount={({ value, atomValue }: Pick<AmountReport, "value" | "atomValue">) =>
        setRequested({ amount: value, amountAtomValue: atomValue, error: { amount: errorOf(atomValue) } })
      }
    />
  );
};
