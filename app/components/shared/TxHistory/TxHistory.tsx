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
  /** How many entries count; 0 for all. */
  limit?: number;
  /** The compact form. */
  overview?: boolean;
  tsDate: (seconds: number) => Date;
  /** Below which each has its page; by default the current place. */
  path?: string;
};

const ROW_HEIGHT = 54;
const OVERVIEW_ROW_HEIGHT = 63;

const keyOf = (tx: NormalizedWalletTransaction) => `${(tx.isStake && tx.spenderHash) || ""} ${tx.txHash}`;

const NONE: readonly NormalizedWalletTransaction[] = [];

/** Transactions or tickets, in the order given. A click opens one of them on a page below the current one. */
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

  // a hundred thousand rows are not to be counted anew when one of them is marked
  const { listed, listedAt, keyAt } = useMemo(() => {
    const listed = (limit ? transactions.slice(0, limit) : transactions).filter((tx) => tx != null);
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
