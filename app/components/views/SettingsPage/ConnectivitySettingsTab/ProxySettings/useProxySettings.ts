import { useState } from "react";
import type { SettingsRecord } from "#app/reducers/settings.ts";

/** Type and place of the proxy as chosen on the screen. They are of use together only, so they are saved together. */
export const useProxySettings = (tempSettings: SettingsRecord) => {
  const [proxyType, setProxyType] = useState(tempSettings.proxyType);
  const [proxyLocation, setProxyLocation] = useState(tempSettings.proxyLocation);
  return { proxyType, proxyLocation, setProxyType, setProxyLocation };
};
