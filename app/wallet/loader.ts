/** Creates, opens, closes and synchronises a wallet, and generates and decodes seeds. Secrets are never logged. */
import { existsSync } from "node:fs";
import { getWalletDb } from "#app/config/paths.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { encodeMnemonic } from "#app/helpers/mnemonic.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import { walletOf } from "#app/middleware/walletDaemon.ts";
import { SeedService, WalletLoaderService } from "#proto/gen/walletrpc_pb.ts";
import type { CallLog } from "./callLog.ts";
import type { Confirmations } from "./confirmation.ts";
import { passphraseBytes } from "./control.ts";
import type { Credentials } from "./credentials.ts";
import { streamedRequest } from "./streams.ts";
import type { Passphrase } from "./surface/common.ts";
import type { ConfigurationCalls } from "./surface/configuration.ts";
import type { LoaderCalls } from "./surface/loader.ts";

/**
 * Only the wallet's own lifecycle calls come from this service. The two seed calls below name
 * SeedService in full.
 */
const { method } = WalletLoaderService;

/**
 * Null, undefined and an empty passphrase all become undefined, so a sync request then carries no
 * passphrase instead of zero bytes. Opening and creating a wallet convert theirs directly, without
 * this step.
 */
const optionalPassphrase = (passphrase?: Passphrase | null) =>
  passphrase?.length ? passphraseBytes(passphrase) : undefined;

/**
 * One flag for the whole module, not one per key: while one wallet is being created, a creation
 * under another name is refused too.
 */
let isCreating = false;

/**
 * Refuses a creation that would fail after its question, or that would make another one fail: the user would keep the words that he
 * has accepted, while the wallet has another seed.
 */
const createOnce = async (key: ClientKey, create: (walletName: string) => Promise<undefined>): Promise<undefined> => {
  const { testnet, walletName } = walletOf(key);
  // Nothing is awaited between this check and the assignment below, so two calls can't both get
  // past it. An await in between would let them.
  if (isCreating) throw new Error("Another wallet is being created");
  if (existsSync(getWalletDb(testnet, walletName))) throw new Error("The wallet already exists");
  isCreating = true;
  try {
    // The await is needed. With a plain return, the finally block would run as soon as the promise
    // exists and clear the flag while the user still reads the question.
    return await create(walletName);
  } finally {
    // Runs after a failure or a rejected question too, so that the user can try again without a
    // restart.
    isCreating = false;
  }
};

/**
 * The log wrapper of each call follows from what the call carries. Passphrases and keys are
 * arguments, so those calls omit their arguments; the seed calls have secrets in the result or in
 * the input, so they omit both.
 */
export const loaderCalls = (
  { withLog, withLogNoArgs, withLogNoData }: CallLog,
  confirmations: Pick<Confirmations, "seed">,
  { getVavaCert }: Pick<ConfigurationCalls, "getVavaCert">,
  { nodePassword }: Pick<Credentials, "nodePassword">,
): LoaderCalls => ({
  createWallet: withLogNoArgs(
    (key, _publicPassphrase, privatePassphrase, seedHex) =>
      createOnce(key, async (walletName) => {
        // decoded before it is shown, so that the user confirms exactly the bytes that the daemon gets
        const seed = hexToBytes(seedHex);
        // Only a seed of 32 bytes is shown as words: 64 hex digits give a mnemonic, while 32
        // digits give 16 bytes, which are shown as hex.
        const shown = seed.length === 32 ? await encodeMnemonic(rawToHex(seed)) : rawToHex(seed);
        // Must stay before the request: if this promise rejects, the daemon is never asked to
        // create anything.
        await confirmations.seed(shown, walletName);
        const request = { privatePassphrase: passphraseBytes(privatePassphrase), seed };
        return mappedRequest(key, method.createWallet, request, () => undefined);
      }),
    "Create Wallet",
  ),
  createWatchingOnlyWallet: withLogNoArgs(
    (key, extendedPubKey) =>
      createOnce(key, () => mappedRequest(key, method.createWatchingOnlyWallet, { extendedPubKey }, () => undefined)),
    "Create Watch Only Wallet",
  ),
  openWallet: withLogNoArgs(
    async (key, publicPassphrase) =>
      simpleRequest(key, method.openWallet, { publicPassphrase: passphraseBytes(publicPassphrase) }),
    "Open Wallet",
  ),
  closeWallet: withLog(async (key) => mappedRequest(key, method.closeWallet, {}, () => undefined), "Close Wallet"),
  spvSync: withLogNoArgs(
    async (key, peers, discoverAccounts, privatePassphrase) =>
      streamedRequest(key, method.spvSync, {
        spvConnect: peers ?? [],
        discoverAccounts,
        privatePassphrase: optionalPassphrase(privatePassphrase),
      }),
    "Start SPV Sync",
  ),
  rpcSync: withLogNoArgs(
    async (key, node, discoverAccounts, privatePassphrase) =>
      streamedRequest(key, method.rpcSync, {
        networkAddress: `${node.rpc_host}:${node.rpc_port}`,
        username: node.rpc_user,
        password: passphraseBytes(nodePassword(node).reveal(node.rpc_pass)),
        certificate: new Uint8Array(getVavaCert(node.rpc_cert)),
        discoverAccounts,
        privatePassphrase: optionalPassphrase(privatePassphrase),
      }),
    "Start RPC Sync",
  ),
  rescanPoint: withLog(async (key) => simpleRequest(key, method.rescanPoint, {}), "Get Rescan Point"),
  generateSeed: withLogNoData(
    async (key) =>
      mappedRequest(key, SeedService.method.generateRandomSeed, {}, ({ seedBytes, seedHex, seedMnemonic }) => ({
        seedBytes: rawToHex(seedBytes),
        seedHex,
        seedMnemonic,
      })),
    "Generate Seed",
  ),
  // the error may repeat the invalid word
  decodeSeed: withLogNoData(
    async (key, userInput) =>
      mappedRequest(key, SeedService.method.decodeSeed, { userInput }, ({ decodedSeed }) => ({
        decodedSeed: rawToHex(decodedSeed),
      })),
    "Decode Seed",
    { noErrorText: true },
  ),
});
