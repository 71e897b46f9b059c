/**
 * The main process's only JSON-RPC connection to the full node, which may be local or remote.
 *
 * A connection belongs to the credentials with which it was opened. It is forgotten when it could not be opened, when
 * the page cancels it, and when its node exits.
 */
import { existsSync, readFileSync } from "node:fs";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { CONNECTION_DROPPED } from "#app/constants/messages.ts";
import { hasReason } from "#app/helpers/errors.ts";

type Call = (method: string, params?: unknown) => Promise<unknown>;
type Credentials = Partial<DaemonRpcCredentials>;
type Connection = {
  to: Credentials;
  call?: Call;
  isReady: boolean;
  ready: Promise<void>;
  /** Rejects the wait for a node that has not answered yet. */
  giveUp: (reason: string) => void;
};

const pauseMs = 1_000;
const certificateTries = 30;
const answerTries = 300;
// getinfo and getblockchaininfo answer at once; after this time without an answer, the node counts as unreachable.
const silenceMs = 60_000;

let credentials: Credentials = {};
let connection: Connection | undefined;

export const setVavaRpcCredentials = (given: DaemonRpcCredentials): true => {
  const { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port } = given;
  credentials = { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port };
  return true;
};

export const getVavaRpcCredentials = (): Credentials => credentials;

/** Answers of a node that will never accept these credentials: retrying is useless. */
class Refusal extends Error {}

// the spelling of Electron's TLS library; Node's uses lower case and spaces
const HANDSHAKE_FAILURE = "SSLV3_ALERT_HANDSHAKE_FAILURE";

const pause = () => new Promise((resolve) => setTimeout(resolve, pauseMs));

const parseAnswer = (text: string): unknown => {
  const { result, error } = JSON.parse(text);
  if (error?.message) throw new Error(error.message);
  return result;
};

/** A call trusts only this node's own certificate. */
const createCall = ({ rpc_user, rpc_pass, rpc_host, rpc_port }: Credentials, ca: Buffer): Call => {
  const authorization = `Basic ${Buffer.from(`${rpc_user}:${rpc_pass}`).toString("base64")}`;
  return async (method, params) => {
    // takes a moment to load, and is not needed at the start
    const { request: httpsRequest } = await import("node:https");
    return new Promise((resolve, reject) => {
      const request = httpsRequest({
        method: "POST",
        path: "/",
        host: rpc_host,
        port: rpc_port,
        headers: { Authorization: authorization, "Content-Type": "application/json" },
        ca,
        ecdhCurve: "secp521r1",
        // A restarted node closes the connections that were kept open to the old one.
        agent: false,
        timeout: silenceMs,
      });
      request.on("error", (error) =>
        reject(hasReason(error, "TLS_HANDSHAKE") ? new Refusal(HANDSHAKE_FAILURE) : error),
      );
      request.on("timeout", () => request.destroy(new Error(`tavd did not answer ${method}`)));
      request.on("response", async (response) => {
        try {
          const chunks: Buffer[] = [];
          for await (const chunk of response) chunks.push(chunk);
          if (response.statusCode === 401) throw new Refusal(`Not ok response: ${response.statusMessage}`);
          if (response.statusCode !== 200) throw new Error(`Not ok response: ${response.statusMessage}`);
          resolve(parseAnswer(Buffer.concat(chunks).toString()));
        } catch (error) {
          reject(error);
        }
      });
      request.end(JSON.stringify({ jsonrpc: "1.0", id: method, method, params: params === undefined ? [] : [params] }));
    });
  };
};

/** Retries with a delay after each failure. Returns false when all attempts failed. */
const retryUntil = async (own: Connection, tries: number, test: () => boolean | Promise<boolean>) => {
  for (let tried = 0; tried < tries; tried++) {
    if (await test()) return true;
    await pause();
    if (connection !== own) return false;
  }
  return false;
};

/** A node that has just started takes time to write its certificate, and longer to answer. */
const connect = async (own: Connection) => {
  const certificate = own.to.rpc_cert ?? "";
  if (!(await retryUntil(own, certificateTries, () => existsSync(certificate)))) {
    throw new Error(`rpc cert ${certificate}' does not exist`);
  }
  const call = createCall(own.to, readFileSync(certificate));
  own.call = call;
  const answers = () =>
    call("getinfo").then(
      () => true,
      (error) => {
        if (error instanceof Refusal) throw error;
        return false;
      },
    );
  if (!(await retryUntil(own, answerTries, answers))) throw new Error("Timeout attempting to connect to tavd");
};

const withRejection = () => {
  let reject: (reason: Error) => void = () => {};
  const promise = new Promise<never>((_resolve, rejectIt) => {
    reject = rejectIt;
  });
  return { promise, reject };
};

const isSame = (one: Credentials, other: Credentials) => JSON.stringify(one) === JSON.stringify(other);

/** Resolves once the node has answered; the result says whether it was already connected before. */
export const connectRpcDaemon = async (given?: DaemonRpcCredentials): Promise<{ connected: true } | undefined> => {
  if (given) setVavaRpcCredentials(given);
  if (connection && isSame(connection.to, credentials)) {
    if (connection.isReady) return { connected: true };
    await connection.ready;
    return;
  }
  // callers that wait for the previous connection are rejected at once, even while its last call is running
  connection?.giveUp(CONNECTION_DROPPED);
  const { promise: givenUp, reject } = withRejection();
  const giveUp = (reason: string) => reject(new Error(reason));
  const own: Connection = { to: credentials, isReady: false, ready: givenUp, giveUp };
  connection = own;
  own.ready = Promise.race([connect(own), givenUp]);
  try {
    await own.ready;
    own.isReady = true;
  } catch (error) {
    if (connection === own) connection = undefined;
    throw error;
  }
};

/** Forgets the connection; running calls still finish, but whoever waits for its first answer is rejected at once. */
export const dropVAVASocket = (reason = CONNECTION_DROPPED): void => {
  connection?.giveUp(reason);
  connection = undefined;
};

/** Forgets the connection to a node that has exited, but not one to another node. */
export const dropConnectionTo = (node: DaemonRpcCredentials): void => {
  const isItsOwn = connection?.to.rpc_host === node.rpc_host && connection.to.rpc_port === node.rpc_port;
  if (isItsOwn) dropVAVASocket("tavd ended before it answered");
};

const callNode = async <T>(method: string): Promise<T> => {
  if (!connection?.call) throw new Error("There is no connection to tavd");
  return (await connection.call(method)) as T;
};

export const getDaemonInfo = (): Promise<{ testnet: boolean }> => callNode("getinfo");

export const getBlockChainInfo = async (): Promise<{ blockCount: number; syncHeight: number }> => {
  const { blocks, syncheight } = await callNode<{ blocks: number; syncheight: number }>("getblockchaininfo");
  return { blockCount: blocks, syncHeight: syncheight };
};
