/*
 * Puts the ticket purchase page together from its parts. The hook usePurchaseTab is called once;
 * its result decides which parts appear and is spread as props into the form for manual purchases.
 * The stake information, the unsigned tickets and the auto-buyer get no props and look after their
 * own data. In SPV mode a warning takes the form's place while the next price is unknown, but the
 * auto-buyer stays on the page.
 */
import { EnableExternalRequestButton } from "#app/components/buttons/index.ts";
import { ShowWarning, Subtitle } from "#app/components/shared/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { EXTERNALREQUEST_STAKEPOOL_LISTING } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { usePurchaseTab } from "./hooks/usePurchaseTab.ts";
import { PrivacyInfo } from "./PrivacyInfo.tsx";
import styles from "./PurchaseTab.module.css";
import { PurchaseTicketsForm } from "./PurchaseTicketsForm/PurchaseTicketsForm.tsx";
import { StakeInfo } from "./StakeInfo/StakeInfo.tsx";
import { TicketAutoBuyer } from "./TicketAutoBuyer/TicketAutoBuyer.tsx";
import { UnsignedTickets } from "./UnsignedTickets/UnsignedTickets.tsx";

/** In SPV mode, the wallet learns the price of the next interval only with its first block. */
const UNKNOWN_PRICE_BLOCKS = 2;

/**
 * An offer rather than a barrier: the purchase form is still drawn below it, where a VSP can be
 * typed in by hand.
 */
const EnableVSP = ({ onEnabled }: { onEnabled: () => void }) => (
  <div className={styles.enableVSPWrapper}>
    <p className={styles.enableVSPMessage}>
      <T
        id="purchase.vsp.enableListing.description"
        m="VSP listing from external API endpoint is currently disabled. Please enable the access to this third party service or manually configure the VSP."
      />
    </p>
    <EnableExternalRequestButton requestType={EXTERNALREQUEST_STAKEPOOL_LISTING} onClick={onEnabled}>
      <T id="purchase.vsp.enableListing.button" m="Enable VSP Listing" />
    </EnableExternalRequestButton>
  </div>
);

/** Buys tickets manually or with the auto-buyer. */
export const PurchaseTab = () => {
  // Called here and not in the form, so the number of tickets survives when the warning replaces
  // the form for a block.
  const purchase = usePurchaseTab();
  // The form gives way only at exactly two remaining blocks; with three or with one it is shown.
  const { spvMode, blocksNumberToNextTicket, mixedAccount, changeAccount } = purchase;
  return (
    <div className={styles.purchaseTicketArea}>
      <StakeInfo />
      {!purchase.isVSPListingEnabled && <EnableVSP onEnabled={purchase.onVSPListingEnabled} />}
      <Subtitle
        title={<T id="purchase.subtitle" m="Purchase Tickets" />}
        docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#purchase-tickets`}
      />
      {Boolean(mixedAccount && changeAccount) && <PrivacyInfo />}
      {spvMode && blocksNumberToNextTicket === UNKNOWN_PRICE_BLOCKS ? (
        <ShowWarning
          warn={
            <T
              id="spv.purchase.warn"
              m="Purchase Tickets is not available right now, because we are at the end of a ticket interval. After one block it will be available again."
            />
          }
        />
      ) : (
        <PurchaseTicketsForm {...purchase} />
      )}
      {purchase.isWatchingOnly && <UnsignedTickets />}
      <TicketAutoBuyer />
    </div>
  );
};
