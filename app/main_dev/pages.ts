import { join } from "node:path";
import { fileURLToPath } from "node:url";

const here = import.meta.dirname;

/** The files of the application's own pages. */
export const pages = {
  wallet: join(here, "dist/app.html"),
  confirmation: join(here, "dist/confirmation-dialog.html"),
  secondInstance: join(here, "staticPages/secondInstance.html"),
  startFailed: join(here, "staticPages/startFailed.html"),
};

/** Whether a URL names this file. Its query and fragment don't count: a page can change them without being left. */
export const isPage = (file: string, url: string): boolean => {
  try {
    return fileURLToPath(url) === file;
  } catch {
    return false;
  }
};
