import Markdown, { type Components } from "react-markdown";
import { wallet } from "#app/bridge.ts";
import { classNames } from "#app/du-do/index.ts";
import { useLocale } from "#app/hooks/index.ts";
import { Docs } from "#app/i18n/docs/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Documentation.module.css";

/** The text for a locale, or the English one if there is no translation. */
const findDocument = (name: string, localeName = "") => {
  const [language = ""] = localeName.split("-");
  const translated = Docs[localeName.replace("-", "_")]?.[name] || Docs[language]?.[name];
  return { text: translated || Docs.en?.[name] || "", isTranslated: Boolean(translated) };
};

/** Opens in the browser. The Markdown renderer has already removed unsafe addresses. */
const renderDocLink: Components["a"] = ({ href = "", children }) => (
  // biome-ignore lint/a11y/useValidAnchor: the click handler opens the page; `href` makes the link focusable
  <a
    href="#"
    onClick={(event) => {
      event.preventDefault();
      wallet.openExternalURL(href);
    }}
  >
    {children}
  </a>
);

/**
 * Keeps a sequence of steps joined by arrows on one line if possible; a word joiner prevents a line from ending in an
 * arrow.
 */
const renderParagraph: Components["p"] = ({ children }) =>
  typeof children === "string" && children.includes("-->") ? (
    <p className={styles.steps}>{children.replaceAll("-->", "-\u2060-\u2060>")}</p>
  ) : (
    <p>{children}</p>
  );

const components: Components = { a: renderDocLink, p: renderParagraph };

type Props = { name: string; className?: string; unavailableAlertClassName?: string };

/** Renders an in-app document in the interface's language. */
export const Documentation = ({ name, className, unavailableAlertClassName }: Props) => {
  const { currentLocaleName } = useLocale();
  const { text, isTranslated } = findDocument(name, currentLocaleName);
  return (
    <>
      <div dir="auto" className={classNames(styles.documentation, className)}>
        <Markdown components={components}>{text}</Markdown>
      </div>
      {!isTranslated && <DocUnavailableMsg name={name} unavailableAlertClassName={unavailableAlertClassName} />}
    </>
  );
};

const DocUnavailableMsg = ({ name, unavailableAlertClassName }: Omit<Props, "className">) => (
  <div className={classNames(styles.unavailableAlert, unavailableAlertClassName)}>
    <T
      id="docs.unavailable"
      m="Document ''{name}'' is unavailable in the current language. Please request it in the community channels."
      values={{ name }}
    />
  </div>
);
