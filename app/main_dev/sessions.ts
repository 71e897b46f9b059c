/**
 * The sessions of the application. Pages can open connections that ask no request filter, such as those of WebRTC and
 * WebTransport. So the windows' sessions have no network: what the wallet page may request is sent by the services'
 * session, like the requests of the bridge.
 */
import { type Session, session } from "electron";
import { numberRequest, openExchangeProxy } from "./exchangeProxy.ts";
import { filterRequests, installSessionHandlers } from "./externalRequests.ts";
import { logError } from "./logging.ts";
import { findOwnFile, SCHEME } from "./pages.ts";
import { restrictPermissions, WALLET_PERMISSIONS } from "./permissions.ts";
import { cutOff, setupProxy } from "./proxy.ts";
import { fetchService } from "./serviceRequests.ts";

let services: Promise<Session> | undefined;

const openServices = async (): Promise<Session> => {
  const opened = session.fromPartition("services");
  filterRequests(opened);
  // otherwise Chromium downloads a dictionary, although this session shows no page
  opened.setSpellCheckerLanguages([]);
  // an invalid proxy is logged, and the services are asked without one
  await setupProxy(opened).catch((error) => logError("Error setting up the proxy", error));
  return opened;
};

/** The session that sends all requests to outside services. It is opened for the first of them, with its proxy. */
export const getServices = (): Promise<Session> => {
  services ??= openServices();
  return services;
};

/** Lets the windows load the application's own pages. */
export const openOwnPages = (): void => {
  // `handle` would send the files through this process, which delays the first screen
  session.defaultSession.protocol.registerFileProtocol(SCHEME, ({ url }, answer) => answer(findOwnFile(url)));
};

/** Prepares the session of the application's own pages, which must not load before it resolves. */
export const prepareSessions = async (): Promise<void> => {
  const windows = session.defaultSession;
  openOwnPages();
  restrictPermissions(windows, WALLET_PERMISSIONS);
  installSessionHandlers(windows);
  // the files that the user saves are written by the bridge
  windows.on("will-download", (event) => event.preventDefault());
  windows.protocol.handle("https", async ({ url }) => {
    try {
      const { status, body } = await fetchService(await getServices(), { url });
      return new Response(body, { status, headers: { "Access-Control-Allow-Origin": "*" } });
    } catch {
      return Response.error();
    }
  });
  await cutOff(windows);
};

let openings = 0;
let proxy: ReturnType<typeof openExchangeProxy> | undefined;

/** What Electron expects as the result of a check. */
const [TRUSTED, REFUSED] = [0, -2];

/**
 * Each opening of the exchange gets a new session, in memory: another program that once used the exchange's port could
 * have left a script that answers for it.
 */
export const openExchangeSession = async (): Promise<Session> => {
  openings += 1;
  const exchange = session.fromPartition(`exchange ${openings}`);
  restrictPermissions(exchange, []);
  filterRequests(exchange, numberRequest);
  proxy ??= openExchangeProxy();
  const { address, hasCertificate } = await proxy;
  exchange.setCertificateVerifyProc(({ certificate }, answer) =>
    answer(hasCertificate(certificate.data) ? TRUSTED : REFUSED),
  );
  await exchange.setProxy({ proxyRules: address, proxyBypassRules: "<-loopback>" });
  return exchange;
};
