/**
 * The routes of all screens.
 *
 * A screen is identified by its folder below `components/views`, whose `index.ts` exports it under the folder's own
 * name: `HomePage/index.ts` exports `HomePage`. The first screens come with the page itself; the others are fetched
 * while those show.
 */

import type { ComponentType } from "react";
import { matchPath, Route } from "react-router";
import { lazyComponent } from "#app/components/lazyComponent.tsx";
import { required } from "#app/helpers/required.ts";

/** A path matches everything below it. */
type Routes = Readonly<Record<string, string>>;

/** Routes below "/getstarted". Any other path there redirects to the first question that is still open. */
export const startRoutes: Routes = {
  "language/*": "GetStartedPage/LanguageSelectPage",
  "tutorial/*": "GetStartedPage/TutorialPage",
  "privacy/*": "GetStartedPage/PrivacyPage",
  "spvchoice/*": "GetStartedPage/SpvChoicePage",
  "initial/*": "GetStartedPage",
  "*": "GetStartedPosition",
};

export const topRoutes: Routes = {
  "/closing/*": "ClosingPage",
  "/shutdown/*": "ShutdownPage",
  "/error/*": "FatalErrorPage",
};

/** Routes beside the side bar. */
export const walletRoutes: Routes = {
  "/home/*": "HomePage",
  "/accounts/*": "AccountsPage",
  "/settings/*": "SettingsPage",
  "/walletError/*": "WalletError",
  "/invalidRPCVersion/*": "InvalidRPCVersion",
  "/privacy/*": "PrivacyPage",
  "/transactions/*": "TransactionsPage",
  "/tickets/*": "TicketsPage",
  "/tutorial/*": "TutorialsPage",
  "/governance/*": "GovernancePage",
  "/ln/*": "LNPage",
  "/dex/*": "DexPage",
};

/** Routes that are shown over the previous page, which stays mounted. */
export const detailRoutes: Routes = {
  "/transactions/history/:txHash/*": "TransactionPage",
  "/tickets/vspTicketsStatus/:txHash/*": "TransactionPage",
  "/tickets/mytickets/:txHash/*": "TransactionPage",
  "/home/:txHash/*": "TransactionPage",
  "/proposal/details/:token/*": "ProposalDetailsPage",
  "/agenda/details/:name/*": "AgendaDetailsPage",
  "/ln/channel/:channelPoint/*": "LNPage/ChannelDetailsPage",
};

type Folder = Readonly<Record<string, ComponentType>>;

const atOnce = import.meta.glob<Folder>(
  [
    "../components/views/{GetStartedPage,GetStartedPosition}/index.ts",
    "../components/views/GetStartedPage/{LanguageSelectPage,PrivacyPage,SpvChoicePage}/index.ts",
  ],
  { eager: true },
);
const afterwards = import.meta.glob<Folder>([
  "../components/views/*/index.ts",
  "../components/views/GetStartedPage/TutorialPage/index.ts",
  "../components/views/LNPage/ChannelDetailsPage/index.ts",
  "!../components/views/{GetStartedPage,GetStartedPosition}/index.ts",
]);

const nameOf = (file: string) => file.split("/").at(-2) as string;

const screens: Folder = Object.fromEntries([
  ...Object.entries(atOnce).map(([file, folder]) => [file, folder[nameOf(file)]]),
  ...Object.entries(afterwards).map(([file, fetch]) => [
    file,
    lazyComponent(async () => required((await fetch())[nameOf(file)], `screen ${nameOf(file)}`)),
  ]),
]);

const Screen = ({ folder }: { folder: string }) => {
  const Found = required(screens[`../components/views/${folder}/index.ts`], `screen ${folder}`);
  return <Found />;
};

const detailPaths = Object.keys(detailRoutes);
export const hasDetails = (pathname: string): boolean => detailPaths.some((path) => matchPath(path, pathname));

export const renderRoutes = (routes: Routes) =>
  Object.entries(routes).map(([path, folder]) => (
    <Route key={path} path={path} element={<Screen key={folder} folder={folder} />} />
  ));
