/** Starts all simulated public services for the wallet, for both networks of this machine. */
import type { Network } from "#simnet/chain/client.ts";
import { joinNetwork, networkDirectory } from "#simnet/chain/client.ts";
import { version } from "../../package.json";
import { endpoints, environmentAt } from "./endpoints.mjs";
import { explorer, networkStatus } from "./explorer.ts";
import type { Routes } from "./http.ts";
import { answerWith } from "./http.ts";
import { hostAt, type Place, serveAt } from "./place.ts";
import { proposalServer } from "./proposalServer.ts";
import { listing, VSPS, type Vsp, vspServer } from "./vsps.ts";

type Service = {
  /** The name in orders. */
  name: string;
  testnet: boolean;
  routes: Routes;
};

/** The version that the application is shown as the newest release. */
const newestRelease = (): string => process.env.QUELMONT_SIMNET_RELEASE || `v${version}`;

const vspHost = (place: Place, vsp: Vsp): string => hostAt(place, endpoints.length + VSPS.indexOf(vsp));

/** Ordered by port. */
const servicesAt = (place: Place, directory: string): Service[] => {
  const kinds: Record<string, () => Omit<Service, "testnet">> = {
    VSP_LISTING_URL: () => ({ name: "listing", routes: listing((vsp) => vspHost(place, vsp)) }),
    RELEASES_URL: () => ({
      name: "releases",
      routes: { "GET /releases": () => [{ tag_name: newestRelease() }] },
    }),
    NETWORK_STATUS_URL: () => ({ name: "status", routes: networkStatus }),
    CIVARA_URL: () => ({ name: "proposals", routes: proposalServer(directory) }),
    DAZORUV_URL: () => ({ name: "explorer", routes: explorer }),
  };
  return [
    ...endpoints.map((endpoint) => {
      const [kind, network] = endpoint.split(/_(?=TESTNET|MAINNET)/);
      return { ...kinds[kind](), testnet: network !== "MAINNET" };
    }),
    ...VSPS.map((vsp) => ({ ...vsp, routes: vspServer(vsp, `https://${vspHost(place, vsp)}`) })),
  ];
};

export type RunningServices = {
  /** The environment variables with the services' addresses. */
  environment: Record<string, string>;
  /** The certificate of all services, as PEM. */
  certificate: string;
  /** Hosts of the VSPs, by name. */
  vsps: Record<string, string>;
  stop(): void;
};

/** `directory` is the network's directory, if not the default. */
export const startServices = async (directory = networkDirectory()): Promise<RunningServices> => {
  const networks = new Map<boolean, Promise<Network>>();
  const join = (testnet: boolean): Promise<Network> => {
    const joined = networks.get(testnet) ?? joinNetwork({ testnet, directory });
    networks.set(testnet, joined);
    return joined;
  };
  const { place, leave } = await serveAt(directory, (place) =>
    servicesAt(place, directory).map(({ name, testnet, routes }) => answerWith(name, routes, () => join(testnet))),
  );
  return {
    environment: environmentAt(place.port),
    certificate: place.certificate,
    vsps: Object.fromEntries(VSPS.map((vsp) => [vsp.name, vspHost(place, vsp)])),
    stop: () => {
      leave();
      for (const joined of networks.values()) joined.then((network) => network.leave());
    },
  };
};
