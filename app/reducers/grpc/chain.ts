/** The open wallet's network, its newest block and its peers. */
import { errorText } from "#app/helpers/errors.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  type StateOf,
  slice,
} from "#app/reducers/core/slice.ts";

/**
 * Keeps the height and time of the newest block, the wallet's network and the number of peers. The
 * height comes in by three actions, namely the daemon's synchronisation, a best block request and
 * a newly connected block, and the last of these also brings the block's time. `satisfies` checks
 * the rules against the payload types, so a rule can read just what its action is declared to
 * carry.
 */
export type NetworkResponse = { activeNetwork: number; networkStr: string };

const fields = {
  application: {
    /** the daemon's names of the two networks */
    testnet: 2979310197,
    mainnet: 3652452601,
    currentBlockHeight: 0,
  },
  wallet: {
    /** time of the newest block since the wallet opened */
    recentBlockTimestamp: none<number>(),
    getNetworkResponse: none<NetworkResponse>(),
    getNetworkError: none<string>(),
    peersCount: none<number>(),
  },
};

export type ChainPayloads = Requests<"GETBESTBLOCK" | "GETPEERINFO"> &
  Requests<"GETNETWORK", { getNetworkResponse: NetworkResponse }> & {
    GETBESTBLOCK_SUCCESS: { height: number };
    DAEMONSYNCED: { currentBlockHeight?: number };
    CLOSEDAEMON_SUCCESS: Bare;
    WALLET_ERROR: Failure;
    GETPEERINFO_SUCCESS: { peersCount: number };
    NEWBLOCKCONNECTED: { currentBlockHeight: number; currentBlockTimestamp: number };
  };

export const chain = slice(fields, {
  // The payload may lack a height, and then the stored one stays. The test is `??`, so a height of
  // 0 still counts as a value.
  DAEMONSYNCED: ({ currentBlockHeight }, state) => ({
    currentBlockHeight: currentBlockHeight ?? state.currentBlockHeight,
  }),
  GETBESTBLOCK_SUCCESS: ({ height }) => ({ currentBlockHeight: height }),
  GETNETWORK_ATTEMPT: { getNetworkError: undefined },
  // An earlier `getNetworkResponse` stays beside the new error, which the next attempt clears.
  GETNETWORK_FAILED: ({ error }) => ({ getNetworkError: errorText(error) }),
  GETNETWORK_SUCCESS: ({ getNetworkResponse }) => ({ getNetworkResponse, getNetworkError: undefined }),
  GETPEERINFO_SUCCESS: ({ peersCount }) => ({ peersCount }),
  // its daemon has stopped
  WALLET_ERROR: { peersCount: 0 },
  // the next node may use another network
  CLOSEDAEMON_SUCCESS: { currentBlockHeight: 0 },
  NEWBLOCKCONNECTED: ({ currentBlockHeight, currentBlockTimestamp }) => ({
    currentBlockHeight,
    recentBlockTimestamp: currentBlockTimestamp,
  }),
} satisfies Rules<StateOf<typeof fields>, ChainPayloads>);
