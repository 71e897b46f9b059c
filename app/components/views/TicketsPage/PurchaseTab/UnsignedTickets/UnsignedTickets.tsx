/*
 * Lists the split transaction and then the tickets, as the store holds them.
 */
import { UnsignedTx } from "#app/components/shared/index.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import styles from "./UnsignedTickets.module.css";

/** The unsigned tickets that a watching-only wallet bought last, for signing elsewhere. */
export const UnsignedTickets = () => {
  const splitTx = useSelector(selectors.splitTx);
  const tickets = useSelector(selectors.ticketsList);
  // Without a split transaction nothing is shown, whatever `ticketsList` holds.
  if (!splitTx) return null;
  // Each ticket is its own React key, so the list must hold no duplicates. Titles count from 1.
  return (
    <div className={styles.unsignedTickets}>
      <UnsignedTx title={<T id="purchase.splitTx" m="Split Tx:" />} tx={splitTx} />
      {tickets.map((ticket, index) => (
        <UnsignedTx
          key={ticket}
          title={<T id="purchase.unsignedTickets" m="Unsigned Ticket {number}" values={{ number: index + 1 }} />}
          tx={ticket}
        />
      ))}
    </div>
  );
};
