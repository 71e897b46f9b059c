/** The part of the proposals' benchmark that runs in the page, with the bridge of the running application. */
import { createRoot } from "react-dom/client";
import { Route, Routes } from "react-router";
import { getTokenAndInitialBatch, viewProposalDetails } from "#app/actions/GovernanceActions.ts";
import { ProposalDetailsPage } from "#app/components/views/ProposalDetailsPage/index.ts";
import { EXTERNALREQUEST_CIVARA } from "#app/constants/quelmont.ts";
import { ThemeProvider } from "#app/du-do/index.ts";
import { LocaleProvider } from "#app/i18n/LocaleProvider.tsx";
import { en } from "#app/i18n/locales/index.ts";
import { PageRouter } from "#app/index/PageRouter.tsx";
import * as selectors from "#app/selectors/index.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { StoreProvider } from "#app/store/react.ts";
import type { WalletBridge } from "#app/wallet/surface.ts";
import { testState } from "#test/page/testState.ts";

declare const wallet: WalletBridge;

/** Opens a page that has loaded the lists, but no proposal's details. */
const loadLists = async (walletService: string) => {
  // The permission is needed in two places: here for the bridge, and below in the settings of the
  // store. It has to be given before the lists are requested.
  await wallet.allowExternalRequest(EXTERNALREQUEST_CIVARA);
  const history = createPageHistory();
  const { currentSettings } = testState().settings;
  const state = testState({
    settings: {
      currentSettings: { ...currentSettings, network: "testnet", allowedExternalRequests: [EXTERNALREQUEST_CIVARA] },
    },
    daemon: { walletName: "bench" },
    grpc: { walletService },
  });
  const store = configureStore(state, history);
  await store.dispatch(getTokenAndInitialBatch());
  return { store, history };
};

/** The proposals under vote, except the one whose tickets are not cached. */
const findProposals = async (walletService: string): Promise<string[]> => {
  const { store } = await loadLists(walletService);
  // Without a list of proposals the result is empty, so there is nothing to open.
  const proposals = selectors.activeVoteProposals(store.getState()) ?? [];
  // Keeps a token only if it consists entirely of letters, digits and underscores; a hyphen
  // anywhere drops it.
  return proposals.map(({ token }) => token).filter((token) => /^\w+$/.test(token));
};

/** The time until a proposal's text is shown, and until the wallet's tickets for the vote are known. */
const openProposal = async (walletService: string, token: string) => {
  // A new store for each call, so details loaded for one proposal can't shorten the time of the
  // next. The lists are loaded before the clock starts and don't count.
  const { store, history } = await loadLists(walletService);
  store.dispatch(viewProposalDetails(token));
  const place = document.body.appendChild(document.createElement("section"));
  const root = createRoot(place);
  const start = performance.now();
  // Zero means not seen yet, which is why `||=` below keeps the first time and ignores later ones.
  const times = { text: 0, tickets: 0 };
  await new Promise<void>((resolve) => {
    // Observes before the first render, so that no change is missed. If the text appears at 120 ms
    // beside a progress bar that goes away at 300 ms, the times are 120 and 300; without a bar
    // both are the same.
    new MutationObserver((_, observer) => {
      const now = performance.now() - start;
      if (place.querySelector(".markdown-body")) times.text ||= now;
      // A missing progress bar counts only after the text is there, because the page may have none
      // before it starts to load.
      if (!times.text || place.querySelector("[role=progressbar]")) return;
      times.tickets = now;
      observer.disconnect();
      resolve();
    }).observe(place, { childList: true, subtree: true });
    root.render(
      <ThemeProvider themes={{ light: {} }} defaultThemeName="light">
        <StoreProvider store={store}>
          <PageRouter history={history}>
            <LocaleProvider locale={en}>
              <Routes>
                <Route path="/proposal/details/:token/*" element={<ProposalDetailsPage />} />
              </Routes>
            </LocaleProvider>
          </PageRouter>
        </StoreProvider>
      </ThemeProvider>,
    );
  });
  // Unmounts the page so that its components don't keep working while the next proposal is
  // measured.
  root.unmount();
  place.remove();
  return times;
};

// Functions evaluated in the page find these by their global names, not through the module's
// scope.
Object.assign(globalThis, { findProposals, openProposal });
