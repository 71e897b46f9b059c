/*
 * Shows fixed amounts in the forms that Balance and BalanceDisplay offer, without a store around
 * them.
 */
import { Balance } from "#app/components/shared/Balance/index.ts";
import BalanceDisplay from "#app/components/shared/BalanceDisplay/index.ts";
import { Sample } from "#test/gallery/Sample.tsx";

export const title = "Amounts";

/**
 * The amount 123,456,789 appears plain, flat and in BalanceDisplay, so the three can be compared.
 * Another amount is negative, to show the sign.
 */
export default () => (
  <>
    <Sample title="Balance">
      <Balance amount={123_456_789} />
      <Balance amount={-5_000_000_000} bold />
      <Balance amount={123_456_789} flat />
      <Balance amount={150_000_000} noSmallAmount />
      <BalanceDisplay amount={123_456_789} />
    </Sample>
    <Sample title="As a title">
      <div style={{ fontSize: 27, lineHeight: "34px" }}>
        <Balance amount={4_212_345_678_900} title bold />
      </div>
    </Sample>
  </>
);
