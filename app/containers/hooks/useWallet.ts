import { useEffect } from "react";
import { getPeerInfo } from "#app/actions/wallet/peers.ts";
import { useDispatch } from "#app/store/react.ts";

const PEERS_PAUSE_MS = 10_000;

/** Keeps the number of peers up to date while a wallet is open. */
export const useWallet = (): void => {
  const dispatch = useDispatch();
  useEffect(() => {
    const timer = setInterval(() => dispatch(getPeerInfo()), PEERS_PAUSE_MS);
    return () => clearInterval(timer);
  }, [dispatch]);
};
