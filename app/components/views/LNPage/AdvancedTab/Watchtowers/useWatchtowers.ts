/*
 * Loads the list of watchtowers into the store on mount and offers commands to add and remove one.
 * Each command is followed by a new request for the list, since the commands themselves do not
 * hand back the changed list.
 */
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { addWatchtower, listWatchtowers, removeWatchtower } from "#app/actions/LNActions.ts";
import { useMountEffect } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useCommands, useSelector } from "#app/store/react.ts";

const commands = { addWatchtower, listWatchtowers, removeWatchtower };

export const useWatchtowers = () => {
  const towers = useCommands(commands);
  // Fills the list for the first display; later loads come from andList.
  useMountEffect(() => runInBackground(towers.listWatchtowers()));
  // reloads the list after each change, also after a failure
  const andList = (change: Promise<void>) => runInBackground(change.then(() => towers.listWatchtowers()));
  return {
    towersList: useSelector(selectors.lnTowersList),
    /** The key is in hexadecimal. */
    addWatchtower: (pubkey: string, address: string) => andList(towers.addWatchtower(pubkey, address)),
    removeWatchtower: (pubkey: string) => andList(towers.removeWatchtower(pubkey)),
  };
};
