/** The text and animation of the progress bar for each state of the start, and while the wallet synchronises. */
import type { ComponentType, ReactNode } from "react";
import type { useDaemonStartup } from "#app/hooks/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./GetStartedPage.module.css";
import type { LoaderBarContainerProps } from "./helpers/index.ts";
import { LedgerLoaderBarContainer, TrezorLoaderBarContainer } from "./PreCreateWallet/index.ts";

/**
 * Every field is optional, and a phase without showLoaderBar counts as one with a bar: the hook
 * hides the bar only if the value is exactly false.
 */
type Phase = {
  text?: ReactNode;
  animationType?: string;
  showLoaderBar?: boolean;
  /**
   * Set only for the hardware wallets' phases. It survives a running synchronisation step, since
   * phaseOf then replaces just the text and the animation.
   */
  loaderBarContainer?: ComponentType<LoaderBarContainerProps>;
};

/** States that wait for the user, in which the bar shows no progress. */
const nothing: Phase = { showLoaderBar: false };

/**
 * The keys are state names without the name of a parent state. A state that is not listed, such as
 * preStart, gives undefined, which phaseOf spreads into an empty phase: the bar is shown, but has
 * no text of its own.
 */
const phasesOfStart: Readonly<Record<string, Phase>> = {
  startAdvancedDaemon: nothing,
  choosingWallet: nothing,
  connectingDaemon: { text: <T id="loaderBar.WaitingConnection" m="Connecting to daemon..." /> },
  checkingNetworkMatch: { text: <T id="loaderBar.checkingNetwork" m="Checking if network matches..." /> },
  startingDaemon: {
    text: <T id="loaderBar.StartingDaemon" m="Starting Daemon..." />,
    animationType: styles.daemonWaiting,
  },
  syncingDaemon: {
    text: <T id="loaderBar.syncingDaemon" m="Syncing Daemon..." />,
    animationType: styles.blockchainSyncing,
  },
  walletPubpassInput: { text: <T id="loaderBar.walletPubPass" m="Insert your pubkey" /> },
  walletDiscoverAccountsPassInput: {
    text: <T id="loaderBar.walletDiscoverAccountsPass" m="Type passphrase to discover accounts" />,
  },
  startingWallet: { text: <T id="loaderBar.startingWallet" m="Starting wallet..." /> },
  syncingRPC: {
    text: <T id="loaderBar.syncingRPC" m="Syncing RPC connection..." />,
    animationType: styles.establishingRpc,
  },
};

const newTrezorWallet: Phase = {
  text: <T id="loaderBar.preCreateTrezorWalletCreate" m="Create a trezor wallet..." />,
  loaderBarContainer: TrezorLoaderBarContainer,
};
const newLedgerWallet: Phase = {
  text: <T id="loaderBar.preCreateLedgerWalletCreate" m="Create a ledger wallet..." />,
  loaderBarContainer: LedgerLoaderBarContainer,
};

/** The values that determine the phase of a synchronisation. */
export const phaseValues = [
  "syncFetchMissingCfiltersAttempt",
  "syncFetchHeadersAttempt",
  "syncDiscoverAddressesAttempt",
  "syncRescanAttempt",
  "synced",
  "selectedWalletSelector",
] as const;

/**
 * Derived from phaseValues, which the hook also passes to useDaemonStartup. A flag for a new step
 * must therefore be added to that list first, and is then both requested and accepted here.
 */
type Flags = Pick<ReturnType<typeof useDaemonStartup>, (typeof phaseValues)[number]>;

/** The first matching phase is used. */
const phasesOfSync: readonly (Phase & { flag: keyof Flags })[] = [
  {
    flag: "syncFetchMissingCfiltersAttempt",
    text: <T id="getStarted.header.fetchingMissing.meta" m="Fetching missing committed filters" />,
    animationType: styles.daemonWaiting,
  },
  {
    flag: "syncFetchHeadersAttempt",
    text: <T id="getStarted.header.fetchingBlockHeaders.meta" m="Fetching block headers" />,
    animationType: styles.fetchingHeaders,
  },
  {
    flag: "syncDiscoverAddressesAttempt",
    text: <T id="getStarted.header.discoveringAddresses.meta" m="Discovering addresses" />,
    animationType: styles.discoveringAddresses,
  },
  {
    flag: "syncRescanAttempt",
    text: <T id="getStarted.header.rescanWallet.meta" m="Scanning blocks for transactions" />,
    animationType: styles.scanningBlocks,
  },
  {
    flag: "synced",
    text: <T id="getStarted.header.finishingStart.meta" m="Finishing to load wallet" />,
    animationType: styles.finalizingSetup,
  },
];

/** Shown until the daemon has closed the wallet, whatever step was running. */
const closing: Phase = { text: <T id="settings.closeWalletModalOk" m="Close Wallet" /> };
/**
 * In these states a wallet is normally selected, so phaseOf takes a missing selection as the sign
 * that it is being closed.
 */
const statesWithWallet = ["startingWallet", "walletPubpassInput", "walletDiscoverAccountsPassInput", "syncingRPC"];

type Devices = { isTrezor?: boolean; isLedger?: boolean };

/**
 * Three sources are combined in order of precedence: closing, then the running synchronisation
 * step, then the state itself. In syncingRPC with only syncRescanAttempt set, the text is
 * "Scanning blocks for transactions"; if syncFetchHeadersAttempt is set too, "Fetching block
 * headers" wins, as it is listed earlier.
 */
export const phaseOf = (state: string, flags: Flags, { isTrezor, isLedger }: Devices): Phase => {
  // This has to come before the flags are looked at, because a step that is still marked as
  // running would otherwise put its own text over the closing one.
  if (statesWithWallet.includes(state) && !flags.selectedWalletSelector) return closing;
  // A wallet without a device gets no bar while it is created. If both flags were set, Trezor
  // would win.
  const onDevice = isTrezor ? newTrezorWallet : isLedger ? newLedgerWallet : nothing;
  const phase = state === "preCreateWallet" ? onDevice : phasesOfStart[state];
  const running = phasesOfSync.find(({ flag }) => flags[flag]);
  // The two fields are copied by name so that `flag` does not get into the result, which the hook
  // spreads into the page's props. Visibility stays with the state: choosingWallet with `synced`
  // set gets a text, but still showLoaderBar false.
  return { ...phase, ...(running && { text: running.text, animationType: running.animationType }) };
};
