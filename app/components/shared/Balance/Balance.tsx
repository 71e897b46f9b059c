import { useIntl } from "react-intl";
import { TAV } from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Balance.module.css";
import { useBalance } from "./useBalance.ts";

export type BalanceProps = {
  /** Atoms. An invalid number is shown as zero. */
  amount?: number | string | null;
  bold?: boolean;
  /** Unit and small decimals have the size of the surrounding text. */
  flat?: boolean;
  /** Sizes of unit and small decimals for a large number. */
  title?: boolean;
  noSmallAmount?: boolean;
  hideCurrency?: boolean;
  classNameWrapper?: string;
  classNameAmount?: string;
  classNameSecondary?: string;
  classNameUnit?: string;
};

/**
 * Splits an amount into the coins with two decimals, and six more digits, of which up to three trailing zeros are
 * removed.
 */
const splitCoins = (atoms: number) => {
  const coins = (atoms / UNIT_DIVISOR).toFixed(8);
  return { large: Number(coins.slice(0, -6)), small: coins.slice(-6).replace(/0{1,3}$/, "") };
};

/** An amount in the display unit. */
export const Balance = ({
  amount,
  bold,
  flat,
  title,
  noSmallAmount,
  hideCurrency,
  classNameWrapper,
  classNameAmount,
  classNameSecondary,
  classNameUnit,
}: BalanceProps) => {
  const { currencyDisplay } = useBalance();
  const { formatNumber } = useIntl();
  const atoms = Number(amount) || 0;
  const size = flat ? styles.base : title ? styles.title : styles.small;
  const isBold = bold && "bold";
  if (currencyDisplay !== TAV) {
    return (
      <div className={classNameWrapper}>
        <span className={classNames(size, isBold)}>{formatNumber(atoms, { maximumFractionDigits: 0 })}</span>
        {!hideCurrency && <span className={classNames(size, classNameUnit)}> atoms</span>}
      </div>
    );
  }
  const { large, small } = splitCoins(Math.trunc(atoms) || 0);
  return (
    <div className={classNameWrapper}>
      <span className={classNames(classNameAmount, isBold)}>
        {formatNumber(large, { minimumFractionDigits: 2, maximumFractionDigits: 2 })}
      </span>
      {!noSmallAmount && <span className={classNames(size, classNameSecondary, isBold)}>{`${small} `}</span>}
      {!hideCurrency && <span className={classNames(size, noSmallAmount && styles.apart, classNameUnit)}>TAV</span>}
    </div>
  );
};
