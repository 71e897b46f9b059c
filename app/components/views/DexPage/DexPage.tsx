/*
 * Draws the one page of the exchange's setup that fits the store's state. useDex reduces that
 * state to a step name, the table below turns the name into a component with its title and perhaps
 * a description, and DexPage sets these into a common header and step wrapper. The pages get no
 * props and never name a next page, so the order of the setup is decided in useDex.ts alone.
 */
import type { ComponentType, ReactElement } from "react";
import { TavrelLoading } from "#app/components/indicators/index.ts";
import { StandaloneHeader, StandalonePage } from "#app/components/layout/index.ts";
import { Step } from "#app/components/layout/Step/Step.tsx";
import { DEX_ICON } from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";
import { ConfirmDexSeed } from "./ConfirmDexSeed/ConfirmDexSeed.tsx";
import { CreateDexAcctPage } from "./CreateDexAcctPage/CreateDexAcctPage.tsx";
import { CreateWalletsPage } from "./CreateWalletsPage/CreateWalletsPage.tsx";
import { DexView } from "./DexView/DexView.tsx";
import { EnablePage } from "./EnablePage/EnablePage.tsx";
import { InitPage } from "./InitPage/InitPage.tsx";
import { LoginPage } from "./LoginPage/LoginPage.tsx";
import { type DexStep, useDex } from "./useDex.ts";

/**
 * Drawn when DEX is enabled and has its port, no start attempt is running any more, and the client
 * still isn't active.
 */
const ErrorPage = () => (
  <T id="dex.error.page" m="Critical Error! DEX is not running.  Please restart and check logs if problem persists." />
);

/**
 * The missing port is tested before the start attempts and before the client's activity, so this
 * text wins over both the loading page and the general error.
 */
const LacksPortPage = () => (
  <T
    id="dex.lacksPort"
    m="Another program uses the port through which DEX reaches this wallet, perhaps the Quelmont of another user of this computer. Open this wallet again once that program has ended."
  />
);

/**
 * The Record type demands an entry for each name that stepOf can return, so a new step without a
 * page here fails to compile. The order of the entries has no effect.
 */
const pages: Record<DexStep, { Page: ComponentType; title: ReactElement; description?: ReactElement }> = {
  enable: {
    Page: EnablePage,
    title: <T id="dex.enablePage.title" m="Enable DEX" />,
    description: <T id="dex.enablePage.description" m="You must enable DEX features to use them." />,
  },
  starting: { Page: TavrelLoading, title: <T id="sidebar.link.dex" m="DEX" /> },
  error: {
    Page: ErrorPage,
    title: <T id="dex.error.title" m="DEX Error" />,
    description: <T id="dex.error.description" m="DEX not running" />,
  },
  lacksPort: { Page: LacksPortPage, title: <T id="dex.error.title" m="DEX Error" /> },
  init: {
    Page: InitPage,
    title: <T id="dex.initPage.title" m="Set DEX Password" />,
    description: (
      <T
        id="dex.initPage.description"
        m="You must create a new passphrase that will be used to log into the DEX for this wallet."
      />
    ),
  },
  login: {
    Page: LoginPage,
    title: <T id="dex.loginPage.title" m="DEX Login" />,
    description: <T id="dex.loginPage.description" m="Login and connect wallet to DEX" />,
  },
  confirmSeed: {
    Page: ConfirmDexSeed,
    title: <T id="dex.confirmDexSeed.title" m="Confirm DEX Account Seed" />,
    description: <T id="dex.confirmDexSeed.description" m="Please confirm your DEX account seed before proceeding." />,
  },
  createAccount: {
    Page: CreateDexAcctPage,
    title: <T id="dex.createDexAccount.title" m="Create DEX Account" />,
    description: (
      <T
        id="dex.createDexAccount.description"
        m="A new account is required to be created to improve security for the wallet overall."
      />
    ),
  },
  createWallet: {
    Page: CreateWalletsPage,
    title: <T id="dex.createWallet.title" m="Connect TAV Wallet to DEX" />,
    description: <T id="dex.createWallet.description" m="Connect your TAV wallet to the DEX." />,
  },
  view: {
    Page: DexView,
    title: <T id="dex.launchDexWindow.title" m="Launch DEX Window" />,
    description: <T id="dex.launchDexWIndow.description" m="Launch the window to access the DEX" />,
  },
};

/**
 * Shows the pages of the exchange's setup, one at a time. Each page's command changes the state, and with it the page.
 */
export const DexPage = () => {
  // The step is a plain string. For example, a client that is enabled, active and initialised, but
  // neither ready nor logged in, gives "login".
  const step = useDex();
  // Page needs its capital letter, as JSX would take a lower-case name for an HTML tag. Each step
  // has a different component, so a change of step unmounts the old page and drops its local
  // state, such as a typed seed.
  const { Page, title, description } = pages[step];
  return (
    <StandalonePage header={<StandaloneHeader title={title} description={description} iconType={DEX_ICON} />}>
      <Step name={step}>
        <Page />
      </Step>
    </StandalonePage>
  );
};
