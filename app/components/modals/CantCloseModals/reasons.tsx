/*
 * Holds one table of reasons against closing and derives the rest from it: the union of names,
 * their precedence and the lookup. String keys keep their insertion order, so moving an entry
 * changes which dialog wins when several conditions hold. A new entry also needs a condition of
 * the same name in useCantCloseModal, which looks its conditions up by these names.
 */
import type { ReactElement } from "react";
import { Link } from "react-router";
import { T } from "#app/i18n/T.tsx";

/**
 * The table is checked against this shape with satisfies rather than annotated with it, because an
 * annotation would widen the keys to string and ReasonName would lose the single names.
 */
type Reason = {
  title: ReactElement;
  /**
   * Receives the handler that leaves the dialog, for texts with a link in them. Messages without a
   * link ignore it.
   */
  message: (leave: () => void) => ReactElement;
  /** Closes anyway; without it the user can only cancel. */
  closeAnyway?: ReactElement;
  goBack: ReactElement;
};

/** The reasons against closing, and the texts of their dialogs. */
export const reasons = {
  autoBuyerRunning: {
    title: <T id="tickets.autobuyerRunning.title" m="Auto Ticket Buyer Still Running" />,
    message: () => (
      <T
        id="tickets.autobuyerRunning.message"
        m="If you proceed, it will be closed and no more tickets will be purchased."
      />
    ),
    closeAnyway: <T id="tickets.autobuyerRunning.confirmModal.closeAnyway" m="Close Anyway" />,
    goBack: <T id="tickets.autobuyerRunning.confirmModal.btnCancel" m="Cancel" />,
  },
  hasTicketFeeError: {
    title: <T id="tickets.fee.error.title" m="VSP Tickets Fee Error" />,
    // The link navigates and calls leave on the same click; without leave the dialog would stay
    // open over the page it leads to.
    message: (leave) => (
      <T
        id="tickets.fee.error.message"
        m="You have outstanding tickets that are not properly registered with a VSP. {completeRegistrationProcessLink}, otherwise these tickets will be missed if they are chosen to vote."
        values={{
          completeRegistrationProcessLink: (
            <Link to="/tickets/vspTicketsStatus" onClick={leave}>
              <T id="modal.complete.registration.process" m="Complete registration process" />
            </Link>
          ),
        }}
      />
    ),
    closeAnyway: <T id="tickets.fee.error.confirmModal.closeAnyway" m="Close Anyway" />,
    goBack: <T id="tickets.fee.error.confirmModal.btnCancel" m="Cancel" />,
  },
  accountMixerRunning: {
    title: <T id="account.mixer.running.title" m="Account mixer is running" />,
    message: () => (
      <T
        id="account.mixer.running.message"
        m="Account mixer is currently running. Ongoing mixes will be cancelled and no more Tavrel will be mixed if you proceed."
      />
    ),
    closeAnyway: <T id="tickets.mixer.running.confirmModal.closeAnyway" m="Close Anyway" />,
    goBack: <T id="account.mixer.running.btnCancel" m="Cancel" />,
  },
  purchasingTickets: {
    title: <T id="tickets.purchasing.title" m="Purchasing Tickets" />,
    message: () => (
      <T
        id="tickets.purchasing.message"
        m="Quelmont is still finalizing ticket purchases. Tickets may not be registered with the VSP if you proceed now, which can result in missed votes."
      />
    ),
    closeAnyway: <T id="tickets.purchasing.confirmModal.closeAnyway" m="Close Anyway" />,
    goBack: <T id="tickets.purchasing.confirmModal.btnCancel" m="Cancel" />,
  },
  dexOrdersOpen: {
    title: <T id="dex.openorders.title" m="DEX Open Orders" />,
    // As the last key, this reason is shown only if none of the four above applies. It has no
    // closeAnyway, so its dialog gets a single button, Go back.
    message: () => (
      <T
        id="dex.openorders.message"
        m="There are currently open orders still being managed on the DEX.  Please wait until all orders are finished executing before closing.  If you close before the orders are executed, you will not finish the trade and may be penalized."
      />
    ),
    goBack: <T id="dex.openorders.confirmModal.goback" m="Go back" />,
  },
} satisfies Record<string, Reason>;

export type ReasonName = keyof typeof reasons;

/** Only the first reason that applies is shown. */
export const order = Object.keys(reasons) as ReasonName[];

/**
 * The return type widens the entry to Reason, so callers can read closeAnyway although
 * dexOrdersOpen does not have it.
 */
export const reasonOf = (name: ReasonName): Reason => reasons[name];
