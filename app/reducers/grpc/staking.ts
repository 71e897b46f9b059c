/** The wallet's stake and the ticket price. */
import type { StakeInfo, TicketPrice } from "#app/constants/records.ts";
import { none, type Requests, type Rules, type StateOf, slice } from "#app/reducers/core/slice.ts";

/**
 * Keeps the latest stake information and the latest ticket price, each replaced as a whole by a
 * successful request. `GETVSPTICKETSTATUS` has its type here but no rule: the transactions slice
 * handles its success and updates the tickets in its lists.
 */
const fields = {
  application: {},
  wallet: {
    getStakeInfoResponse: none<StakeInfo>(),
    getTicketPriceResponse: none<TicketPrice>(),
  },
};

export type StakingPayloads = Requests<"GETSTAKEINFO" | "GETTICKETPRICE" | "GETVSPTICKETSTATUS"> & {
  GETSTAKEINFO_SUCCESS: { getStakeInfoResponse: StakeInfo };
  GETTICKETPRICE_SUCCESS: { getTicketPriceResponse: TicketPrice };
};

export const staking = slice(fields, {
  GETSTAKEINFO_SUCCESS: ({ getStakeInfoResponse }) => ({ getStakeInfoResponse }),
  GETTICKETPRICE_SUCCESS: ({ getTicketPriceResponse }) => ({ getTicketPriceResponse }),
} satisfies Rules<StateOf<typeof fields>, StakingPayloads>);
