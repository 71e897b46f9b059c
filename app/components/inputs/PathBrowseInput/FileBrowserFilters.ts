/** The kinds of files that a file dialog offers. */
export const FileBrowserFilters = {
  csv: { key: "csv", extensions: ["csv"] },
  all: { key: "all", extensions: ["*"] },
} as const;

export type FileBrowserFilter = (typeof FileBrowserFilters)[keyof typeof FileBrowserFilters];

/** What the dialog calls them, by their key. */
export const FileBrowserFilterNames = {
  csv: { id: "fileBrowserTypes.csv.name", defaultMessage: "CSV Files" },
  all: { id: "fileBrowserTypes.all.name", defaultMessage: "All Files" },
} as const;
