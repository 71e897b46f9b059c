/** The synchronisation progress of the full node and the wallet, and the newest block. */
import type { State } from "#app/store/index.ts";
import { field, flag } from "./field.ts";

/**
 * Readers made with `field` return the store's own value, not a copy. The result therefore stays
 * the same object until the slice gets a new one, and it must not be modified.
 */
export const appVersion = field("daemon", "appVersion");
export const updateAvailable = field("daemon", "updateAvailable");
export const closingWaits = field("daemon", "closingWaits");
export const shutdownRequested = field("daemon", "shutdownRequested");

// the full node
export const daemonError = field("daemon", "daemonError");
export const daemonWarning = field("daemon", "daemonWarning");
/**
 * Passes on the stored value as it is, without turning it into a boolean as `flag` would.
 */
export const isDaemonRemote = field("daemon", "daemonRemote");
export const getDaemonStarted = field("daemon", "daemonStarted");
export const daemonStopped = field("daemon", "daemonStopped");
export const getDaemonSynced = field("daemon", "daemonSynced");
export const getCurrentBlockCount = field("daemon", "currentBlockCount");
export const getNeededBlocks = field("daemon", "neededBlocks");
/**
 * The selector and the field have different names here, so a search for one does not find the
 * other.
 */
export const getEstimatedTimeLeft = field("daemon", "timeLeftEstimate");

// questions of the first run that are still to be shown
export const setLanguage = field("daemon", "setLanguage");
export const showTutorial = field("daemon", "tutorial");
export const visitedTutorialTabs = field("daemon", "visitedTutorialTabs");
export const showPrivacy = field("daemon", "showPrivacy");
export const showSpvChoice = field("daemon", "showSpvChoice");

export const getWalletReady = field("daemon", "walletReady");
export const walletError = field("daemon", "walletError");
/**
 * Read with `flag`, so a missing value arrives as false and not as undefined.
 */
export const showStakingWarning = flag("walletLoader", "showStakingWarning");
export const startWalletServiceAttempt = field("grpc", "startWalletServiceAttempt");

// the wallet daemon's interface
export const requiredWalletRPCVersion = field("version", "requiredVersion");
export const versionInvalid = field("version", "versionInvalid");
export const getVersionServiceError = field("version", "getVersionServiceError");
export const getWalletRPCVersionError = field("version", "getWalletRPCVersionError");
/**
 * Undefined until the version request has a response.
 */
export const walletRPCVersion = ({ version }: State) => version.getWalletRPCVersionResponse?.versionString;
/**
 * Gives a text exactly while the version is marked invalid, so callers can use the result itself
 * as the condition. `||` also replaces an empty message, which would otherwise look like no error
 * at all.
 */
export const versionInvalidError = ({ version }: State) =>
  version.versionInvalid ? version.versionInvalidError || "Unknown Error" : undefined;

// the wallet's synchronisation
export const getSyncAttemptRequest = field("walletLoader", "syncAttemptRequest");
/**
 * Comes from the `walletLoader` slice and is independent of `getDaemonSynced`, which reads the
 * `daemon` slice.
 */
export const synced = field("walletLoader", "synced");
export const peerCount = field("walletLoader", "peerCount");
export const syncFetchMissingCfiltersAttempt = field("walletLoader", "syncFetchMissingCfiltersAttempt");
export const syncFetchMissingCfiltersStart = field("walletLoader", "syncFetchMissingCfiltersStart");
export const syncFetchMissingCfiltersEnd = field("walletLoader", "syncFetchMissingCfiltersEnd");
export const syncFetchHeadersAttempt = field("walletLoader", "syncFetchHeadersAttempt");
export const syncFetchHeadersCount = field("walletLoader", "syncFetchHeadersCount");
/**
 * This selector and the next put "First" and "Last" in another place than the fields they read, so
 * renaming either side needs care.
 */
export const syncFetchHeadersFirstHeaderTime = field("walletLoader", "syncFirstFetchedHeaderTime");
export const syncFetchHeadersLastHeaderTime = field("walletLoader", "syncLastFetchedHeaderTime");
export const syncFetchHeadersComplete = field("walletLoader", "syncFetchHeadersComplete");
export const syncFetchTimeStart = field("walletLoader", "syncFetchTimeStart");
export const syncDiscoverAddressesAttempt = field("walletLoader", "syncDiscoverAddressesAttempt");
export const syncRescanAttempt = field("walletLoader", "syncRescanAttempt");

// the chain according to the wallet
export const currentBlockHeight = field("grpc", "currentBlockHeight");
export const lastBlockTimestamp = field("grpc", "recentBlockTimestamp");
/**
 * Not the same value as `peerCount` above: this one is `peersCount` in the `grpc` slice, that one
 * is kept in `walletLoader`.
 */
export const getPeersCount = field("grpc", "peersCount");
