/** What the daemon is told in its arguments. */
import minimist from "minimist";

export type DaemonOptions = {
  /** Where gRPC listens. */
  rpcListen: string;
  testnet: boolean;
  dataDirectory: string;
  tlsCertificate: string;
  tlsKey: string;
  macaroon: string;
  /** The wallet daemon, its certificate, and the wallet's account that the node works on. */
  wallet: { target: string; certificate: string; account: number };
  autopilot: boolean;
  /** Descriptor whose end tells the daemon to stop. */
  pipeRx?: number;
};

const TEXTS = {
  dataDirectory: "datadir",
  tlsCertificate: "tlscertpath",
  tlsKey: "tlskeypath",
  macaroon: "adminmacaroonpath",
} as const;

/** Fails when an option that the node can't do without is missing. */
export const readOptions = (args: readonly string[]): DaemonOptions => {
  const given = minimist([...args], { string: [...Object.values(TEXTS), "rpclisten"] });
  const needed = (name: string, value: unknown): string => {
    if (value === undefined || value === "") throw new Error(`the option ${name} is missing`);
    return String(value);
  };
  // the dots in an option's name make an object of the options that share its beginning
  const { grpchost, certpath, accountnumber } = given.vavidurid ?? {};
  const account = Number(needed("vavidurid.accountnumber", accountnumber));
  if (!Number.isInteger(account)) throw new Error(`"${accountnumber}" is not the number of an account`);
  return {
    ...(Object.fromEntries(Object.entries(TEXTS).map(([field, name]) => [field, needed(name, given[name])])) as Record<
      keyof typeof TEXTS,
      string
    >),
    rpcListen: given.rpclisten || "localhost:10009",
    testnet: Boolean(given.testnet),
    wallet: {
      target: needed("vavidurid.grpchost", grpchost),
      certificate: needed("vavidurid.certpath", certpath),
      account,
    },
    autopilot: Boolean(given.autopilot?.active),
    pipeRx: given.piperx === undefined ? undefined : Number(given.piperx),
  };
};
