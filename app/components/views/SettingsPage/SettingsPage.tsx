/*
 * Assembles the settings page: a title with the close-wallet button above a set of tabs, each with
 * its own path. SettingsPage takes the wallet service, theme setter and Trezor flag from hooks,
 * has tabsWith build the list, and gives every tab the same restart notice as its header. The
 * title part keeps its own closing state, so a slow close redraws the button without involving the
 * tabs.
 */
import { useState } from "react";
import { CloseWalletModalButton } from "#app/components/buttons/index.ts";
import { ErrorScreen } from "#app/components/ErrorScreen/index.ts";
import { DescriptionHeader, type PageTab, TabbedPage, TitleHeader } from "#app/components/layout/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import { SETTINGS_ICON } from "#app/constants/quelmont.ts";
import { useTheme } from "#app/du-do/index.ts";
import { useService, useSettings } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import { TrezorPageContent } from "../TrezorPage/TrezorPageContent.tsx";
import { TrezorPageSection } from "../TrezorPage/TrezorPageSection/TrezorPageSection.tsx";
import { ConnectivitySettingsTab } from "./ConnectivitySettingsTab/index.ts";
import { GeneralSettingsTab } from "./GeneralSettingsTab/index.ts";
import { LinksTab } from "./LinksTab/index.ts";
import { LogsTab } from "./LogsTab/index.ts";
import { PrivacyandSecuritySettingsTab } from "./PrivacyandSecuritySettingsTab/index.ts";
import styles from "./SettingsPage.module.css";
import { TutorialsTab } from "./TutorialsTab/index.ts";

const SettingsPageHeader = () => {
  const { onCloseWallet, walletName } = useSettings();
  // a daemon that does not answer delays the closing for many seconds
  const [isClosing, setClosing] = useState(false);
  // Marks the button as loading and disabled before the wait starts, so a second click can't begin
  // another close. Both marks are removed when onCloseWallet resolves.
  const closeWallet = async () => {
    setClosing(true);
    await onCloseWallet();
    setClosing(false);
  };
  return (
    <TitleHeader
      title={<T id="settings.title" m="Settings" />}
      iconType={SETTINGS_ICON}
      docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/using-quelmont/#settings`}
      optionalButton={
        <CloseWalletModalButton
          className={styles.closeModalButton}
          buttonLabel={<T id="settings.closeWalletModalOk" m="Close Wallet" />}
          modalTitle={<T id="settings.closeWalletModalTitle" m="Confirmation Required" />}
          modalContent={
            <T
              id="settings.closeWalletModalContent"
              m="Are you sure you want to close {walletName} and return to the launcher?"
              values={{ walletName }}
            />
          }
          loading={isClosing}
          disabled={isClosing}
          onSubmit={closeWallet}
        />
      }
    />
  );
};

const SettingsTabHeader = () => (
  <DescriptionHeader description={<T id="settings.description" m="Changing network settings requires a restart" />} />
);

/**
 * Defined at module level to keep the same identity between renders; React would remount a
 * component type created anew in each render and lose its state.
 */
const TrezorTab = () => <TrezorPageContent ContainerComponent={TrezorPageSection} />;

/**
 * Builds the tabs in display order. General is an element because it needs setThemeName, while the
 * others are passed as components. The Trezor entry is spread in before the links: six tabs
 * without it, seven with it. The path ending in links carries the label Sources.
 */
const tabsWith = (setThemeName: (name: string) => void, isTrezor: boolean): PageTab[] => [
  {
    path: "/settings/connectivity",
    label: <T id="settings.tab.connectivity" m="Connectivity" />,
    content: ConnectivitySettingsTab,
  },
  {
    path: "/settings/general",
    label: <T id="settings.tab.general" m="General" />,
    content: <GeneralSettingsTab setThemeName={setThemeName} />,
  },
  {
    path: "/settings/privacyandsecurity",
    label: <T id="settings.tab.privacyandsecurity" m="Privacy and Security" />,
    content: PrivacyandSecuritySettingsTab,
  },
  ...(isTrezor
    ? [{ path: "/settings/trezor", label: <T id="settings.tab.trezor" m="Trezor" />, content: TrezorTab }]
    : []),
  { path: "/settings/links", label: <T id="settings.tab.sources" m="Sources" />, content: LinksTab },
  { path: "/settings/tutorials", label: <T id="settings.tab.tutorials" m="Tutorials" />, content: TutorialsTab },
  { path: "/settings/logs", label: <T id="settings.tab.logs" m="Logs" />, content: LogsTab },
];

export const SettingsPage = () => {
  const { walletService } = useService();
  const { setThemeName } = useTheme();
  const { isTrezor } = useSettings();
  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // each render, with or without a wallet service.
  if (!walletService) return <ErrorScreen />;
  // Copies each tab to add the shared header, so the entries in tabsWith needn't repeat it.
  const tabs = tabsWith(setThemeName, isTrezor).map((tab) => ({ ...tab, header: SettingsTabHeader }));
  return <TabbedPage isColumn header={<SettingsPageHeader />} tabs={tabs} />;
};
