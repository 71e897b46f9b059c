import { useState } from "react";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { Page } from "./Page/Page.tsx";

/** The first question of the first run. */
export const LanguageSelectPage = () => {
  const { availableLanguages, defaultLocale, onSelectLanguage, isTestNet } = useDaemonStartup([
    "availableLanguages",
    "defaultLocale",
    "isTestNet",
  ]);
  const [selectedLang, setSelectedLang] = useState(
    () => availableLanguages.find(({ language }) => language === defaultLocale) ?? availableLanguages[0]!,
  );
  return (
    <Page
      availableLanguages={availableLanguages}
      selectedLang={selectedLang}
      onChangeLanguage={setSelectedLang}
      onContinue={() => onSelectLanguage(selectedLang)}
      isTestNet={isTestNet}
    />
  );
};
