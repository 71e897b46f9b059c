/*
 * Works out which links the open wallet gets, which of them is active and which need a mark. The
 * state's wallet type and Lightning flag give a list of missing keys, which filters linkList. The
 * active index is then searched in the filtered list, so it fits what MenuLinks draws.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { DEX_KEY, GOV_KEY, LN_KEY, linkList, PRIV_KEY, TICKETS_KEY } from "./linkList.tsx";

/** The first part of a path, because detail pages belong to the area from which they were opened. */
const areaOf = (pathname: string) => /^\/[^/]*/.exec(pathname)?.[0];

export const useMenuLinks = () => {
  const { pathname } = useSelector(selectors.location);
  const isTrezor = useSelector(selectors.isTrezor);
  const isLedger = useSelector(selectors.isLedger);
  const lnEnabled = useSelector(selectors.lnEnabled);
  const counters = {
    newProposalsStartedVoting: useSelector(selectors.newProposalsStartedVoting),
    newNotYetVotedAgendasCount: useSelector(selectors.newNotYetVotedAgendasCount),
    newNotYetVotedActiveProposalsCount: useSelector(selectors.newNotYetVotedActiveProposalsCount),
  };

  // The conditions add up: a Ledger without Lightning lacks five of the eight entries and keeps
  // the overview, transactions and accounts.
  const missing: (string | undefined)[] = [
    ...(lnEnabled ? [] : [LN_KEY]),
    ...(isTrezor || isLedger ? [DEX_KEY, TICKETS_KEY, GOV_KEY] : []),
    ...(isLedger ? [PRIV_KEY] : []),
  ];
  // Here notifProp changes from a list of counter names to their sum, for example 0 + 2 + 1 = 3.
  // An entry without counters gets 0, and so does a counter that is not set yet.
  const menuLinks = linkList
    .filter(({ key }) => !key || !missing.includes(key))
    .map(({ notifProp = [], ...link }) => ({
      ...link,
      notifProp: notifProp.reduce((sum, name) => sum + Number(counters[name] ?? 0), 0),
    }));
  const area = areaOf(pathname);
  return {
    menuLinks,
    /** -1 on a page that has no link in the menu. */
    activeTabIndex: menuLinks.findIndex(({ path }) => path === area),
    sidebarOnBottom: useSelector(selectors.sidebarOnBottom),
    expandSideBar: useSelector(selectors.expandSideBar),
  };
};
