/*
 * Connects the daemon startup state with the language page. The choice stays in local state until
 * Continue hands the whole locale object to onSelectLanguage.
 */
import { useState } from "react";
import { required } from "#app/helpers/required.ts";
import { useDaemonStartup } from "#app/hooks/index.ts";
import { Page } from "./Page/Page.tsx";

/** The first question of the first run: the language. */
export const LanguageSelectPage = () => {
  const { availableLanguages, defaultLocale, onSelectLanguage, isTestNet } = useDaemonStartup([
    "availableLanguages",
    "defaultLocale",
    "isTestNet",
  ]);
  // Preselects the locale whose language equals defaultLocale, or else the first in the list. The
  // initializer runs on the first render only, so a later change of defaultLocale doesn't replace
  // the user's choice.
  const [selectedLang, setSelectedLang] = useState(() =>
    required(
      availableLanguages.find(({ language }) => language === defaultLocale) ?? availableLanguages[0],
      "language",
    ),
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
