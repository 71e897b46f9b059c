/**
 * The gallery: every component in every state, in both themes, for development and tests. To add components, create a
 * file in `entries/` that exports a `title` and, as its default, a component made of `Sample`s.
 */
import "#app/style/global.css";
import type { ComponentType } from "react";
import { createRoot } from "react-dom/client";
import {
  classNames,
  defaultDarkTheme,
  defaultLightTheme,
  Motion,
  ThemeProvider,
  Toggle,
  useTheme,
} from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { fonts } from "#app/style/fonts.ts";
import { darkTheme, icons, lightTheme, sharedTheme } from "#app/style/themes/index.ts";
import { DocumentPlace } from "./DocumentPlace.tsx";
import styles from "./gallery.module.css";

/**
 * The shape is promised, not checked: the glob import takes this type on trust. An entry without a
 * title would fail in anchor when the gallery renders.
 */
type Entry = { title: string; default: ComponentType };

/**
 * With eager set, the glob yields the loaded modules themselves instead of functions that load
 * them, so the entries are ready before the first rendering.
 */
const entries = Object.values(import.meta.glob<Entry>("./entries/*.tsx", { eager: true }));

/**
 * Later spreads win: the shared theme overrides the defaults, the light or dark theme overrides
 * both, and the icons come last. The keys are the names that the toggle and the theme parameter
 * use.
 */
const themes = {
  light: { ...defaultLightTheme, ...sharedTheme, ...lightTheme, ...icons },
  dark: { ...defaultDarkTheme, ...sharedTheme, ...darkTheme, ...icons },
};

/**
 * Makes both the link and the id of its section, so the two can't drift apart: "Settings and
 * tutorials" becomes "settings-and-tutorials". Titles must stay distinct after this change, or two
 * sections would share an id.
 */
const anchor = (title: string) => title.toLowerCase().replaceAll(/\W+/g, "-");

const Gallery = () => {
  const { themeName, setThemeName } = useTheme();
  const isDark = themeName === "dark";
  return (
    <div className={classNames(styles.page, themeName)}>
      <header className={styles.bar}>
        <h1 className={styles.name}>Gallery</h1>
        <nav className={styles.groups} aria-label="Groups">
          {entries.map(({ title }) => (
            <a key={title} href={`#${anchor(title)}`}>
              {title}
            </a>
          ))}
        </nav>
        <span className={styles.theme}>
          <span id="dark">Dark</span>
          <Toggle toggled={isDark} onToggle={() => setThemeName(isDark ? "light" : "dark")} aria-labelledby="dark" />
        </span>
      </header>
      <main className={styles.content}>
        {entries.map(({ title, default: Group }) => (
          <section key={title} id={anchor(title)} aria-label={title}>
            <h2 className={styles.title}>{title}</h2>
            <div className={styles.samples}>
              <Group />
            </div>
          </section>
        ))}
      </main>
    </div>
  );
};

/**
 * Read once at load. The links to the groups change only the part after "#", so they leave these
 * choices alone.
 */
const asked = new URLSearchParams(location.search);
const theme = asked.get("theme") ?? "light";
const shownDocument = asked.get("document");

/** `?document=NAME` shows only that document, as in the application. */
const Shown = () => {
  const { themeName } = useTheme();
  // A missing parameter gives null and an empty one "", and both lead to the gallery.
  if (!shownDocument) return <Gallery />;
  return (
    <main className={themeName}>
      <DocumentPlace name={shownDocument} />
    </main>
  );
};

// ThemeProvider has to be outside because Shown and Gallery read the theme from it. The store
// starts without special state; entries that need a wallet put a store of their own around their
// samples. Motion is off while a single document is shown.
createRoot(document.getElementById("root") as HTMLElement).render(
  <ThemeProvider themes={themes} defaultThemeName={theme} fonts={fonts}>
    <Motion isOn={!shownDocument} />
    <StoreProvider store={configureStore({}, createPageHistory())}>
      <LocaleProvider locale={en}>
        <Shown />
      </LocaleProvider>
    </StoreProvider>
  </ThemeProvider>,
);
