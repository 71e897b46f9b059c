/**
 * Which screen stands where.
 *
 * A screen is known by its folder below `components/views`, whose `index.ts` exports it under the folder's own name:
 * `HomePage/index.ts` exports `HomePage`. Until that file exists, its place says so. The first screens come with the
 * page itself; those of an open wallet are fetched while the first ones show.
 */
import { type ComponentType, useEffect, useState } from "react";
import { matchPath, Route } from "react-router";
import { MissingScreen } from "./MissingScreen/index.tsx";

/** A path stands for all that lies below it. */
type Places = Readonly<Record<string, string>>;

/** Below "/getstarted". Any other place there leads to the first choice that is still open. */
export const startPlaces: Places = {
  "language/*": "GetStartedPage/LanguageSelectPage",
  "tutorial/*": "GetStartedPage/TutorialPage",
  "privacy/*": "GetStartedPage/PrivacyPage",
  "spvchoice/*": "GetStartedPage/SpvChoicePage",
  "initial/*": "GetStartedPage",
  "*": "GetStartedPosition",
};

export const topPlaces: Places = {
  "/shutdown/*": "ShutdownPage",
  "/error/*": "FatalErrorPage",
};

/** Beside the side bar. */
export const walletPlaces: Places = {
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

/** Over the page of the same place, which stays as it was left. */
export const detailPlaces: Places = {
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
    "../components/views/{GetStartedPage,GetStartedPosition,ShutdownPage,FatalErrorPage}/index.ts",
    "../components/views/GetStartedPage/{LanguageSelectPage,TutorialPage,PrivacyPage,SpvChoicePage}/index.ts",
  ],
  { eager: true },
);
const later = import.meta.glob<Folder>([
  "../components/views/*/index.ts",
  "../components/views/LNPage/ChannelDetailsPage/index.ts",
  "!../components/views/{GetStartedPage,GetStartedPosition,ShutdownPage,FatalErrorPage}/index.ts",
]);

const loaded: Record<string, Folder> = { ...atOnce };

const load = async (file: string): Promise<void> => {
  loaded[file] ??= (await later[file]?.()) ?? {};
};

/** Fetches every screen, so that none has to be waited for. */
export const loadScreens = () => Promise.all(Object.keys(later).map(load));

const Screen = ({ folder }: { folder: string }) => {
  const file = `../components/views/${folder}/index.ts`;
  const [, setLoaded] = useState(file in loaded);
  useEffect(() => {
    load(file).then(
      () => setLoaded(true),
      (error) =>
        setLoaded(() => {
          throw error;
        }),
    );
  }, [file]);
  if (!(file in atOnce || file in later)) return <MissingScreen />;
  const Found = loaded[file]?.[folder.slice(folder.lastIndexOf("/") + 1)];
  return Found ? <Found /> : null;
};

const detailPaths = Object.keys(detailPlaces);
export const hasDetails = (pathname: string): boolean => detailPaths.some((path) => matchPath(path, pathname));

export const routesTo = (places: Places) =>
  Object.entries(places).map(([path, folder]) => (
    <Route key={path} path={path} element={<Screen key={folder} folder={folder} />} />
  ));
