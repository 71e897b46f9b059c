/** All public services that the wallet asks, for both networks of this machine. */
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
  /** As orders name it. */
  name: string;
  testnet: boolean;
  routes: Routes;
};

/** The release that the application is told to be the newest. */
const newestRelease = (): string => process.env.QUELMONT_SIMNET_RELEASE || `v${version}`;

const vspHost = (place: Place, vsp: Vsp): string => hostAt(place, endpoints.length + VSPS.indexOf(vsp));

/** In the order of their ports. */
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
  /** What leads the application to them, as environment variables. */
  environment: Record<string, string>;
  /** The only one that they show, as PEM. */
  certificate: string;
  /** Hosts of the VSPs, by name. */
  vsps: Record<string, string>;
  stop(): void;
};

/** `directory` is that of the network, when it is not the usual one. */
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
