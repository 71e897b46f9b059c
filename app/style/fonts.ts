/*
 * Builds the font-face entries that the theme provider receives. The ?url imports yield each font
 * file's address rather than its contents, and face turns such an address into an entry. The
 * weights come from the control kit's light theme. The list is built once, when the module loads.
 */
import codeBold from "source-code-pro/TTF/SourceCodePro-Bold.ttf?url";
import codeRegular from "source-code-pro/TTF/SourceCodePro-Regular.ttf?url";
import sansBold from "source-sans-pro/TTF/SourceSansPro-Bold.ttf?url";
import sansBoldItalic from "source-sans-pro/TTF/SourceSansPro-BoldIt.ttf?url";
import sansItalic from "source-sans-pro/TTF/SourceSansPro-It.ttf?url";
import sansLight from "source-sans-pro/TTF/SourceSansPro-Light.ttf?url";
import sansLightItalic from "source-sans-pro/TTF/SourceSansPro-LightIt.ttf?url";
import sansRegular from "source-sans-pro/TTF/SourceSansPro-Regular.ttf?url";
import sansSemiBold from "source-sans-pro/TTF/SourceSansPro-Semibold.ttf?url";
import sansSemiBoldItalic from "source-sans-pro/TTF/SourceSansPro-SemiboldIt.ttf?url";
import { defaultLightTheme } from "#app/du-do/defaultThemes.ts";
import type { FontFaceEntry } from "#app/du-do/ThemeProvider.tsx";

/**
 * A missing weight or style spreads nothing, so the entry has no such key and CSS takes normal:
 * face(code, codeRegular) has just a family and a src.
 */
const face = (family: string, file: string, weight?: string, style?: "italic"): FontFaceEntry => ({
  "font-family": family,
  src: `url(${file}) format("truetype")`,
  ...(weight && { "font-weight": weight }),
  ...(style && { "font-style": style }),
});

/**
 * Must equal the family name in the font-family values of sharedTheme, or the browser uses the
 * fallback font there.
 */
const sans = "Source Sans Pro";
const code = "Source Code Pro";
const { "font-weight-light": light, "font-weight-semi-bold": semiBold, "font-weight-bold": bold } = defaultLightTheme;

/** The font faces of the page, for the outermost theme provider. The font files contain their licence (OFL 1.1). */
export const fonts: readonly FontFaceEntry[] = [
  face(sans, sansLight, light),
  face(sans, sansLightItalic, light, "italic"),
  face(sans, sansRegular),
  face(sans, sansItalic, undefined, "italic"),
  face(sans, sansSemiBold, semiBold),
  face(sans, sansSemiBoldItalic, semiBold, "italic"),
  face(sans, sansBold, bold),
  face(sans, sansBoldItalic, bold, "italic"),
  face(code, codeRegular),
  face(code, codeBold, bold),
];
