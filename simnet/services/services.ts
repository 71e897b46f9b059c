/** All public services that the wallet asks, for both networks of this machine. */
import type { serviceEndpoints } from "#app/constants/endpoints.ts";
import type { Network } from "#simnet/chain/client.ts";
import { joinNetwork, networkDirectory } from "#simnet/chain/client.ts";
import { version } from "../../package.json";
import { explorer, networkStatus } from "./explorer.ts";
import type { Routes } from "./http.ts";
import { answerWith } from "./http.ts";
import { hostAt, type Place, serveAt } from "./place.ts";
import { proposalServer } from "./proposalServer.ts";
import { listing, VSPS, vspServer } from "./vsps.ts";

type Endpoint = keyof ReturnType<typeof serviceEndpoints>;

type Service = {
  /** As orders name it. */
  name: string;
  testnet: boolean;
  /** The setting that leads the application here, and what follows the host in it. */
  endpoint?: [name: Endpoint, path: string];
  routes: Routes;
};

/** The release that the application is told to be the newest. */
const newestRelease = (): string => process.env.QUELMONT_SIMNET_RELEASE || `v${version}`;

const servicesAt = (place: Place, directory: string): Service[] => {
  const both = (name: string, [endpoint, path]: [endpoint: string, path: string], routes: () => Routes): Service[] =>
    [true, false].map((testnet) => ({
      name,
      testnet,
      endpoint: [`${endpoint}_${testnet ? "TESTNET" : "MAINNET"}` as Endpoint, path],
      routes: routes(),
    }));
  const first: Service[] = VSPS.map((vsp, index) => ({
    name: vsp.name,
    testnet: vsp.testnet,
    routes: vspServer(vsp, `https://${hostAt(place, index)}`),
  }));
  return [
    ...first,
    {
      name: "listing",
      testnet: true,
      endpoint: ["VSP_LISTING_URL", "/?c=vsp"],
      routes: listing((vsp) => hostAt(place, VSPS.indexOf(vsp))),
    },
    {
      name: "releases",
      testnet: true,
      endpoint: ["RELEASES_URL", "/releases"],
      routes: { "GET /releases": () => [{ tag_name: newestRelease() }] },
    },
    ...both("status", ["NETWORK_STATUS_URL", "/api/status"], () => networkStatus),
    ...both("proposals", ["CIVARA_URL", "/api"], () => proposalServer(directory)),
    ...both("explorer", ["DAZORUV_URL", "/api"], () => explorer),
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
    environment: Object.fromEntries(
      servicesAt(place, directory).flatMap(({ endpoint }, index) =>
        endpoint ? [[`QUELMONT_${endpoint[0]}`, `https://${hostAt(place, index)}${endpoint[1]}`]] : [],
      ),
    ),
    certificate: place.certificate,
    vsps: Object.fromEntries(VSPS.map(({ name }, index) => [name, hostAt(place, index)])),
    stop: () => {
      leave();
      for (const joined of networks.values()) joined.then((network) => network.leave());
    },
  };
};
