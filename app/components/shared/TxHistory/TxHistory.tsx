import { useCallback, useMemo, useState } from "react";
import { required } from "#app/helpers/required.ts";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { push } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { VisibleRows } from "../VisibleRows/VisibleRows.tsx";
import { TxRow } from "./TxRow.tsx";

type Props = {
  /** Empty entries are left out. */
  transactions?: readonly (NormalizedWalletTransaction | null | undefined)[];
  /** The largest number of entries; 0 for all. */
  limit?: number;
  /** The compact layout. */
  overview?: boolean;
  tsDate: (seconds: number) => Date;
  /** The parent route of the transactions' pages; by default the current route. */
  path?: string;
};

const ROW_HEIGHT = 54;
const OVERVIEW_ROW_HEIGHT = 63;

const keyOf = (tx: NormalizedWalletTransaction) => `${(tx.isStake && tx.spenderHash) || ""} ${tx.txHash}`;

const NONE: readonly NormalizedWalletTransaction[] = [];

/** Lists transactions or tickets in the given order. A click opens the details below the current route. */
export const TxHistory = ({ transactions = NONE, limit, overview, tsDate, path }: Props) => {
  const dispatch = useDispatch();
  const { pathname } = useSelector(selectors.location);
  const place = path ?? pathname;
  const [activeRow, setActiveRow] = useState<string>();
  const open = useCallback(
    (txHash: string) => {
      setActiveRow(txHash);
      dispatch(push(`${place}/${txHash}`));
    },
    [dispatch, place],
  );

  // memoised, so that a hundred thousand rows are not filtered again when one of them is marked
  const { listed, listedAt, keyAt } = useMemo(() => {
    const wanted = limit ? transactions.slice(0, limit) : transactions;
    // copying a long list takes much longer than reading it
    const listed = wanted.every((tx) => tx != null) ? wanted : wanted.filter((tx) => tx != null);
    const listedAt = (index: number) => required(listed[index], "transaction in this row");
    return { listed, listedAt, keyAt: (index: number) => keyOf(listedAt(index)) };
  }, [transactions, limit]);
  const row = (tx: NormalizedWalletTransaction) => (
    <TxRow tx={tx} tsDate={tsDate} overview={overview} active={tx.txHash === activeRow} onOpen={open} />
  );
  return (
    <VisibleRows
      count={listed.length}
      keyOf={keyAt}
      rowHeight={overview ? OVERVIEW_ROW_HEIGHT : ROW_HEIGHT}
      row={(index) => row(listedAt(index))}
    />
  );
};
