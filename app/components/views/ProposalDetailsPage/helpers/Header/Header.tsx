import { StandaloneHeader } from "#app/components/layout/index.ts";
import { GOVERNANCE_ICON } from "#app/constants/quelmont.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Header.module.css";

type Props = { eligibleTicketCount?: number; isDarkTheme: boolean };

export const Header = ({ eligibleTicketCount, isDarkTheme }: Props) => (
  <StandaloneHeader
    title={<T id="proposal.details.title" m="Governance" />}
    iconType={GOVERNANCE_ICON}
    description={
      <>
        <T id="proposal.details.description" m="Your voting power: " />
        {eligibleTicketCount !== undefined && (
          <span className={classNames(styles.tickets, isDarkTheme && styles.dark)}>{eligibleTicketCount}</span>
        )}
      </>
    }
  />
);
