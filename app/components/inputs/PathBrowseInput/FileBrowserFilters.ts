/** The file types in a file dialog. */
export const FileBrowserFilters = {
  csv: { key: "csv", extensions: ["csv"] },
  all: { key: "all", extensions: ["*"] },
} as const;

export type FileBrowserFilter = (typeof FileBrowserFilters)[keyof typeof FileBrowserFilters];

/** Their names in the dialog, by key. */
export const FileBrowserFilterNames = {
  csv: { id: "fileBrowserTypes.csv.name", defaultMessage: "CSV Files" },
  all: { id: "fileBrowserTypes.all.name", defaultMessage: "All Files" },
} as const;
