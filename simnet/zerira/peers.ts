/**
 * The simulated nodes that are always online, with which wallets can open channels and which they can pay. They have no
 * processes of their own: their data are in `ChannelBalances`, and the daemon that communicates with them acts for
 * them.
 */
import { sha256 } from "@noble/hashes/sha2.js";
import { concatBytes, randomBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { publicKeyOf } from "#simnet/chain/keys.ts";
import { encodeRequest, type PaymentRequest } from "./paymentRequest.ts";

export type Peer = {
  /** The public key in hexadecimal. */
  key: string;
  secret: Uint8Array;
  alias: string;
  address: string;
  /** Whether wallets can open channels with it. */
  isOpen: boolean;
  /** Whether it goes offline soon after a channel with it has opened, which can then only be force-closed. */
  leavesEarly: boolean;
};

const FIRST_PORT = 19735;

const createPeer = (alias: string, place: number): Peer => {
  const secret = sha256(utf8ToBytes(`lightning peer ${place}`));
  return {
    key: rawToHex(publicKeyOf(secret)),
    secret,
    alias,
    address: `127.0.0.1:${FIRST_PORT + place}`,
    isOpen: !alias.includes("no channels"),
    leavesEarly: alias.includes("goes away"),
  };
};

export const PEERS: readonly Peer[] = ["Alder", "Birch", "Cedar", "Willow (goes away)", "Yew (takes no channels)"].map(
  createPeer,
);

export const findPeer = (key: string): Peer | undefined => PEERS.find((peer) => peer.key === key);

/**
 * The channels between the peers, by their indexes above. Their balances never run out, but a single payment can't
 * exceed this amount.
 */
export const PEER_CHANNELS: readonly { between: [number, number]; capacity: number }[] = [
  { between: [0, 1], capacity: 500 * UNIT_DIVISOR },
  { between: [1, 2], capacity: 250 * UNIT_DIVISOR },
  { between: [2, 3], capacity: 100 * UNIT_DIVISOR },
  { between: [0, 3], capacity: 50 * UNIT_DIVISOR },
  { between: [2, 4], capacity: 20 * UNIT_DIVISOR },
];

const YEAR_SECONDS = 365 * 24 * 3600;

/** Peers don't store their payment requests: the preimage is derived from the request's payment address. */
export const preimageOf = ({ secret }: Peer, paymentAddress: string): Uint8Array =>
  sha256(concatBytes(secret, hexToBytes(paymentAddress)));

/** Creates a payment request of a peer. */
export const requestOf = (
  peer: Peer,
  network: "mainnet" | "testnet",
  { atoms, description, expiry = YEAR_SECONDS }: Pick<PaymentRequest, "atoms" | "description"> & { expiry?: number },
): string => {
  const paymentAddress = rawToHex(randomBytes(32));
  const paymentHash = rawToHex(sha256(preimageOf(peer, paymentAddress)));
  const timestamp = Math.floor(Date.now() / 1000);
  return encodeRequest({ atoms, description, expiry, timestamp, paymentHash, paymentAddress }, peer.secret, network);
};
