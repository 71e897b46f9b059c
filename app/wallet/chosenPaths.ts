/**
 * The files and folders that the page may use: only those that its user chose in a file dialog, or typed and then accepted
 * in the confirmation view. The page could name a wallet's database, or a file that another program runs.
 */
import { resolve } from "node:path";
import { getAppdataPath, getRemoteCredentials } from "#app/config/index.ts";
import { getAppDataDirectory, getVavaPath } from "#app/config/paths.ts";
import { followLinks, isBelow, isHidden } from "#app/helpers/files.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { PathUse } from "./surface/files.ts";

export type ChosenPaths = ReturnType<typeof createChosenPaths>;

export const createChosenPaths = ({ request }: Pick<MainProcess, "request">) => {
  /** For each path: where it led when the user agreed to it. Some links change by themselves, such as `/proc/PID/cwd`. */
  const chosen: Record<PathUse, Map<string, string>> = { read: new Map(), write: new Map(), nodeData: new Map() };

  /** Chosen in an earlier run or on the command line, or used by the node that was started. */
  const known: Record<PathUse, () => (string | undefined)[]> = {
    read: () => [
      getRemoteCredentials()?.rpc_cert,
      request("get-cli-options").rpcCert,
      request("get-tavd-rpc-credentials").rpc_cert,
    ],
    write: () => [],
    nodeData: () => [getAppdataPath(), getVavaPath()],
  };

  const find = (use: PathUse, given: string): string | undefined => {
    const path = resolve(given);
    const place = chosen[use].get(path);
    if (place !== undefined && place === followLinks(path)) return place;
    return known[use]().some((one) => one && resolve(one) === path) ? path : undefined;
  };

  return {
    isChosen: (use: PathUse, path: string): boolean => find(use, path) !== undefined,
    /** `place` is what the user saw. */
    choose: (use: PathUse, path: string, place = followLinks(resolve(path))) => {
      chosen[use].set(resolve(path), place).set(place, place);
    },
    forget: (use: PathUse, place: string) => {
      for (const [path, one] of chosen[use]) if (one === place) chosen[use].delete(path);
    },
    /**
     * Returns the place to which a chosen path leads, and throws for any other path, also if it leads elsewhere by now. Use
     * the returned path, because the given one could change. An empty path stands for none.
     */
    require: <Path extends string | null | undefined>(use: PathUse, path: Path): Path | string => {
      if (!path) return path;
      const place = find(use, path);
      if (place === undefined) throw new Error(`The user did not choose ${path}`);
      // Everybody would agree that the application uses its own files. The page, which knows the passphrase, could open a wallet's
      // database, or destroy it.
      if (use === "read" && /\.db$/i.test(place)) throw new Error(`${path} may contain a wallet's keys`);
      if (use === "write" && (isHidden(place) || isBelow(getAppDataDirectory(), place))) {
        throw new Error(`${path} is hidden, or belongs to the application`);
      }
      return place;
    },
  };
};
