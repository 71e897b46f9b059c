import { useState } from "react";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { useSelector } from "#app/store/react.ts";

/** The edited type and address of the proxy. One is useless without the other, so they are saved together. */
export const useProxySettings = (tempSettings: SettingsRecord) => {
  const [proxyType, setProxyType] = useState(tempSettings.proxyType);
  const [proxyLocation, setProxyLocation] = useState(tempSettings.proxyLocation);
  const inForce = useSelector(({ settings }) => settings.currentSettings);
  return {
    proxyType,
    proxyLocation,
    setProxyType,
    setProxyLocation,
    /** Also true while the restart is being confirmed, so that the button stays and gets the focus back. */
    isChanged: proxyType !== inForce.proxyType || proxyLocation !== inForce.proxyLocation,
  };
};
