/** The Lightning daemon's command-line options. */
import minimist from "minimist";

export type DaemonOptions = {
  /** The address of the gRPC server. */
  rpcListen: string;
  testnet: boolean;
  dataDirectory: string;
  tlsCertificate: string;
  tlsKey: string;
  macaroon: string;
  /** The wallet daemon's address and certificate, and the wallet account that the node uses. */
  wallet: { target: string; certificate: string; account: number };
  autopilot: boolean;
  /** Descriptor of the pipe that is closed to stop the daemon. */
  pipeRx?: number;
};

const TEXTS = {
  dataDirectory: "datadir",
  tlsCertificate: "tlscertpath",
  tlsKey: "tlskeypath",
  macaroon: "adminmacaroonpath",
} as const;

/** Throws when a required option is missing. */
export const readOptions = (args: readonly string[]): DaemonOptions => {
  const given = minimist([...args], { string: [...Object.values(TEXTS), "rpclisten"] });
  const needed = (name: string, value: unknown): string => {
    if (value === undefined || value === "") throw new Error(`the option ${name} is missing`);
    return String(value);
  };
  // the parser turns options with dots in their names into nested objects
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
