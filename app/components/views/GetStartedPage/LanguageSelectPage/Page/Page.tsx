/*
 * Draws the language question without any state of its own: the selected locale comes in through
 * the props, and a new choice or a click on Continue goes out through the callbacks. The select is
 * given only the key of the selected locale, while its change handler passes a whole locale on.
 */
import { DocButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { LanguageSelectInput } from "#app/components/inputs/index.ts";
import { PageBody } from "#app/components/layout/index.ts";
import { DOCUMENTATION_SITE } from "#app/constants/endpoints.ts";
import type { Locale } from "#app/i18n/locales/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Content, SubTitle, Title } from "../../helpers/index.ts";
import styles from "./Page.module.css";

type Props = {
  availableLanguages: readonly Locale[];
  selectedLang: Locale;
  onChangeLanguage: (locale: Locale) => void;
  onContinue: () => void;
  isTestNet: boolean;
};

/**
 * The span with the id "language" is what ariaLabelledBy refers to, so the select takes its
 * accessible name from the subtitle, and the two must change together. The check before
 * onChangeLanguage drops an empty value, so the parent's selection is not replaced by nothing.
 */
export const Page = ({ availableLanguages, selectedLang, onChangeLanguage, onContinue, isTestNet }: Props) => (
  <PageBody getStarted isTestNet={isTestNet}>
    <Content>
      <div className={styles.title}>
        <Title>
          <T id="selectLang.title" m="Welcome to Quelmont Wallet" />
        </Title>
        <DocButton docUrl={`${DOCUMENTATION_SITE}/wallets/quelmont/quelmont-setup/`} className={styles.docButton} />
      </div>
      <SubTitle>
        <span id="language">
          <T id="selectLang.titleSub" m="Choose your language" />
        </span>
      </SubTitle>
      <div className={styles.toolbar}>
        <LanguageSelectInput
          className={styles.input}
          ariaLabelledBy="language"
          selectWithBigFont
          valueKey="key"
          labelKey="description"
          options={availableLanguages}
          value={selectedLang.key}
          onChange={(locale) => locale && onChangeLanguage(locale)}
        />
        <KeyBlueButton className={styles.button} onClick={onContinue}>
          <T id="selectLang.continueBtn" m="Continue" />
        </KeyBlueButton>
      </div>
    </Content>
  </PageBody>
);
