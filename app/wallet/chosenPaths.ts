/**
 * The files and folders that the page may use: only those that its user chose in a file dialog, or typed and then accepted
 * in the confirmation view. The page could name a wallet's database, or a file that another program runs.
 */
import { resolve } from "node:path";
import { getAppdataPath, getRemoteCredentials } from "#app/config/index.ts";
import { getVavaPath } from "#app/config/paths.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { PathUse } from "./surface/files.ts";

export type ChosenPaths = ReturnType<typeof createChosenPaths>;

export const createChosenPaths = ({ request }: Pick<MainProcess, "request">) => {
  const chosen: Record<PathUse, Set<string>> = { read: new Set(), write: new Set(), nodeData: new Set() };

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

  const isChosen = (use: PathUse, path: string): boolean =>
    chosen[use].has(resolve(path)) || known[use]().some((one) => one && resolve(one) === resolve(path));

  return {
    isChosen,
    choose: (use: PathUse, ...paths: string[]) => {
      for (const path of paths) chosen[use].add(resolve(path));
    },
    forget: (use: PathUse, path: string) => {
      chosen[use].delete(resolve(path));
    },
    /**
     * Returns the absolute path of a chosen one, and throws for any other: use the returned path, because the given one
     * could lead elsewhere through a link and `..`. An empty path stands for none.
     */
    require: <Path extends string | null | undefined>(use: PathUse, path: Path): Path | string => {
      if (!path) return path;
      if (!isChosen(use, path)) throw new Error(`The user did not choose ${path}`);
      return resolve(path);
    },
  };
};
