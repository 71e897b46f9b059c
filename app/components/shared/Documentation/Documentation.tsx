import Markdown, { type Components } from "react-markdown";
import { wallet } from "#app/bridge.ts";
import { classNames } from "#app/du-do/index.ts";
import { useLocale } from "#app/hooks/index.ts";
import { Docs } from "#app/i18n/docs/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./Documentation.module.css";

/** The text for a locale, or the English one where its language has none. */
const findDocument = (name: string, localeName = "") => {
  const [language = ""] = localeName.split("-");
  const translated = Docs[localeName.replace("-", "_")]?.[name] || Docs[language]?.[name];
  return { text: translated || Docs.en?.[name] || "", isTranslated: Boolean(translated) };
};

/** Opens in the browser. The renderer has emptied the address if its scheme is unsafe. */
const renderDocLink: Components["a"] = ({ href = "", children }) => (
  // biome-ignore lint/a11y/useValidAnchor: its own target never leaves the page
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

/** Steps that are joined by arrows make one line where they can; a word joiner keeps a line from ending in an arrow. */
const renderParagraph: Components["p"] = ({ children }) =>
  typeof children === "string" && children.includes("-->") ? (
    <p className={styles.steps}>{children.replaceAll("-->", "-\u2060-\u2060>")}</p>
  ) : (
    <p>{children}</p>
  );

const components: Components = { a: renderDocLink, p: renderParagraph };

type Props = { name: string; className?: string; unavailableAlertClassName?: string };

/** The only way to the in-app documents: shows one in the language of the interface. */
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
