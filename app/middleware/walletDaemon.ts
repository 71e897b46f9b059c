/** Connections to the services of the wallet daemon. */
import type { DescService } from "@bufbuild/protobuf";
import { getWalletCert } from "#app/config/index.ts";
import { getWalletPath } from "#app/config/paths.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { required } from "#app/helpers/required.ts";
import { connect } from "./grpcClient.ts";

/** The package of the daemon's services. */
export const WALLET_DAEMON = "walletrpc";

const LOOPBACK = /^(127\.0\.0\.1|localhost|\[?::1\]?)$/;

type Pem = string | Uint8Array;

const asPem = (text: Pem) => (typeof text === "string" ? text : Buffer.from(text));

type Wallet = { testnet: boolean; walletName: string };

const wallets = new Map<ClientKey, Wallet>();

/** The wallet to which a connection leads. Its own certificate proves that. */
export const walletOf = (key: ClientKey): Wallet => required(wallets.get(key), "wallet of this connection");

/**
 * The daemon accepts only the client certificate that it issued at its start; the client accepts only the wallet's own
 * certificate.
 */
export const getServiceClient =
  (service: DescService) =>
  async (
    testnet: boolean,
    walletName: string,
    address: string,
    port: string | number,
    clientKey: Pem,
    clientCert: Pem,
  ): Promise<ClientKey> => {
    if (!LOOPBACK.test(address)) throw new Error(`The wallet daemon runs on this machine, not at ${address}`);
    const ca = getWalletCert(getWalletPath(testnet, walletName));
    if (!ca?.length) throw "Unable to load tavwallet certificate.  tavwallet not running?";
    const identity = { ca, key: asPem(clientKey), cert: asPem(clientCert) };
    const key = await connect(service.typeName, port, identity);
    wallets.set(key, { testnet, walletName });
    return key;
  };
