/** The filters for tickets by the status of their VSP fee. */
import type { FilterOption } from "#app/components/buttons/index.ts";
import {
  VSP_FEE_PROCESS_CONFIRMED,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_STARTED,
} from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import type { VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";

/**
 * This order is used for the options of the filter, and by useVSPTicketsList for requesting and
 * listing the tickets.
 */
export const feeStatuses: readonly VSPFeeStatus[] = [
  VSP_FEE_PROCESS_STARTED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_CONFIRMED,
];

/**
 * A fee status needs an entry here as well as in feeStatuses, which is mapped to these labels
 * below.
 */
const labels = {
  [VSP_FEE_PROCESS_STARTED]: <T id="vsp.ticket.vsp.fee.started" m="Unpaid Fee" />,
  [VSP_FEE_PROCESS_PAID]: <T id="vsp.ticket.vsp.fee.paid" m="Paid Fee" />,
  [VSP_FEE_PROCESS_ERRORED]: <T id="vsp.ticket.vsp.fee.errored" m="Fee Error" />,
  [VSP_FEE_PROCESS_CONFIRMED]: <T id="vsp.ticket.vsp.fee.confirmed" m="Confirmed Fee" />,
};

/**
 * The value null means no filter. It has the key "all", since the other keys are the statuses
 * themselves.
 */
export const ticketTypes: readonly FilterOption<VSPFeeStatus | null>[] = [
  { key: "all", value: null, label: <T id="vsptickets.type.all" m="All" /> },
  ...feeStatuses.map((status) => ({ key: status, value: status, label: labels[status] })),
];
