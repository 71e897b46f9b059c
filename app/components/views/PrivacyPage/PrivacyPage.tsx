/*
 * Draws the privacy page as tabs below a common title. PrivacyPage reads the wallet's state
 * through usePrivacyPage and decides from it which tabs TabbedPage gets. The tabs are constants
 * outside the components and can't carry state, so their shared header calls the same hook itself
 * to learn the account names.
 */
import { DescriptionHeader, type PageTab, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { SECURITY_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./PrivacyPage.module.css";
import { Privacy } from "./PrivacyTab/index.ts";
import { SecurityTab } from "./SecurityTab/index.ts";
import { usePrivacyPage } from "./usePrivacyPage.ts";

const PrivacyPageHeader = () => (
  <TitleHeader
    iconType={SECURITY_ICON}
    title={<T id="privacypage.title" m="Privacy and Security" />}
    docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#privacy-and-security`}
  />
);

/**
 * The accounts are named in the text only if both names are known. With one of them missing, the
 * general wording is used, so no placeholder is left empty.
 */
const PrivacyTabHeader = () => {
  const { mixedAccountName, changeAccountName } = usePrivacyPage();
  return (
    <DescriptionHeader
      description={
        mixedAccountName && changeAccountName ? (
          <T
            id="privacy.description"
            m={
              "Improve the anonymity of your Tavrel.\nFunds in {unmixedAccount} are sent to {mixedAccount} once mixed."
            }
            values={{
              unmixedAccount: <span className={styles.highlighted}>{changeAccountName}</span>,
              mixedAccount: <span className={styles.highlighted}>{mixedAccountName}</span>,
            }}
          />
        ) : (
          <T
            id="privacy.description.brandnew.wallet"
            m={
              "Improve the anonymity of your Tavrel.\nFunds in the unmixed account are sent to the mixed account once mixed."
            }
          />
        )
      }
    />
  );
};

/**
 * Shared by all renders, so PrivacyPage spreads it into a new object to set disabled instead of
 * changing it.
 */
const privacyTab: PageTab = {
  path: "/privacy/mixing",
  content: Privacy,
  header: PrivacyTabHeader,
  label: <T id="privacy.tab.privacy" m="Privacy" />,
};
const securityTab: PageTab = {
  path: "/privacy/security",
  content: SecurityTab,
  header: PrivacyTabHeader,
  label: <T id="privacy.tab.security.center" m="Security Center" />,
};

/**
 * The mixer, and the tools for messages and addresses. The mixer is not available with a Trezor, because it needs the
 * private keys.
 */
export const PrivacyPage = () => {
  // A Trezor decides first, and privacyEnabled then has no effect. Otherwise the mixer's tab stays
  // in the list but is disabled without privacy, and the page's test expects only the Security
  // Center to be shown.
  const { privacyEnabled, isTrezor } = usePrivacyPage();
  return (
    <TabbedPage
      isColumn
      header={<PrivacyPageHeader />}
      tabs={isTrezor ? [securityTab] : [{ ...privacyTab, disabled: !privacyEnabled }, securityTab]}
    />
  );
};
