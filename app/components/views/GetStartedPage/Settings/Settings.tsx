/*
 * Puts the connectivity, general and privacy tabs of the settings page into the start screens. The
 * tabs are the same components that the normal settings use, given other class names for this
 * layout. Before they reach the tabbed page, each tab's content is wrapped so that it begins with
 * a button that leaves the settings.
 */
import type { ReactNode } from "react";
import { InvisibleButton } from "#app/components/buttons/index.ts";
import { type PageTab, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { ConnectivitySettingsTab } from "#app/components/views/SettingsPage/ConnectivitySettingsTab/index.ts";
import { GeneralSettingsTab } from "#app/components/views/SettingsPage/GeneralSettingsTab/index.ts";
import { PrivacyandSecuritySettingsTab } from "#app/components/views/SettingsPage/PrivacyandSecuritySettingsTab/index.ts";
import { useTheme } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { GoBackMsg } from "../messages/index.ts";
import styles from "./Settings.module.css";

/**
 * The button is part of the content and not of the header, so it has to be repeated in each tab.
 * The children follow it unchanged.
 */
const ContentWithGoBackButton = ({ onSendBack, children }: { onSendBack: () => void; children: ReactNode }) => (
  <>
    <InvisibleButton className={styles.goBack} onClick={onSendBack}>
      <GoBackMsg />
    </InvisibleButton>
    {children}
  </>
);

/**
 * The settings that are useful before a wallet is open. Its tabs don't change the route, because the start continues.
 */
export const Settings = ({ onSendBack }: { onSendBack: () => void }) => {
  // The general tab gets the theme's setter as a prop, so it is read from the hook here.
  const { setThemeName } = useTheme();
  // The added key makes an identifier mandatory for each tab. The list is built again on each
  // render and so holds the current theme setter.
  const tabs: (PageTab & { key: string })[] = [
    {
      key: "connectivity",
      label: <T id="getstarted.settings.tab.connectivity" m="Connectivity" />,
      content: <ConnectivitySettingsTab wrapperClassName={styles.connectionWrapper} />,
    },
    {
      key: "general",
      label: <T id="getstarted.settings.tab.general" m="General" />,
      content: (
        <GeneralSettingsTab
          setThemeName={setThemeName}
          wrapperClassName={styles.generalWrapper}
          uiGroupClassName={styles.uiGroup}
          uiBoxClassName={styles.uiBox}
          timezoneBoxClassName={styles.timezoneBox}
        />
      ),
    },
    {
      key: "privacyandsecurity",
      label: <T id="getstarted.settings.tab.privacyandsecurity" m="Privacy and Security" />,
      content: (
        <PrivacyandSecuritySettingsTab
          wrapperClassName={styles.privacyAndSecurityWrapper}
          boxClassName={styles.privacyAndSecurityBox}
        />
      ),
    },
  ];
  // The spread keeps a tab's key and label, and only its content is replaced. The cast to
  // ReactNode fits because the tabs above have plain elements as content; a tab with another kind
  // of content would need different handling here.
  return (
    <div className={styles.tabsContainer}>
      <TabbedPage
        header={<TitleHeader title={<T id="settings.subtitle" m="Settings" />} />}
        tabs={tabs.map((tab) => ({
          ...tab,
          content: (
            <ContentWithGoBackButton onSendBack={onSendBack}>{tab.content as ReactNode}</ContentWithGoBackButton>
          ),
        }))}
      />
    </div>
  );
};
