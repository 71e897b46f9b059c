/*
 * Types the steps that bring a wallet into use. A seed is generated or decoded with the seed
 * service's key; the loader's key then serves to create or open a wallet and to synchronize it,
 * through peers or through a daemon's RPC credentials.
 */
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import type { ClientKey, GeneratedSeed, StreamedResponse, SyncNotification } from "#app/constants/records.ts";
import type { Passphrase } from "./common.ts";

export type LoaderCalls = {
  /** Shows the seed first; a refusal rejects with "User rejected confirmation" and creates nothing. */
  createWallet: (
    loader: ClientKey,
    publicPassphrase: Passphrase | null | undefined,
    privatePassphrase: Passphrase,
    seedHex: string,
  ) => Promise<void>;
  /**
   * Takes an extended public key in place of a seed and passphrases; `openWallet` reports such a
   * wallet as `watchingOnly`.
   */
  createWatchingOnlyWallet: (loader: ClientKey, extendedPubKey: string, unused?: unknown) => Promise<void>;
  openWallet: (loader: ClientKey, publicPassphrase: Passphrase) => Promise<{ watchingOnly: boolean }>;
  closeWallet: (loader: ClientKey) => Promise<void>;
  /**
   * The promise resolves with a stream, not with a finished synchronization: progress, the end and
   * later errors arrive as the stream's events.
   */
  spvSync: (
    loader: ClientKey,
    peers: string[] | null | undefined,
    isDiscoveringAccounts: boolean,
    privatePassphrase?: Passphrase | null,
  ) => Promise<StreamedResponse<SyncNotification>>;
  rpcSync: (
    loader: ClientKey,
    credentials: DaemonRpcCredentials,
    isDiscoveringAccounts: boolean,
    privatePassphrase?: Passphrase | null,
  ) => Promise<StreamedResponse<SyncNotification>>;
  rescanPoint: (loader: ClientKey) => Promise<{ rescanPointHash: string }>;
  generateSeed: (seedService: ClientKey) => Promise<GeneratedSeed>;
  /** The seed in hexadecimal. */
  decodeSeed: (seedService: ClientKey, userInput: string) => Promise<{ decodedSeed: string }>;
};
