/*
 * Reads the network, the list of networks and two network flags from the store, rerendering on
 * changes.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useNetwork = () => ({
  network: useSelector(selectors.network),
  networks: useSelector(selectors.networks),
  isTestNet: useSelector(selectors.isTestNet),
  isMainNet: useSelector(selectors.isMainNet),
});
