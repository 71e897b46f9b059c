/*
 * Lets the user choose an account, a VSP and a number of tickets, and starts the purchase. The
 * choices live in the purchase object from usePurchaseTab; only the displayed fee is state of the
 * form. Each render derives the total and the validity from these values, and PurchaseButton turns
 * the validity into a button that fits the kind of wallet. Buttons, arrow keys and typing all
 * change the number through countAfter, so the same rules hold for each of them.
 */
import { type KeyboardEvent, type ReactNode, useId, useState } from "react";
import { CvUiButton, TicketPurchaseModalButton } from "#app/components/buttons/index.ts";
import { AccountsSelect, NumTicketsInput, VSPSelect } from "#app/components/inputs/index.ts";
import { Balance } from "#app/components/shared/index.ts";
import { Checkbox, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { Purchase } from "../hooks/usePurchaseTab.ts";
import styles from "./PurchaseTicketsForm.module.css";
import { countAfter } from "./ticketCount.ts";

/**
 * Shared by the three variants of the button, so they read the same.
 */
const purchaseLabel = <T id="purchaseTickets.purchaseBtn" m="Purchase" />;

type FieldProps = { label: ReactNode; children: (labelId: string) => ReactNode };

/**
 * The children are a function because the id is created here, while the input that needs it for
 * aria-labelledby is made by the caller.
 */
const Field = ({ label, children }: FieldProps) => {
  const labelId = useId();
  return (
    <div>
      <div id={labelId} className={styles.rowLabel}>
        {label}
      </div>
      {children(labelId)}
    </div>
  );
};

/** The form for a ticket purchase: the account, the number of tickets, and the VSP. */
export const PurchaseTicketsForm = (purchase: Purchase) => {
  const { account, vsp, numTicketsToBuy, ticketPrice, availableVSPs, rememberedVspHost } = purchase;
  // Runs only when the form is mounted: a fee already reported by the VSP goes before the one in
  // the listing, and ?? lets a reported 0 stand. Later changes come from VSPSelect through
  // setVspFee.
  const [vspFee, setVspFee] = useState(
    () => purchase.reportedFee ?? availableVSPs.find(({ host }) => host === vsp?.host)?.vspData.feepercentage,
  );
  // The number of tickets is kept as text, and an empty field counts as 0. An unknown price also
  // makes the total 0, so the total alone does not show that a purchase is possible.
  const total = Number(numTicketsToBuy) * (ticketPrice ?? 0);
  const spendable = account?.spendable ?? 0;
  // Spending everything is allowed: three tickets at 10 with 30 spendable leave 0.
  const isAffordable = total <= spendable;
  // A VSP without a loaded key is not complete yet, so the button stays disabled until the key
  // arrives.
  const isComplete = Boolean(account && vsp?.host && vsp.pubkey && Number(numTicketsToBuy) > 0);
  // The price is checked separately, because with an unknown price the total of 0 would pass as
  // affordable.
  const isValid = isComplete && ticketPrice !== undefined && isAffordable;

  // An edit is "more", "less" or { typed }, and countAfter works out the new text from the current
  // one.
  const change = (edit: Parameters<typeof countAfter>[1]) =>
    purchase.setNumTicketsToBuy(countAfter(numTicketsToBuy, edit));
  const handleOnKeyDown = (event: KeyboardEvent) => {
    // Other keys pass through untouched, so that digits and editing keys still reach the field.
    if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
    // Otherwise the browser would also move the caret within the text.
    event.preventDefault();
    change(event.key === "ArrowUp" ? "more" : "less");
  };

  return (
    <>
      <div className={styles.purchaseForm}>
        <div className={styles.inputAddress}>
          <Field label={<T id="purchaseTickets.accountFrom" m="Account" />}>
            {(labelId) => (
              <AccountsSelect
                selectWithBigFont
                className={styles.accountSelectInput}
                ariaLabelledBy={labelId}
                account={account}
                filterAccounts={purchase.notMixedAccounts}
                onChange={purchase.setAccount}
              />
            )}
          </Field>
          <Field label={<T id="purchaseTickets.vspFrom" m="VSP" />}>
            {(labelId) => (
              <VSPSelect
                selectWithBigFont
                className={styles.accountSelectInput}
                ariaLabelledBy={labelId}
                options={availableVSPs}
                value={vsp}
                onChange={purchase.setVSP}
                setVspFee={setVspFee}
                isDisabled={Boolean(rememberedVspHost)}
              />
            )}
          </Field>
          {vsp && (
            <Checkbox
              id="rememberVspHost"
              className={styles.rememberVspCheckBox}
              label={<T id="purchaseTickets.alwaysUseThisVSP" m="Always use this VSP" />}
              checked={Boolean(rememberedVspHost)}
              onChange={purchase.toggleRememberVspHostCheckBox}
            />
          )}
        </div>
        <div className={styles.inputAmount}>
          <Field label={<T id="purchaseTickets.ticketAmount" m="Amount" />}>
            {(labelId) => (
              <NumTicketsInput
                id="numTicketsToBuy"
                ariaLabelledBy={labelId}
                required
                showErrors
                hideIcons
                numTickets={numTicketsToBuy}
                incrementNumTickets={() => change("more")}
                decrementNumTickets={() => change("less")}
                onChangeNumTickets={(typed) => change({ typed })}
                onKeyDown={handleOnKeyDown}
                invalid={!isAffordable}
                invalidMessage={<T id="purchaseTickets.errors.insufficientBalance" m="Not enough funds" />}
              />
            )}
          </Field>
        </div>
      </div>
      <div className={styles.buttonsArea}>
        {isValid && (
          <div className={styles.inputValidMessageArea}>
            <div>
              {vspFee === undefined ? (
                <T id="vsp.feeUnknown" m="Fee: unknown" />
              ) : (
                <>
                  <T id="purchaseTickets.vspFee" m="VSP Fee" />: <span className={styles.vspFee}>{vspFee} %</span>
                </>
              )}
            </div>
            <div>
              <T
                id="purchaseTickets.validMsg"
                m="Total: {amount} Remaining: {remaining}"
                values={{
                  amount: <Amount key="amount" atoms={total} />,
                  remaining: <Amount key="remaining" atoms={spendable - total} />,
                }}
              />
            </div>
          </div>
        )}
        <PurchaseButton {...purchase} isValid={isValid} />
      </div>
    </>
  );
};

/**
 * Takes atoms, the unit in which the price and the spendable balance are kept.
 */
const Amount = ({ atoms }: { atoms: number }) => (
  <Balance flat amount={atoms} classNameWrapper={styles.validMsgBalance} />
);

/**
 * The order of the cases matters: loading hides all else, and a running auto-buyer blocks the
 * purchase for watching-only wallets too.
 */
const PurchaseButton = (props: Purchase & { isValid: boolean }) => {
  const { isLoading, isValid, isWatchingOnly, ticketAutoBuyerRunning, onPurchaseTicket } = props;
  if (isLoading) return <CvUiButton loading />;
  if (ticketAutoBuyerRunning) {
    // the auto-buyer would use the same coins; a mixer pauses for the purchase
    return (
      <Tooltip
        contentClassName={styles.disabledTooltip}
        content={
          <T
            id="tickets.purchase.running"
            m="Privacy Mixer or Autobuyer running, please shut them off before purchasing a ticket."
          />
        }
      >
        <CvUiButton disabled>{purchaseLabel}</CvUiButton>
      </Tooltip>
    );
  }
  // This wallet holds no private keys, so there is no passphrase to ask for. PurchaseTab draws
  // UnsignedTickets for the same kind of wallet.
  if (isWatchingOnly) {
    return (
      <CvUiButton disabled={!isValid} onClick={() => onPurchaseTicket("")}>
        {purchaseLabel}
      </CvUiButton>
    );
  }
  // Signing needs the private passphrase, so the button opens a dialog first. An empty passphrase
  // does not start a purchase.
  return (
    <TicketPurchaseModalButton
      modalTitle={<T id="tickets.purchaseConfirmation" m="Ticket Purchase Confirmation" />}
      modalClassName={styles.passphraseModal}
      buttonLabel={purchaseLabel}
      disabled={!isValid}
      onSubmit={(passphrase) => passphrase && onPurchaseTicket(passphrase)}
    />
  );
};
