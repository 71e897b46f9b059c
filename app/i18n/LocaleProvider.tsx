import type { ReactNode } from "react";
import { IntlProvider, ReactIntlErrorCode } from "react-intl";
import { defaultFormats, type Locale } from "./locales/index.ts";

/** A missing translation is shown in English without a warning; one that can't be formatted is reported. */
const reportFault = (error: { code: string; message: string }) => {
  if (error.code !== ReactIntlErrorCode.MISSING_TRANSLATION) console.warn(error.message);
};

type Props = {
  locale: Locale;
  /** For all dates and times. */
  timeZone?: string;
  children: ReactNode;
};

/** Provides the language for the screens below it. */
export const LocaleProvider = ({ locale, timeZone, children }: Props) => (
  <IntlProvider
    locale={locale.language}
    timeZone={timeZone}
    messages={locale.messages as Record<string, string>}
    formats={locale.formats}
    // English texts are the defaults in the code, whose dates and numbers are formatted for this locale
    defaultLocale={locale.language.startsWith("en") ? locale.language : "en"}
    defaultFormats={defaultFormats}
    onError={reportFault}
  >
    {children}
  </IntlProvider>
);
