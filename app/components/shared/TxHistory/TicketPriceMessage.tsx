/*
 * Builds the tooltip text that joins the "Ticket Price" label and the amount; `memo` skips drawing
 * while the price is the same number.
 */
import { memo } from "react";
import { T } from "#app/i18n/T.tsx";
import { Balance } from "../Balance/index.ts";

export const TicketPriceMessage = memo(({ ticketPrice }: { ticketPrice?: number }) => (
  <T
    id="ticket.priceMessage"
    m="{ticketPriceLabel}: {ticketPrice}"
    values={{
      ticketPriceLabel: <T key="label" id="ticket.priceLabel" m="Ticket Price" />,
      ticketPrice: <Balance key="price" amount={ticketPrice} />,
    }}
  />
));
