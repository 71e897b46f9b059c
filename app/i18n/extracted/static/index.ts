import dialogs from "./dialogs.json";
import menu from "./menu.json";

/** A text outside the wallet page. It is shown unchanged, without message formatting. */
export type StaticMessage = { id: string; defaultMessage: string };

export const staticFilesData: StaticMessage[][] = [menu, dialogs];

/** English texts of the menus and the system dialogs by message id. */
const staticDefaults: Readonly<Record<string, string>> = Object.fromEntries(
  staticFilesData.flat().map(({ id, defaultMessage }) => [id, defaultMessage]),
);

export default staticDefaults;
