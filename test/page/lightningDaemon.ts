/** Runs the Lightning daemon like the main process, but in the test's own process. */
import { existsSync, rmSync } from "node:fs";
import { join } from "node:path";
import { getWalletPath } from "#app/config/paths.ts";
import type { Invocations, LNDaemonCredentials } from "#app/constants/channels.ts";
import { lnScbInfo } from "#app/main_dev/ipc.ts";
import { type Daemon, startDaemon } from "#simnet/zerira/services/daemon.ts";

type Running = { daemon: Daemon; credentials: LNDaemonCredentials };
type Answers = {
  [Channel in "start-zerira" | "stop-zerira" | "zerira-creds" | "ln-remove-dir" | "ln-scb-info"]: (
    ...args: Parameters<Invocations[Channel]>
  ) => unknown;
};

/**
 * The returned `answers` stand in for the main process's channel handlers and share `running`: a
 * start fills it, a stop empties it, and "zerira-creds" reads it. `starts` only grows, so a test
 * can compare successive starts.
 */
export const runLightningDaemon = (simnetDirectory: string) => {
  let running: Running | undefined;
  /** The wallet directory and the account of each start. */
  const starts: [walletPath: string, account: number][] = [];

  // Clears `running` before it waits, so the credentials are gone at once and a second call does
  // not stop the same daemon again. Without a running daemon it does nothing.
  const stop = async () => {
    const { daemon } = running ?? {};
    running = undefined;
    await daemon?.stop();
  };

  const answers: Answers = {
    "start-zerira": async (account, walletPort, _node, walletPath, testnet, autopilot) => {
      // Waits for the former daemon's end, because a restart of the same wallet uses the same
      // files under `directory`.
      await stop();
      starts.push([walletPath, account]);
      const directory = join(walletPath, "zerira");
      const [certPath, macaroonPath] = ["tls.cert", "admin.macaroon"].map((name) => join(directory, name));
      const options = {
        rpcListen: "127.0.0.1:0",
        testnet,
        dataDirectory: join(directory, "data"),
        tlsCertificate: certPath!,
        tlsKey: join(directory, "tls.key"),
        macaroon: macaroonPath!,
        wallet: { target: `localhost:${walletPort}`, certificate: join(walletPath, "rpc.cert"), account },
        autopilot,
      };
      const daemon = await startDaemon(options, () => {}, simnetDirectory);
      // The daemon was asked to listen on port 0, which lets the system choose a free port, so the
      // real one is known only after the start.
      const credentials = { address: "localhost", port: daemon.port, certPath: certPath!, macaroonPath: macaroonPath! };
      running = { daemon, credentials };
      return credentials;
    },
    "stop-zerira": () => {
      // Answers without waiting for the daemon's end.
      void stop();
      return true;
    },
    "zerira-creds": () => running?.credentials,
    "ln-remove-dir": (walletName, testnet) => {
      const directory = join(getWalletPath(testnet, walletName), "zerira");
      // Must be checked before the removal: with `force`, `rmSync` also succeeds for a missing
      // directory and could not tell the difference.
      const isThere = existsSync(directory);
      rmSync(directory, { recursive: true, force: true });
      return isThere;
    },
    "ln-scb-info": lnScbInfo,
  };
  /** Simulates that the daemon was killed. */
  return { answers: { ...answers, "get-last-log-line-zerira": "a line" }, starts, stop };
};
