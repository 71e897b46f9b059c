/*
 * Puts the heading and the content of a row into an accordion, whose open state is kept by the
 * caller. The imported account can't be expanded unless there are tickets.
 */
import type { ReactNode } from "react";
import { VerticalAccordion } from "#app/components/shared/index.ts";
import { Header, type HeaderProps, isImported } from "../Header/Header.tsx";
import styles from "./AccountRowContent.module.css";

type Props = HeaderProps & { isShowingDetails: boolean; onToggleShowDetails: () => void; children: ReactNode };

export const AccountRowContent = ({ isShowingDetails, onToggleShowDetails, children, ...header }: Props) => {
  // Picked by name because the caller spreads its whole row state into the props. Callbacks that
  // are new at each rendering would otherwise reach `Header` and defeat its `memo`.
  const { account, mixedAccount, changeAccount, hidden, hasTickets } = header;
  return (
    <VerticalAccordion
      header={<Header {...{ account, mixedAccount, changeAccount, hidden, hasTickets }} />}
      show={isShowingDetails}
      onToggleAccordion={onToggleShowDetails}
      disabled={isImported(account) && !hasTickets}
      className={styles.row}
      childrenClassName={styles.details}
      arrowClassName={styles.accordionArrow}
      activeArrowClassName={styles.activeAccordionArrow}
    >
      {children}
    </VerticalAccordion>
  );
};
