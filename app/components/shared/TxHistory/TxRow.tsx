/*
 * Chooses the row component for a transaction and wraps it in the clickable `Row`. `kindOf`
 * classifies the record, `timeOf` formats the timestamp that suits it, and a click passes the hash
 * to `onOpen`. The deep comparison by `isEqual` accepts a new but equal record, yet compares
 * functions by identity, so the owner must keep `onOpen` and `tsDate` stable.
 */
import { isEqual } from "es-toolkit";
import { memo } from "react";
import { useIntl } from "react-intl";
import { shortDatetimeFormatter } from "#app/helpers/dateFormat.ts";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { isLive, kindOf } from "./kinds.ts";
import { LiveStakeTxRow } from "./LiveStakeTxRow.tsx";
import { RegularTxRow } from "./RegularTxRow.tsx";
import { Row } from "./Row.tsx";
import { StakeTxRow } from "./StakeTxRow.tsx";

type Props = {
  tx: NormalizedWalletTransaction;
  tsDate: (seconds: number) => Date;
  overview?: boolean;
  active: boolean;
  onOpen: (txHash: string) => void;
};

/** One transaction with the row for its type. Renders again only when its record changes. */
export const TxRow = memo(({ tx, tsDate, overview, active, onOpen }: Props) => {
  const { timeZone } = useIntl();
  // A timestamp of 0 counts as missing, like null.
  const timeOf = (seconds?: number | null) =>
    seconds ? shortDatetimeFormatter.format(tsDate(seconds), timeZone) : undefined;
  const kind = kindOf(tx);
  const shared = { kind, overview };
  // `isStake` is tested first because it also narrows `tx` to the type that each row expects.
  const content = () => {
    if (!tx.isStake) return <RegularTxRow {...shared} tx={tx} time={timeOf(tx.timestamp)} />;
    if (isLive(kind)) return <LiveStakeTxRow {...shared} tx={tx} time={timeOf(tx.enterTimestamp)} />;
    return <StakeTxRow {...shared} tx={tx} leaveTime={timeOf(tx.leaveTimestamp)} />;
  };
  return (
    <Row pending={tx.isPending} overview={overview} active={active} onClick={() => onOpen(tx.txHash)}>
      {content()}
    </Row>
  );
}, isEqual);
