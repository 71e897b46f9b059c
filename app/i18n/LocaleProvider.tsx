import type { ReactNode } from "react";
import { IntlProvider, ReactIntlErrorCode } from "react-intl";
import { defaultFormats, type Locale } from "./locales/index.ts";

/** A text that a translation lacks shows in English without a word; one that cannot be formatted is a translator's fault. */
const reportFault = (error: { code: string; message: string }) => {
  if (error.code !== ReactIntlErrorCode.MISSING_TRANSLATION) console.warn(error.message);
};

type Props = {
  locale: Locale;
  /** The machine's own, unless the user has chosen UTC. */
  timeZone?: "UTC";
  children: ReactNode;
};

/** Gives the screens below it their language. */
export const LocaleProvider = ({ locale, timeZone, children }: Props) => (
  <IntlProvider
    locale={locale.language}
    timeZone={timeZone}
    messages={locale.messages as Record<string, string>}
    formats={locale.formats}
    // the English texts at the call sites are the tables of all kinds of English: each has its own dates
    defaultLocale={locale.language.startsWith("en") ? locale.language : "en"}
    defaultFormats={defaultFormats}
    onError={reportFault}
  >
    {children}
  </IntlProvider>
);
