import { resolve } from "node:path";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { makeRandomString } from "#app/helpers/strings.ts";

/**
 * Credentials that the page passes on, but need not know. It gets a random text in place of each, which only the bridge
 * can turn back. With the credential itself, another program could use the wallet's daemon: it could sign whatever it
 * wants while an account is unlocked.
 *
 * Each kind is turned back only where it belongs, so that the page can't have one sent to somebody else.
 */
const createStandIns = () => {
  const credentials = new Map<string, string>();
  return {
    /** The same text for the same credential; nothing in place of nothing. */
    hide: <Given extends string | null | undefined>(credential: Given): Given => {
      if (!credential) return credential;
      for (const [standIn, known] of credentials) if (known === credential) return standIn as Given;
      const standIn = makeRandomString(32);
      credentials.set(standIn, credential);
      return standIn as Given;
    },
    /** A text that stands for nothing is returned unchanged: the page knows what its user has typed. */
    reveal: <Given extends string | null | undefined>(given: Given): Given =>
      given ? ((credentials.get(given) ?? given) as Given) : given,
  };
};

/** The same for bytes. */
const createByteStandIns = () => {
  const { hide, reveal } = createStandIns();
  const encode = (text: string) => new TextEncoder().encode(text);
  const decode = (bytes: string | Uint8Array) => (typeof bytes === "string" ? bytes : new TextDecoder().decode(bytes));
  return {
    hide: (credential: Uint8Array | undefined) => credential && encode(hide(decode(credential))),
    reveal: (given: string | Uint8Array) => encode(reveal(decode(given))),
  };
};

/** Each full node has stand-ins of its own, because the page can name any server and any certificate. */
const createNodeStandIns = () => {
  const nodes = new Map<string, ReturnType<typeof createStandIns>>();
  return ({ rpc_host, rpc_port, rpc_cert }: Partial<DaemonRpcCredentials>) => {
    const node = JSON.stringify([rpc_host || "", rpc_port || "", resolve(rpc_cert || "")]);
    const standIns = nodes.get(node) ?? createStandIns();
    nodes.set(node, standIns);
    return standIns;
  };
};

export type Credentials = ReturnType<typeof createCredentials>;

export const createCredentials = () => ({
  /** The wallet daemon's client certificate with its private key. */
  identity: createByteStandIns(),
  nodePassword: createNodeStandIns(),
  /** For the wallet daemon's JSON-RPC port, which is open while the exchange is enabled. */
  exchangePassword: createStandIns(),
});
