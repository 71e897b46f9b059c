/** A day's activity: 0 is none, 4 is that of the busiest days. */
export type Grade = 0 | 1 | 2 | 3 | 4;

const themes = {
  /** On a dark background, the busiest days are the brightest. */
  standard: {
    grade0: "light-dark(#ebedf0, #2a4075)",
    grade1: "light-dark(#70CBFF, #2970FF)",
    grade2: "#66A9FF",
    grade3: "light-dark(#2970FF, #70CBFF)",
    grade4: "light-dark(#1B41B3, #E0F4FF)",
  },
};

export const getTheme = () => themes.standard;

export const colorOf = (grade: Grade): string => getTheme()[`grade${grade}`];
