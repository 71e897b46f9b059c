/*
 * Defines the menu's entries as constant data, without regard to the wallet that is open.
 * useMenuLinks removes the entries whose key the wallet lacks and turns the counter names into one
 * number, and MenuLinks draws the result.
 */
import type { ReactElement } from "react";
import { T } from "#app/i18n/T.tsx";

// areas that not every wallet has
export const LN_KEY = "ln";
export const DEX_KEY = "dex";
export const TICKETS_KEY = "tickets";
export const GOV_KEY = "governance";
export const PRIV_KEY = "privacy";

export type MenuLink = {
  /**
   * Has to be a single segment such as "/tickets", because it is compared with the first part of
   * the current path.
   */
  path: string;
  link: ReactElement;
  icon: string;
  /**
   * Entries without a key cannot be filtered out, so they are in the menu of every wallet.
   */
  key?: string;
  /** Counters of new items: the link is marked while one of them is above zero. */
  notifProp?: readonly Counter[];
};

export type Counter = "newProposalsStartedVoting" | "newNotYetVotedAgendasCount" | "newNotYetVotedActiveProposalsCount";

/**
 * The order here is the order on screen, and it also decides which links remain when the collapsed
 * menu at the lower edge shows just the first few.
 */
export const linkList: readonly MenuLink[] = [
  { path: "/home", link: <T id="sidebar.link.home" m="Overview" />, icon: "overview" },
  {
    path: "/transactions",
    link: <T id="sidebar.link.transactions" m="On-chain Transactions" />,
    icon: "transactions",
  },
  { path: "/ln", link: <T id="sidebar.link.ln" m="Lightning Transactions" />, icon: "ln", key: LN_KEY },
  {
    path: "/governance",
    link: <T id="sidebar.link.governance" m="Governance" />,
    icon: "governance",
    key: GOV_KEY,
    notifProp: ["newProposalsStartedVoting", "newNotYetVotedAgendasCount", "newNotYetVotedActiveProposalsCount"],
  },
  { path: "/tickets", link: <T id="sidebar.link.staking" m="Staking" />, icon: "tickets", key: TICKETS_KEY },
  {
    path: "/privacy",
    link: <T id="sidebar.link.privacy" m="Privacy and Security" />,
    icon: "securitycntr",
    key: PRIV_KEY,
  },
  { path: "/accounts", link: <T id="sidebar.link.accounts" m="Accounts" />, icon: "accounts" },
  { path: "/dex", link: <T id="sidebar.link.dex" m="DEX" />, icon: "dex", key: DEX_KEY },
];
