import { ConnectivitySettings } from "./ConnectivitySettings.tsx";
import { useConnectivitySettings } from "./useConnectivitySettings.ts";

/** The settings for network connections. */
export const ConnectivitySettingsTab = ({ wrapperClassName }: { wrapperClassName?: string }) => (
  <ConnectivitySettings {...useConnectivitySettings()} wrapperClassName={wrapperClassName} />
);
