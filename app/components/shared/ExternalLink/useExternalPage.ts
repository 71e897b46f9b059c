import { wallet } from "#app/bridge.ts";
import { useNetwork } from "#app/hooks/useNetwork.ts";

/** Addresses of a web page; the second one is for the test network. */
export type ExternalPage = { href: string; hrefTestNet?: string };

/** Opens the page in the system's browser. */
export const useExternalPage = ({ href, hrefTestNet }: ExternalPage) => {
  const { isTestNet } = useNetwork();
  return () => wallet.openExternalURL((isTestNet && hrefTestNet) || href);
};
