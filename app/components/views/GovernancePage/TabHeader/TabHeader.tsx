/*
 * Provides the description shared by the governance screens and a header that shows nothing but
 * this description.
 */
import { DescriptionHeader } from "#app/components/layout/index.ts";
import { BalanceDisplay } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The description below the title of all governance screens. */
export const GovernanceDescription = () => {
  // A balance of zero or one that isn't there leaves out the whole line. The Boolean conversion
  // below matters, since React would print a bare 0 as text.
  const treasuryBalance = useSelector(selectors.treasuryBalance);
  return (
    <>
      <T id="governance.description" m="Governance aspects of Tavrel." />
      {Boolean(treasuryBalance) && (
        <div>
          <T
            id="governance.treasury_balance"
            m="Available Treasury Balance: {treasuryBalance}"
            values={{ treasuryBalance: <BalanceDisplay key="balance" amount={treasuryBalance} /> }}
          />
        </div>
      )}
    </>
  );
};

/**
 * For screens that need no title of their own above the description.
 */
export const TabHeader = () => <DescriptionHeader description={<GovernanceDescription />} />;
