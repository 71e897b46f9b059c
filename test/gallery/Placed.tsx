/*
 * Gives its children a store and a router built on the same page history, so both follow one
 * route.
 */
import { type ReactNode, useState } from "react";
import { PageRouter } from "#app/index/PageRouter.tsx";
import { createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import { sampleStore } from "./sampleWallet.ts";

type Props = { path?: string; state?: Parameters<typeof sampleStore>[0]; children: ReactNode };

/** Renders a component of an open wallet's page, with its own route and state. */
export const Placed = ({ path = "/home", state, children }: Props) => {
  // The initializer runs once per mounted instance, so later changes of path or state have no
  // effect. A different path needs a new key.
  const [{ store, history }] = useState(() => {
    const history = createPageHistory(path);
    return { history, store: sampleStore(state, history) };
  });
  return (
    <StoreProvider store={store}>
      <PageRouter history={history}>{children}</PageRouter>
    </StoreProvider>
  );
};
