/** The theme's picture behind a name of the catalogue: `lnThumb`, `stakingSlideImage3-1`; slides of `ln` say `LN`. */
export const pictureKey = (name: string): string => {
  const [tutorial, slide] = name.replace(/Thumb$/, "").split("SlideImage") as [string, string?];
  return `tutorial-${tutorial === "LN" ? "ln" : tutorial}-${slide ? `slide${slide}` : "thumb"}`;
};

export const pictureStyle = (name: string) => ({ backgroundImage: `var(--${pictureKey(name)})` });
