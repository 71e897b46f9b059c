/** Runs a simulated full node in the test's process, with the main process's real connection to it. */
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { join } from "node:path";
import type { DaemonRpcCredentials, StartDaemonParams } from "#app/constants/channels.ts";
import * as connection from "#app/main_dev/nodeConnection.ts";
import { startNode } from "#simnet/vava/node.ts";
import { freePort } from "#test/harness/ports.ts";

/** A server that accepts connections and never answers. */
export const openSilentPort = async () => {
  // Port 0 lets the system choose a free port, which is known only after the "listening" event;
  // before it, `address()` returns null.
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  return { port: String((server.address() as AddressInfo).port), close: () => server.close() };
};

export const runFullNode = (simnetDirectory: string) => {
  // Set only while a node runs. There is room for one, so `stop` must come before another `start`.
  let stopRunning: (() => Promise<void>) | undefined;
  /** The application stops only a node that it started. */
  let isOwn = false;

  const start = async (testnet: boolean): Promise<DaemonRpcCredentials> => {
    const port = await freePort();
    // Both files must already be in the network's "vava" directory. The certificate is also
    // returned as `rpc_cert`, so the client receives the one that the node uses.
    const [certificate, key] = ["rpc.cert", "rpc.key"].map((name) => join(simnetDirectory, "vava", name));
    const options = {
      appdata: join(simnetDirectory, "vava"),
      testnet,
      certificate: certificate!,
      key: key!,
      listen: { host: "127.0.0.1", port },
      user: "user",
      password: "pass",
    };
    stopRunning = await startNode(options, () => {}, simnetDirectory);
    return {
      rpc_user: "user",
      rpc_pass: "pass",
      rpc_cert: certificate!,
      rpc_host: "127.0.0.1",
      rpc_port: String(port),
    };
  };
  const stop = async () => {
    // The connection is dropped first, while the node still runs. Without a running node, the rest
    // of `stop` does nothing harmful, so it can be called at any time after a start has finished.
    connection.dropVAVASocket();
    await stopRunning?.();
    stopRunning = undefined;
    isOwn = false;
  };

  return {
    /** A remote node. */
    start,
    stop,
    answers: {
      "start-daemon": async ({ appdata }: Extract<StartDaemonParams, { rpcCreds?: undefined }>, testnet: boolean) => {
        const credentials = await start(testnet);
        // Set only after the node has started. A test that calls `start` itself leaves this false,
        // which makes the node a remote one.
        isOwn = true;
        connection.setVavaRpcCredentials(credentials);
        // Repeats the directory that the page asked for, although the node's data is in the
        // simulated network's directory.
        return { ...credentials, vavaAppdata: appdata ?? "the usual place" };
      },
      "stop-daemon": () => {
        // The answer doesn't wait for the node to end, and it is true even for a remote node,
        // which keeps running.
        if (isOwn) void stop();
        return true;
      },
      "connect-daemon": ({ rpcCreds }: { rpcCreds?: DaemonRpcCredentials }) => connection.connectRpcDaemon(rpcCreds),
      "drop-vava": connection.dropVAVASocket,
      "check-daemon": connection.getBlockChainInfo,
      "daemon-getinfo": connection.getDaemonInfo,
      "get-tavd-rpc-credentials": connection.getVavaRpcCredentials,
    },
  };
};
