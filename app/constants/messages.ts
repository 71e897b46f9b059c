// What the start says when options contradict each other.
export const BOTH_CONNECTION_ERR_MESSAGE = "Cannot use both --testnet and --mainnet.";
export const SPV_CONNECT_WITHOUT_SPV = "Launch with the --spv option in order to use --spvconnect";
export const RPC_WITHOUT_ADVANCED_MODE = "Use --advanced to connect to a tavd instance manually via PRC";
export const RPCCONNECT_INVALID_FORMAT =
  'Please provide a valid host and port for --rpcconnect, eg. --rpcconnect="127.0.0.1:19109"';
export const RPC_MISSING_OPTIONS =
  "Missing RPC connection params. Did you include all of the following: --rpcuser, --rpcpass, --rpccert, --rpcconnect?";
export const SPV_WITH_ADVANCED_MODE = "Cannot use SPV mode and advanced daemon mode at the same time";

export const DIFF_CONNECTION_ERROR = "daemon and quelmont does not have the same network";
/** What a connection fails with that was given up before the node answered. */
export const CONNECTION_DROPPED = "The connection to tavd was dropped";

// Parts of the wallet daemon's seed errors: after the first stand a blank and the position of the rejected word.
export const POSITION_ERROR = "not valid at position";
export const MISMATCH_ERROR = "checksum mismatch";
