/*
 * Lets the user pick two different accounts, one for mixed and one for unmixed coins, from cards
 * with each account's coinjoin sum. The two choices are local state, and choosing an account for
 * one role takes it away from the other. Continue hands both numbers to the caller, which stores
 * them and renames the accounts; Skip changes nothing.
 */
import { useState } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { Checkbox } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { SetupStep } from "../SetupStep/SetupStep.tsx";
import styles from "./SetMixedAcctPage.module.css";

/**
 * The account's number and the sum of its coinjoin outputs. The sum is shown as it is, without a
 * conversion to another unit.
 */
export type AccountCoinjoinSum = { acctIdx: number; coinjoinSum: number };

type Props = {
  coinjoinSumByAcct: readonly AccountCoinjoinSum[];
  /**
   * Called only with two defined and different account numbers. The order matters: mixed first,
   * change second.
   */
  onSubmit: (mixedAccount: number, changeAccount: number) => void;
  cancel: () => void;
};

/** Asks which accounts of a restored wallet belonged to the mixer, if it has any candidates. */
export const SetMixedAcctPage = ({ coinjoinSumByAcct, onSubmit, cancel }: Props) => {
  // Account numbers and not positions in the list. Undefined means that nothing is chosen.
  const [mixedAcctIdx, setMixedAcctIdx] = useState<number>();
  const [changeAcctIdx, setChangeAcctIdx] = useState<number>();
  // Compares with undefined because 0 is a number too. That the accounts differ needs no test
  // here, since the two functions below never leave the same account in both roles.
  const isValid = mixedAcctIdx !== undefined && changeAcctIdx !== undefined;

  // With account 1 as the unmixed one, choosing 1 here clears that role and leaves mixed = 1, so
  // Continue is disabled until another unmixed account is chosen. Choosing the same account twice
  // keeps it; a click doesn't clear its own role.
  const chooseMixed = (account: number) => {
    if (changeAcctIdx === account) setChangeAcctIdx(undefined);
    setMixedAcctIdx(account);
  };
  // The mirror image of chooseMixed: the latest click wins, and the other role loses the account.
  const chooseChange = (account: number) => {
    if (mixedAcctIdx === account) setMixedAcctIdx(undefined);
    setChangeAcctIdx(account);
  };

  // Account 0 has a card but no checkboxes, so it can't get a role. A wallet needs two further
  // accounts in the list before Continue can be enabled; with fewer, Skip is the way on.
  return (
    <SetupStep
      isWide
      title={<T id="getstarted.setAccount.title" m="Set Mixed Account" />}
      description={
        <T
          id="getstarted.setAccount.description"
          m="Looks like you have accounts with coinjoin outputs. Past account names cannot be restored during Recovery, so it is not possible to know which account was the mixed account. You can set a mixed and unmixed account now or this can be done later on the privacy page. With this action the chosen accounts will be renamed."
        />
      }
      buttons={
        <>
          <KeyBlueButton
            disabled={!isValid}
            onClick={() => {
              // The button is already disabled in the other case. The check lets TypeScript see
              // that both numbers are defined.
              if (isValid) onSubmit(mixedAcctIdx, changeAcctIdx);
            }}
          >
            <T id="getstarted.setAccount.continue" m="Continue" />
          </KeyBlueButton>
          <InvisibleButton onClick={cancel}>
            <T id="getstarted.setAccount.skip" m="Skip" />
          </InvisibleButton>
        </>
      }
    >
      {mixedAcctIdx !== undefined && (
        <div>
          <T id="getstarted.setAcct.mixedAcct" m="Mixed Account: {value}" values={{ value: mixedAcctIdx }} />
        </div>
      )}
      {changeAcctIdx !== undefined && (
        <div>
          <T id="getstarted.setAcct.changAcct" m="Unmixed Account: {value}" values={{ value: changeAcctIdx }} />
        </div>
      )}
      <div className={styles.cardsWrapper}>
        {coinjoinSumByAcct.map(({ acctIdx, coinjoinSum }) => (
          <div key={acctIdx} className={styles.card}>
            <div className={styles.accountLabel}>
              <span className={styles.accountIcon} />
              <T id="getstarted.setAccount.acctIdxRow" m="Account {acctIdx}" values={{ acctIdx: String(acctIdx) }} />
            </div>
            <div className={styles.coinjoinSum}>
              <T
                id="getstarted.setAccount.sumCoinjoin"
                m="Coinjoin Sum outputs: {coinjoinSum}"
                values={{ coinjoinSum: String(coinjoinSum) }}
              />
            </div>
            {acctIdx !== 0 && (
              <div className={styles.checkboxRow}>
                <Checkbox
                  id={`mixed${acctIdx}`}
                  label={<T id="getstarted.setAccount.mix" m="Set Mixed Account" />}
                  checked={mixedAcctIdx === acctIdx}
                  onChange={() => chooseMixed(acctIdx)}
                />
                <Checkbox
                  id={`change${acctIdx}`}
                  label={<T id="getstarted.setAccount.change" m="Set Unmixed Account" />}
                  checked={changeAcctIdx === acctIdx}
                  onChange={() => chooseChange(acctIdx)}
                />
              </div>
            )}
          </div>
        ))}
      </div>
      {!isValid && (
        <p className={styles.hint}>
          <T
            id="getstarted.setAccount.isValidMessage"
            m="You need to set a mixed and unmixed account, and they can not be the same"
          />
        </p>
      )}
    </SetupStep>
  );
};
