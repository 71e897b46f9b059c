/** How busy a day was, from none of its tickets' doings to as many as on the busiest day. */
export type Grade = 0 | 1 | 2 | 3 | 4;

const themes = {
  standard: {
    grade0: "#ebedf0",
    grade1: "#70CBFF",
    grade2: "#66A9FF",
    grade3: "#2970FF",
    grade4: "#1B41B3",
  },
};

export const getTheme = () => themes.standard;

export const colorOf = (grade: Grade): string => getTheme()[`grade${grade}`];
