/**
 * Converts a name in the catalogue to the theme's image: `lnThumb`, `stakingSlideImage3-1`; slides of `ln` have `LN`.
 */
export const pictureKey = (name: string): string => {
  const [tutorial, slide] = name.replace(/Thumb$/, "").split("SlideImage") as [string, string?];
  return `tutorial-${tutorial === "LN" ? "ln" : tutorial}-${slide ? `slide${slide}` : "thumb"}`;
};

export const pictureStyle = (name: string) => ({ backgroundImage: `var(--${pictureKey(name)})` });
