import { ConnectivitySettings } from "./ConnectivitySettings.tsx";
import { useConnectivitySettings } from "./useConnectivitySettings.ts";

/** How the application reaches the network. */
export const ConnectivitySettingsTab = ({ wrapperClassName }: { wrapperClassName?: string }) => (
  <ConnectivitySettings {...useConnectivitySettings()} wrapperClassName={wrapperClassName} />
);
