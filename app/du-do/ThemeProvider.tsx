import { type CSSProperties, createContext, type ReactNode, use, useInsertionEffect, useMemo, useState } from "react";
import { DEFAULT_DARK_THEME_NAME, type Theme } from "./defaultThemes.ts";

/**
 * Themes as CSS variables: the key `accent-blue` is used in a style as `var(--accent-blue)`.
 *
 * The outermost provider adds all its themes to the page once; an attribute of the root element selects the active one,
 * so switching changes one attribute. A nested provider declares only the differences from the theme around it.
 */
export type FontFaceEntry = {
  "font-family": string;
  src: string;
  "font-weight"?: string;
  "font-style"?: string;
};

type Themes = Readonly<Record<string, Theme>>;

type ActiveTheme = {
  theme: Theme;
  themeName: string;
  /** Makes another of the provider's themes the active one, at once. */
  setThemeName: (name: string) => void;
};

const ThemeContext = createContext<ActiveTheme | null>(null);

export const useTheme = (): ActiveTheme => {
  const active = use(ThemeContext);
  if (!active) throw new Error("useTheme needs a ThemeProvider around it");
  return active;
};

export const getThemeProperty = (theme: Theme, key: string): string | undefined => theme[key];

const declarations = (entries: object) =>
  Object.entries(entries)
    .map(([name, value]) => `${name}:${value};`)
    .join("");

const asVariables = (theme: Theme) =>
  Object.fromEntries(Object.entries(theme).map(([key, value]) => [`--${key}`, value]));

const styleSheet = (themes: Themes, fonts: readonly FontFaceEntry[]) =>
  [
    ...fonts.map((face) => `@font-face{${declarations(face)}}`),
    ...Object.entries(themes).map(([name, theme]) => {
      const scheme = name === DEFAULT_DARK_THEME_NAME ? "dark" : "light";
      return `:root[data-theme=${JSON.stringify(name)}]{color-scheme:${scheme};${declarations(asVariables(theme))}}`;
    }),
  ].join("\n");

const references = (value: string) => Array.from(value.matchAll(/var\(--([\w-]+)/g), ([, key]) => key as string);

/**
 * The variables that a nested theme must declare: those that differ, and those that refer to one of them, since a
 * variable is resolved where it is declared. A key that refers to itself means the outer value: it is left out, because
 * declaring it would be invalid.
 */
export const changesWithin = (outer: Theme, inner: Theme): Theme => {
  const changed = new Set(
    Object.keys(inner).filter((key) => inner[key] !== outer[key] && inner[key] !== `var(--${key})`),
  );
  for (let known = -1; known !== changed.size; ) {
    known = changed.size;
    for (const [key, value] of Object.entries(inner)) {
      if (references(value).some((name) => name !== key && changed.has(name))) changed.add(key);
    }
  }
  return Object.fromEntries(Object.entries(inner).filter(([key]) => changed.has(key)));
};

type Props = {
  themes: Themes;
  defaultThemeName: string;
  /** Font faces for the whole page; for the outermost provider. */
  fonts?: readonly FontFaceEntry[];
  children: ReactNode;
};

const noFonts: readonly FontFaceEntry[] = [];

const PageTheme = ({
  themes,
  themeName,
  fonts,
}: {
  themes: Themes;
  themeName: string;
  fonts: readonly FontFaceEntry[];
}) => {
  // before any layout effect, so that components which measure themselves on mount have their styles
  useInsertionEffect(() => {
    const style = document.createElement("style");
    style.textContent = styleSheet(themes, fonts);
    document.head.prepend(style);
    return () => style.remove();
  }, [themes, fonts]);
  useInsertionEffect(() => {
    document.documentElement.dataset.theme = themeName;
  }, [themeName]);
  return null;
};

export const ThemeProvider = ({ themes, defaultThemeName, fonts = noFonts, children }: Props) => {
  const outer = use(ThemeContext);
  const [chosen, setThemeName] = useState(defaultThemeName);
  const themeName = chosen in themes ? chosen : defaultThemeName;
  const theme = themes[themeName] ?? {};
  const active = useMemo(() => ({ theme, themeName, setThemeName }), [theme, themeName]);
  const changes = useMemo(() => outer && asVariables(changesWithin(outer.theme, theme)), [outer, theme]);
  return (
    <ThemeContext value={active}>
      {changes ? (
        <div style={{ display: "contents", ...changes } as CSSProperties}>{children}</div>
      ) : (
        <>
          <PageTheme themes={themes} themeName={themeName} fonts={fonts} />
          {children}
        </>
      )}
    </ThemeContext>
  );
};
