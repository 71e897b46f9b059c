// The errors for options that exclude each other.
export const BOTH_CONNECTION_ERR_MESSAGE = "Cannot use both --testnet and --mainnet.";
export const SPV_CONNECT_WITHOUT_SPV = "Launch with the --spv option in order to use --spvconnect";
export const RPC_WITHOUT_ADVANCED_MODE = "Use --advanced to connect to a tavd instance manually via PRC";
export const RPCCONNECT_INVALID_FORMAT =
  'Please provide a valid host and port for --rpcconnect, eg. --rpcconnect="127.0.0.1:19109"';
export const RPC_MISSING_OPTIONS =
  "Missing RPC connection params. Did you include all of the following: --rpcuser, --rpcpass, --rpccert, --rpcconnect?";
export const SPV_WITH_ADVANCED_MODE = "Cannot use SPV mode and advanced daemon mode at the same time";

export const DIFF_CONNECTION_ERROR = "daemon and quelmont does not have the same network";
/** The error of a connection that was cancelled before the node answered. */
export const CONNECTION_DROPPED = "The connection to tavd was dropped";

// Parts of the wallet daemon's seed errors: the first is followed by a blank and the index of the rejected word.
export const POSITION_ERROR = "not valid at position";
export const MISMATCH_ERROR = "checksum mismatch";

/** The error for the id of a Lightning node that is no public key. */
export const INVALID_NODE_ID = "Invalid Node Id";

/** The error of a stream that ended before its first message. */
export const NO_ANSWER = "the daemon gave no answer";

// What is known of a change whose answer was lost.
export const CHANGE_NOT_MADE = "The connection was lost before this was done. Please try again.";
export const OUTCOME_OPEN =
  "The connection was lost, so it is not known whether this was done. Please check before you try again.";
