/*
 * Holds the state of the privacy step and switches between the quick choices and the detailed
 * settings. The standard and disabled choices go straight to the startup actions, while the custom
 * one collects changes in tempSettings, which have to be saved before the step can end.
 */
import { useState } from "react";
import { PageBody } from "#app/components/layout/index.ts";
import { useDaemonStartup, useSettings } from "#app/hooks/index.ts";
import { Content } from "../helpers/index.ts";
import { CustomPrivacyOptions } from "./CustomPrivacyOptions/CustomPrivacyOptions.tsx";
import { TopLevelOptions } from "./TopLevelOptions/TopLevelOptions.tsx";

/** The first run's question about privacy: which external requests may the application send? */
export const PrivacyPage = () => {
  const { tempSettings, onChangeTempSettings, onSaveSettings } = useSettings();
  const { setupStandardPrivacy, setupDisabledPrivacy, finishPrivacy, isTestNet } = useDaemonStartup(["isTestNet"]);
  const [showCustomPrivacy, setShowCustomPrivacy] = useState(false);
  const toggleCustomPrivacy = () => setShowCustomPrivacy(!showCustomPrivacy);
  const acceptCustomPrivacy = async () => {
    // The step ends only if onSaveSettings resolves to a truthy value; otherwise the custom
    // options stay open.
    if (await onSaveSettings(tempSettings)) finishPrivacy();
  };
  return (
    <PageBody getStarted isTestNet={isTestNet}>
      <Content step={showCustomPrivacy}>
        {showCustomPrivacy ? (
          <CustomPrivacyOptions {...{ toggleCustomPrivacy, acceptCustomPrivacy, tempSettings, onChangeTempSettings }} />
        ) : (
          <TopLevelOptions {...{ setupStandardPrivacy, setupDisabledPrivacy, toggleCustomPrivacy }} />
        )}
      </Content>
    </PageBody>
  );
};
