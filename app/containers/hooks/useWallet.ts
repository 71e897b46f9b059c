import { useEffect } from "react";
import { getPeerInfo } from "#app/actions/wallet/peers.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

const PEERS_PAUSE_MS = 10_000;

export const useWallet = () => {
  const dispatch = useDispatch();
  useEffect(() => {
    const timer = setInterval(() => dispatch(getPeerInfo()), PEERS_PAUSE_MS);
    return () => clearInterval(timer);
  }, [dispatch]);
  return { expandSideBar: useSelector(selectors.expandSideBar) };
};
