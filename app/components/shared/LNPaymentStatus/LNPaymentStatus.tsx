/*
 * Maps a payment's status to a coloured tag. Pending and failed are matched explicitly; every
 * other string takes the default and shows as Confirmed, so a new status needs its own case here.
 */
import { PAYMENT_STATUS_FAILED, PAYMENT_STATUS_PENDING } from "#app/constants/quelmont.ts";
import { StatusTag } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";

export const LNPaymentStatus = ({ status }: { status: string }) => {
  switch (status) {
    case PAYMENT_STATUS_PENDING:
      return <StatusTag type="bluePending" text={<T id="ln.LNPaymentStatus.pending" m="Pending" />} />;
    case PAYMENT_STATUS_FAILED:
      return <StatusTag type="orangeNegativeCircled" text={<T id="ln.LNPaymentStatus.failed" m="Failed" />} />;
    default:
      return <StatusTag type="greenCheck" text={<T id="ln.LNPaymentStatus.confirmed" m="Confirmed" />} />;
  }
};
