/** The parameters of the coin and of its two networks. */

/** The two bytes before the hash in an encoded address. */
export type AddressId = readonly [number, number];

export type ChainParams = {
  /** The number of blocks from a ticket's purchase until it is live. */
  readonly TicketMaturity: number;
  /** The number of blocks after which a live ticket expires without a vote. */
  readonly TicketExpiry: number;
  readonly CoinbaseMaturity: number;
  /** The number of blocks until the change of a ticket purchase can be spent. */
  readonly SStxChangeMaturity: number;
  /** Unix seconds. */
  readonly GenesisTimestamp: number;
  /** Seconds. */
  readonly TargetTimePerBlock: number;
  /** The number of blocks between two ticket prices. */
  readonly WorkDiffWindowSize: number;
  readonly LegacyHDCoinType: number;
  readonly HDCoinType: number;
  /** The treasury's former address, from before it had a balance of its own. */
  readonly TreasuryAddress: string;
  readonly trezorCoinName: string;
  readonly NetworkAddressPrefix: string;
  readonly PubKeyAddrID: AddressId;
  readonly PubKeyHashAddrID: AddressId;
  readonly PKHEdwardsAddrID: AddressId;
  readonly PKHSchnorrAddrID: AddressId;
  readonly ScriptHashAddrID: AddressId;
  /** The wallet daemon's port for the exchange client. */
  readonly DefaultWalletRPCListener: string;
  /** Compressed public keys that sign treasury spends. */
  readonly CvKeys: readonly string[];
};

export const MainNetParams: ChainParams = {
  TicketMaturity: 256,
  TicketExpiry: 40960,
  CoinbaseMaturity: 256,
  SStxChangeMaturity: 1,
  GenesisTimestamp: 1454954400,
  TargetTimePerBlock: 300,
  WorkDiffWindowSize: 144,
  LegacyHDCoinType: 20,
  HDCoinType: 42,
  TreasuryAddress: "Dcur2mcGjmENx4DhNqDctW5wJCVyT3Qeqkx",
  trezorCoinName: "Tavrel",
  NetworkAddressPrefix: "D",
  PubKeyAddrID: [0x13, 0x86],
  PubKeyHashAddrID: [0x07, 0x3f],
  PKHEdwardsAddrID: [0x07, 0x1f],
  PKHSchnorrAddrID: [0x07, 0x01],
  ScriptHashAddrID: [0x07, 0x1a],
  DefaultWalletRPCListener: "127.0.0.1:9110",
  CvKeys: ["03f6e7041f1cf51ee10e0a01cd2b0385ce3cd9debaabb2296f7e9dee9329da946c"],
};

export const TestNetParams: ChainParams = {
  TicketMaturity: 16,
  TicketExpiry: 6144,
  CoinbaseMaturity: 16,
  SStxChangeMaturity: 1,
  GenesisTimestamp: 1489550400,
  TargetTimePerBlock: 120,
  WorkDiffWindowSize: 144,
  LegacyHDCoinType: 11,
  HDCoinType: 1,
  TreasuryAddress: "TcrypGAcGCRVXrES7hWqVZb5oLJKCZEtoL1",
  trezorCoinName: "Tavrel Testnet",
  NetworkAddressPrefix: "T",
  PubKeyAddrID: [0x28, 0xf7],
  PubKeyHashAddrID: [0x0f, 0x21],
  PKHEdwardsAddrID: [0x0f, 0x01],
  PKHSchnorrAddrID: [0x0e, 0xe3],
  ScriptHashAddrID: [0x0e, 0xfc],
  DefaultWalletRPCListener: "127.0.0.1:19110",
  CvKeys: ["03beca9bbd227ca6bb5a58e03a36ba2b52fff09093bd7a50aee1193bccd257fb8a"],
};

/** Atoms per coin. */
export const UNIT_DIVISOR = 100_000_000;

// Amounts in atoms; fees in atoms per 1000 bytes, but MIN_RELAY_FEE in coins.
export const MAX_TAV_AMOUNT = 2_100_000_000_000_000;
export const MaxAmount = MAX_TAV_AMOUNT;
export const MIN_RELAY_FEE = 0.0001;
export const MIN_RELAY_FEE_ATOMS = 10_000;
export const DefaultRelayFeePerKb = 10_000;
export const MIN_MIX_DENOMINATION_ATOMS = 262_144;
export const MIN_MIX_DENOMINATION = MIN_MIX_DENOMINATION_ATOMS;

// Script sizes in bytes.
export const P2PKHPkScriptSize = 25;
export const RedeemP2PKHSigScriptSize = 108;
export const TicketCommitmentScriptSize = 32;
export const SStxPKHMinOutSize = 32;
export const ripemd160Size = 20;

export const STEcdsaSecp256k1 = 0;
export const STEd25519 = 1;
export const STSchnorrSecp256k1 = 2;

/** The largest number of outputs to others that the transaction page lists individually. */
export const MaxNonWalletOutputs = 10;

/** A VSP server below this version counts as outdated. */
export const MIN_VSP_VERSION = "1.1.0";

/** The coin's asset id in the exchange client. */
export const COIN_ASSET = 42;
