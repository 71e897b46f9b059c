/** Runs the wallet daemons like the main process, one at a time, but in the test's own process. */
import { getWalletPath } from "#app/config/paths.ts";
import type { WalletStartResult } from "#app/constants/channels.ts";
import { type Daemon, startDaemon } from "#simnet/vavidurid/services/daemon.ts";

/**
 * One start of a daemon. `started` may still be pending when `isStopped` is set, and `over` exists
 * once a stop was requested.
 */
type Running = { name: string; isStopped: boolean; started: Promise<Daemon>; over?: Promise<void> };

export const runWalletDaemons = (simnetDirectory: string) => {
  let current: Running | undefined;
  let pid = 0;

  // Works at any stage: a daemon that is still starting is stopped as soon as it has started, and
  // a failed start counts as ended. Repeated calls share the promise in `over`, so `daemon.stop`
  // runs once.
  const stop = (running?: Running): Promise<void> => {
    if (!running) return Promise.resolve();
    running.isStopped = true;
    running.over ??= running.started.then(
      (daemon) => daemon.stop(),
      () => {},
    );
    return running.over;
  };

  const start = async (name: string, testnet: boolean): Promise<WalletStartResult> => {
    // A repeated start of the same wallet joins the one under way. Starting "a" twice gives pid 1
    // both times; then "b" gives 2. The pid is a counter, not a process number.
    if (!current || current.isStopped || current.name !== name) {
      const former = current;
      pid += 1;
      // Set before anything is awaited, so that a call in the meantime sees this start. The new
      // daemon begins only after the former one has ended.
      current = {
        name,
        isStopped: false,
        started: stop(former).then(() =>
          startDaemon(
            {
              appdata: getWalletPath(testnet, name),
              testnet,
              gapLimit: 20,
              grpcListen: "127.0.0.1:0",
              issueClientCert: true,
            },
            simnetDirectory,
          ),
        ),
      };
    }
    // Kept in constants, since another call may replace `current` and `pid` during the wait below.
    const running = current;
    const ownPid = pid;
    const { address } = await running.started;
    if (running.isStopped) throw new Error("tavwallet was stopped before it started");
    return { pid: ownPid, port: address.split(":")[1]! };
  };

  let identity: Uint8Array | undefined;
  return {
    start: async (name: string, testnet: boolean) => {
      const answer = await start(name, testnet);
      identity = new TextEncoder().encode((await current!.started).clientCertificate);
      return answer;
    },
    stop: () => {
      void stop(current);
      return true;
    },
    stopped: () => stop(current),
    identity: () => identity,
    /** The wallet whose daemon is starting or running. */
    running: () => (current && !current.isStopped ? current.name : undefined),
  };
};
