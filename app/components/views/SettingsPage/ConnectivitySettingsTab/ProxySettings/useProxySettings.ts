import { useState } from "react";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { useSelector } from "#app/store/react.ts";

/** Type and place of the proxy as chosen on the screen. They are of use together only, so they are saved together. */
export const useProxySettings = (tempSettings: SettingsRecord) => {
  const [proxyType, setProxyType] = useState(tempSettings.proxyType);
  const [proxyLocation, setProxyLocation] = useState(tempSettings.proxyLocation);
  const inForce = useSelector(({ settings }) => settings.currentSettings);
  return {
    proxyType,
    proxyLocation,
    setProxyType,
    setProxyLocation,
    /** Also while one is asked about the restart: the button that led there gets the focus back. */
    isChanged: proxyType !== inForce.proxyType || proxyLocation !== inForce.proxyLocation,
  };
};
