/** Attacks the windows and their network, with scripts in the pages and with servers from outside. */
import "reflect-metadata";
import { KeyObject } from "node:crypto";
import { createSocket } from "node:dgram";
import { once } from "node:events";
import { readFile, writeFile } from "node:fs/promises";
import { createServer, type RequestListener } from "node:http";
import { createServer as createSecureServer, type ServerOptions } from "node:https";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { setImmediate } from "node:timers/promises";
import {
  AuthorityInfoAccessExtension,
  SubjectAlternativeNameExtension,
  X509CertificateGenerator,
} from "@peculiar/x509";
import { expect, it, onTestFinished } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import { holds, reloadBy, startApplication } from "#test/harness/application.ts";
import { homeWith } from "#test/harness/wallet.ts";

// functions passed to `evaluate` run in the page, where these exist
declare const wallet: Bridge["wallet"];
/**
 * Declarations only give types and create nothing: outside the page, using these names would
 * throw.
 */
declare const trezord: Bridge["trezord"];

/** Starts a web server, with HTTPS if there are options for it. Returns its address and a function that stops it. */
const serve = async (answer: RequestListener, { port = 0, tls }: { port?: number; tls?: ServerOptions } = {}) => {
  // Port 0 lets the system choose a free port, which is read back for the address below.
  const created = tls ? createSecureServer(tls, answer) : createServer(answer);
  const server = created.listen(port, "127.0.0.1");
  // Also rejects if the server reports an error, so a port already in use makes the whole call
  // fail. The test of the hardware-wallet bridge relies on that.
  await once(server, "listening");
  const stop = () => {
    // Open connections are ended too, as closing alone leaves active ones running. Stopping twice
    // does no harm, so a test may stop a server early although it is stopped again at the end.
    server.closeAllConnections();
    server.close();
  };
  onTestFinished(stop);
  return { address: `127.0.0.1:${(server.address() as AddressInfo).port}`, stop };
};

/** A certificate of an unknown issuer, whose own certificate is said to be at this address. */
const certificateFrom = async (url: string): Promise<ServerOptions> => {
  const algorithm = { name: "ECDSA", namedCurve: "P-256", hash: "SHA-256" };
  // Two separate key pairs: the first belongs to the server, the second signs its certificate.
  const [own, issuer] = await Promise.all([1, 2].map(() => crypto.subtle.generateKey(algorithm, true, ["sign"])));
  const certificate = await X509CertificateGenerator.create({
    subject: "CN=server",
    issuer: "CN=issuer",
    publicKey: own.publicKey,
    signingKey: issuer.privateKey,
    signingAlgorithm: algorithm,
    extensions: [
      new SubjectAlternativeNameExtension([{ type: "ip", value: "127.0.0.1" }]),
      new AuthorityInfoAccessExtension({ caIssuers: url }),
    ],
  });
  // The export works only because the keys were generated as extractable.
  const key = KeyObject.from(own.privateKey).export({ type: "pkcs8", format: "pem" });
  return { cert: certificate.toString("pem"), key };
};

const openPage = async (settings: Parameters<typeof startApplication>[0] = {}) => {
  const quelmont = await startApplication(settings);
  const page = await quelmont.walletPage();
  // The bridge and the page's content must both be there before a test uses them.
  await holds(page, "window.wallet && document.querySelector('main')");
  return { quelmont, page };
};

/** Starts a VSP, lets the user allow it, and asks it. By default it has the certificate of the local network's services. */
const askVSP = async (
  { quelmont, page }: Awaited<ReturnType<typeof openPage>>,
  answer: RequestListener,
  tls?: ServerOptions,
) => {
  // The local network's file holds both the certificate and its private key, so the test's server
  // can present the same identity as the services.
  const services = await readFile(join(quelmont.home, ".quelmont-simnet/services.json"), "utf8");
  const { certificate: cert, key } = JSON.parse(services);
  const host = `https://${(await serve(answer, { tls: tls ?? { cert, key } })).address}`;
  // Not awaited yet, because the call waits for the user's answer. Awaiting it here would block
  // the line that gives the answer.
  const allowed = page.evaluate((host) => wallet.allowVSPHost(host), host);
  await quelmont.answerConfirmation("Accept");
  await allowed;
  // Success and failure both come back as text, so callers compare a string and need not catch an
  // error from the page.
  return page.evaluate((host) => wallet.getVSPInfo(host).then(JSON.stringify, String), host);
};

it("the wallet page can't be left, moved or covered with a system dialog", async () => {
  const { quelmont, page } = await openPage();
  // Asks the main process, which knows the window's real bounds whatever the page believes.
  const placeOf = () =>
    quelmont.desktop.evaluate(({ BrowserWindow }) => BrowserWindow.getAllWindows().at(-1)?.getBounds());
  const place = await placeOf();
  await page.evaluate(() => {
    moveTo(0, 0);
    resizeTo(400, 400);
    alert("ONE TAV");
    print();
  });
  expect(await placeOf()).toEqual(place);
  expect(await page.evaluate("'showSaveFilePicker' in window")).toBe(false);

  // refused
  await page.evaluate("location = 'confirmation-dialog.html'");
  // these can't be refused: the page is loaded again
  for (const way of [
    "location = 'about:blank'",
    "location = 'about:srcdoc'",
    "open('about:blank', '_self')",
    "history.pushState(1, '', 'confirmation-dialog.html')",
  ]) {
    // The timeout lets the evaluation return before the page it runs in is replaced; otherwise the
    // navigation would interrupt it.
    await reloadBy(page, () => page.evaluate(`void setTimeout(() => { ${way} })`));
    // The address alone would not be enough: the content must have been rendered again as well.
    await holds(page, "location.pathname.endsWith('/app.html') && document.querySelector('main')");
  }
});

it("a page that changes its address can't load another document, neither by itself nor with a crash", async () => {
  const { quelmont } = await openPage();
  const outcome = await quelmont.desktop.evaluate(async ({ BrowserWindow }) => {
    const { webContents: page } = BrowserWindow.getAllWindows().at(-1) as Electron.BrowserWindow;
    const own = page.getURL();
    // the same file, but not by the address for which the page's rules are made
    const other = own.replace("dist/", "dist//");
    // Changing the history alters the address without loading anything; the added "?" then makes
    // the assignment a real navigation. This listener is registered last and so runs after the
    // application's, which lets it see whether they prevented the event.
    const isRefused = await new Promise((resolve) => {
      page.once("will-navigate", (event) => resolve(event.defaultPrevented));
      void page.executeJavaScript(`history.pushState(0, "", "${other}"); location.href = "${other}?"; 0`);
    });
    // fails if the application, which loads it again by itself, is later
    await page.loadURL(own).catch(() => {});
    // Loading the page above restored its address, so it is changed again before the crash.
    await page.executeJavaScript(`history.pushState(0, "", "${other}")`);
    // Registered before the crash, so that the event can't be missed. Only the page's own address
    // counts, not the one that the history shows at that moment.
    const loaded = new Promise((resolve) => page.once("did-navigate", (_event, url) => resolve(url === own)));
    page.forcefullyCrashRenderer();
    return { isRefused, loadsItself: await loaded };
  });
  expect(outcome).toEqual({ isRefused: true, loadsItself: true });
});

it("no connection leaves a window past the request filter", async () => {
  const arrived: string[] = [];
  const web = await serve((request, response) => {
    arrived.push(`${request.headers.origin}`);
    response.end();
  });
  // Notices anything sent over UDP, which covers both the STUN server and WebTransport below.
  const datagrams = createSocket("udp4", () => arrived.push("datagram"));
  datagrams.bind(0, "127.0.0.1");
  onTestFinished(() => void datagrams.close());
  await once(datagrams, "listening");

  const { quelmont, page } = await openPage();
  // This function is also turned into source text for the second window, so it must not use
  // variables from outside. That is why the addresses are passed in, under names that hide the
  // outer ones.
  const connect = async ([web, datagrams]: string[]) => {
    const failures: string[] = [];
    let peer: RTCPeerConnection | undefined;
    // the wallet page has no such connections
    if (globalThis.RTCPeerConnection) {
      // One server is reached over TCP and leads to the web server, the other over UDP and leads
      // to the socket, so both kinds of traffic would be noticed.
      peer = new RTCPeerConnection({
        iceServers: [
          { urls: `turn:${web}?transport=tcp`, username: "a", credential: "b" },
          { urls: `stun:${datagrams}` },
        ],
      });
      peer.createDataChannel("a");
      // Setting the local description starts the search for candidates, which is what would
      // contact the two servers.
      await peer.setLocalDescription(await peer.createOffer());
    }
    const transport = new WebTransport(`https://${datagrams}/`);
    // This promise fails together with the other one; without a handler it would count as an
    // unhandled error.
    transport.closed.catch(() => {});
    await transport.ready.catch((error) => failures.push(String(error)));
    await fetch(`http://${web}/`, { mode: "no-cors" }).catch((error) => failures.push(String(error)));
    // Waits until the search is over, so that nothing can still arrive after the result is
    // checked.
    while (peer && peer.iceGatheringState !== "complete") await new Promise((resolve) => setTimeout(resolve, 50));
    return failures.length;
  };
  const addresses = [web.address, `127.0.0.1:${datagrams.address().port}`];
  // the notices at the start have no scripts, but the same guards
  const inNotice = quelmont.desktop.evaluate(
    async ({ BrowserWindow }, [code, notice]) => {
      // A hidden window of its own, opened at the address of a notice and destroyed afterwards.
      const window = new BrowserWindow({ show: false });
      await window.loadURL(notice);
      const outcome = await window.webContents.executeJavaScript(code);
      window.destroy();
      return outcome;
    },
    [`(${connect})(${JSON.stringify(addresses)})`, page.url().replace("dist/app", "staticPages/secondInstance")],
  );
  // WebTransport and fetch must both fail, which makes two in each window. The peer connection
  // doesn't count as a failure; the empty list below covers it.
  expect([await page.evaluate(connect, addresses), await inNotice]).toEqual([2, 2]);
  expect(arrived).toEqual([]);

  // the wallet page may only name the services that it asks itself
  const refused = page.evaluate(
    () =>
      new Promise((resolve) => {
        // Listens before the request is made, as the violation is reported through this event. The
        // error of fetch itself doesn't tell which rule refused it.
        addEventListener("securitypolicyviolation", ({ effectiveDirective }) => resolve(effectiveDirective));
        fetch("https://vsp.example/").catch(() => {});
      }),
  );
  expect(await refused).toBe("connect-src");
});

it("a page has no names looked up, which would tell a name server what it knows", async () => {
  const { quelmont, page } = await openPage();
  const log = join(quelmont.home, "network.json");
  // With a path the recording starts, without one it stops.
  const record = (path?: string) =>
    quelmont.desktop.evaluate(
      ({ session }, path) =>
        path ? session.defaultSession.netLog.startLogging(path) : session.defaultSession.netLog.stopLogging(),
      path,
    );
  await record(log);
  expect(await page.evaluate("typeof RTCPeerConnection")).toBe("undefined");
  // This hint asks the browser to look the name up in advance, without any request or script.
  await page.evaluate(() => {
    document.head.insertAdjacentHTML("beforeend", '<link rel="dns-prefetch" href="//secret.example">');
  });
  // a later one, which is recorded
  await quelmont.desktop.evaluate(({ session }) => session.defaultSession.resolveHost("later.example").catch(() => {}));
  // Stopping completes the file, so it must come before reading.
  await record();
  const names = await readFile(log, "utf8");
  // The later name proves that the log does record lookups and was still running after the hint.
  // Without it, the absence of the other name would show nothing.
  expect([names.includes("later.example"), names.includes("secret.example")]).toEqual([true, false]);
});

it("an outside service can't send the bridge to a file or to another service", async () => {
  const home = await homeWith();
  const secret = join(home, "secret");
  await writeFile(secret, "secret");
  const answer = await askVSP(await openPage({ home }), (_request, response) =>
    response.writeHead(307, { Location: `file://${secret}` }).end(),
  );
  // The answer must be the error about the redirect and not what the file contains.
  expect(answer).toContain("redirect");
});

it("Chromium contacts no server by itself: neither for a dictionary or a certificate, nor with a report", async () => {
  const contacted = new Set<string>();
  // every host outside this machine leads here, and is noticed before the connection is encrypted
  const outside = await serve(() => {}, {
    tls: {
      // Runs during the handshake with the name the client asks for. Recording it here catches a
      // contact even though the connection is then refused and no request arrives.
      SNICallback: (host, refuse) => {
        contacted.add(host);
        refuse(new Error("No certificate"));
      },
    },
  });
  const home = await homeWith();
  // Local addresses are left out of the mapping, so the simulated services and the test's own
  // servers stay reachable.
  const rules = `MAP * ${outside.address}, EXCLUDE 127.0.0.1, EXCLUDE localhost`;
  // Starts the real program with one more argument before those it was given. With exec the shell
  // is replaced, so the process that was started is Electron itself.
  const script = `#!/bin/sh\nexec "${home}/bin/electron" "--host-resolver-rules=${rules}" "$@"\n`;
  await writeFile(join(home, "electron"), script, { mode: 0o755 });
  // The variable makes the electron package look for its executable in this directory, where it
  // finds the script.
  const opened = await openPage({ home, env: { ELECTRON_OVERRIDE_DIST_PATH: home } });

  // Chromium reports only for a server with a trusted certificate
  const endpoints = [{ url: "https://reports.example/" }];
  // A success fraction of 1 asks for a report on every successful request, so a single answer
  // would be enough to cause one.
  const headers = {
    "Report-To": JSON.stringify({ max_age: 3600, endpoints }),
    NEL: JSON.stringify({ report_to: "default", max_age: 3600, success_fraction: 1 }),
  };
  const info = '{ "pubkey": "ab", "feepercentage": 1 }';
  const answer = await askVSP(opened, (_request, response) => response.writeHead(200, headers).end(info));
  // Shows that the answer carrying these headers was really received.
  expect(answer).toContain('"pubkey":"ab"');

  // an untrusted certificate names the address of its issuer, possibly one of this machine
  const issuer = await serve((_request, response) => {
    contacted.add("issuer");
    response.end();
  });
  // Looking for the issuer would lead to the server above and add "issuer" to the contacts.
  const tls = await certificateFrom(`http://${issuer.address}/`);
  expect(await askVSP(opened, () => {}, tls)).toContain("ERR_CERT_AUTHORITY_INVALID");

  // Chromium would have contacted the others before this one
  await opened.quelmont.desktop.evaluate(async ({ session }) => {
    // A fresh session without languages for spelling, so that it asks for no dictionary itself.
    const later = session.fromPartition("later");
    later.setSpellCheckerLanguages([]);
    await later.fetch("https://later.example/").catch(() => {});
  });
  // Exactly one name is expected: it proves that outside hosts are led to the test's server, and
  // that none was contacted earlier.
  expect([...contacted]).toEqual(["later.example"]);
});

it("another program on the port of the hardware-wallet bridge is never asked, before or after our program", async () => {
  const { quelmont, page } = await openPage({ home: await homeWith() });
  // The other program must take exactly the port that the bridge would use.
  const port = Number(new URL(quelmont.trezorBridge).port);
  const requests: unknown[] = [];
  // Answers with an empty list, so that a request reaching it would look successful and be found
  // only in the record.
  const takePort = () =>
    serve(
      (request, response) => {
        requests.push(request.url);
        response.end("[]");
      },
      { port },
    );

  const other = await takePort();
  const outcome = await page.evaluate(async () => {
    await wallet.allowExternalRequest("EXTERNALREQUEST_TREZOR_BRIDGE");
    // Both calls are made at once; their results keep this order, the start first and then the
    // request.
    const calls = [() => trezord.start(), () => trezord.request("enumerate")];
    return Promise.all(calls.map((call) => call().then(JSON.stringify, String)));
  });
  expect(outcome[0]).toContain("Another program uses the port of trezord-go");
  expect(outcome[1]).toContain("trezord-go is not running");
  await page.getByRole("button", { name: "Setup a Trezor Wallet" }).click();
  await page.getByText("Another program uses the port of trezord-go").waitFor();
  // Frees the port, so that the bridge can start on it below.
  other.stop();

  await page.evaluate(() => trezord.start());
  // Left running on purpose, so that the loop below competes for the port while the bridge stops.
  // The listening request is still open at that moment and is settled only by the stop.
  const unanswered = page.evaluate(async () => {
    const { body } = await trezord.request("enumerate");
    const listening = trezord.request("listen", body).then(JSON.stringify, String);
    await trezord.request("enumerate");
    await trezord.stop();
    return listening;
  });
  // Taking the port fails while the bridge holds it, so this tries again in every turn of the
  // event loop and gets it as soon as it is free.
  while (!(await takePort().catch(() => undefined))) await setImmediate();
  // The open request must end with an error rather than be sent again to whoever has the port now.
  expect(await unanswered).toContain("Error");
  // Covers both servers, the one before the bridge started and the one after it stopped.
  expect(requests).toEqual([]);
});
