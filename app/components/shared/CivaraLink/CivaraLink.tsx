import type { ComponentType, ReactNode } from "react";
import { wallet } from "#app/bridge.ts";
import { PROPOSAL_SITE_MAINNET, PROPOSAL_SITE_TESTNET } from "#app/constants/endpoints.ts";
import { Link, type LinkProps } from "#app/du-do/index.ts";

type Props = {
  /** Begins with a slash; without a path, the link opens the site itself. */
  path?: string;
  isTestnet: boolean;
  className?: string;
  /** Renders the link instead of the usual text. */
  CustomComponent?: ComponentType<Omit<LinkProps, "customComponent">>;
  children?: ReactNode;
};

/** Opens a page of the proposal system's web site in the system's browser. */
export const CivaraLink = ({ path = "", isTestnet, CustomComponent, ...props }: Props) => (
  <Link
    {...props}
    customComponent={CustomComponent}
    onClick={() => wallet.openExternalURL(`${isTestnet ? PROPOSAL_SITE_TESTNET : PROPOSAL_SITE_MAINNET}${path}`)}
  />
);
