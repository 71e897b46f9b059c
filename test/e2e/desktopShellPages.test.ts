/** Tests the desktop shell's functions for a page: its preload script, its requests, its devices. */
import { execFile } from "node:child_process";
import { createHash } from "node:crypto";
import { createSocket as createPacketSocket } from "node:dgram";
import { once } from "node:events";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { createServer, type Server } from "node:http";
import { type AddressInfo, connect, createServer as createSocketServer } from "node:net";
import { networkInterfaces, tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import type { Frame } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { launchApplication, reloadBy } from "#test/harness/application.ts";
import { ensureChromium } from "../../scripts/chromium.mjs";
import { seen, settings, start } from "./example/start.ts";

/**
 * The timer lets `evaluate` return before the reload destroys the context it runs in, and `void`
 * leaves no result to send back.
 */
const reload = (page: Frame) => reloadBy(page, () => page.evaluate("void setTimeout(() => location.reload())"));

it("exposes the preload script's functions before the page's first script, and nothing of Node", async () => {
  const { page } = await start();
  expect(await page.evaluate("[bridgeAtStart, typeof require, typeof process, bridge.hasNode()]")).toEqual([
    "object",
    "undefined",
    "undefined",
    true,
  ]);
  // `Object.isFrozen` looks at one level only, so the nested object needs a check of its own.
  expect(await page.evaluate("Object.isFrozen(bridge) && Object.isFrozen(bridge.constants)")).toBe(true);
  // Strict mode is needed: elsewhere an assignment to a read-only property is ignored without an
  // error.
  expect(await page.evaluate('(() => { "use strict"; bridge = 1; })()').catch(String)).toMatch(/read only/);
});

// `mkdir` fails for an existing folder, so each renderer process takes the next free number, even
// if two start at once. With `unlucky` 2, the first process makes folder 1 and runs on, the second
// finds 1 taken, makes 2 and exits, and the third makes 3 and runs on.
it.each([1, 2, 3, 4])("shows its page although renderer process %i crashes at its start", async (unlucky) => {
  const folder = await mkdtemp(join(tmpdir(), "quelmont-unlucky-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const script = async (name: string, text: string) => {
    await writeFile(join(folder, name), `#!/bin/sh\n${text}\n`, { mode: 0o755 });
    return join(folder, name);
  };
  // Chromium starts each renderer process with this command
  const prefix = await script(
    "start",
    `for n in 1 2 3 4 5 6 7 8 9; do mkdir "${folder}/$n" 2>/dev/null && break; done
     [ $n = ${unlucky} ] && exit 1; exec "$@"`,
  );
  // Stands in for the browser's own program and adds the prefix to whatever arguments the
  // application passes. `exec` replaces the shell, so signals to this process reach Chromium
  // itself.
  const chromium = await script("chromium", `exec "${ensureChromium()}" --renderer-cmd-prefix="${prefix}" "$@"`);
  // without Playwright, which would block later pages after a crashed one
  const { output } = await launchApplication({ ...settings, env: { QUELMONT_CHROMIUM: chromium } });
  await expect.poll(output, { timeout: 60_000 }).toContain("page loaded");
});

it("copies values, passes functions as handles, and reduces an error to its message", async () => {
  const { page } = await start();
  // Kept as source text because the value has to be created inside the page.
  const value = `{ text: "ä✓", none: null, missing: undefined, big: 12345678901234567890n, list: [1, [-0, NaN]],
    when: new Date(5), names: new Map([["a", new Set([1])]]), bytes: new Uint8Array([0, 200]), $$: "marked" }`;
  // The comparison runs in the page, so only the bridge has handled the values. Plain JSON would
  // write -0 as 0 and NaN as null, drop undefined, empty a Map and throw on a bigint, hence the
  // marks in `show`. A Uint8Array looks like an ordinary object there, so its type is tested
  // separately, and `back !== value` proves a copy.
  expect(
    await page.evaluate(`(() => { const value = ${value}; const back = bridge.echo(value);
    const show = (one) => JSON.stringify(one, (key, item) =>
      typeof item === "bigint" ? "big " + item : item === undefined ? "undefined" : Object.is(item, -0) ? "-0"
      : Number.isNaN(item) ? "NaN" : item instanceof Map || item instanceof Set ? [...item] : item);
    return back !== value && back.bytes instanceof Uint8Array && show(back) === show(value); })()`),
  ).toBe(true);
  expect(await page.evaluate("bridge.typeOf(new Uint8Array(1))")).toBe("Uint8Array");

  // The expected `undefined` for `code` shows that extra properties of an error stay behind.
  const failure = "(error) => [error.constructor.name, error.message, error.code]";
  expect(await page.evaluate(`(() => { try { bridge.fail() } catch (e) { return (${failure})(e) } })()`)).toEqual([
    "Error",
    "it broke",
    undefined,
  ]);
  expect(await page.evaluate(`bridge.failLater().catch(${failure})`)).toEqual(["Error", "it broke later", undefined]);

  // a stream: an object with functions, returned by a promise, that calls the page's handlers in order
  const numbers = await page.evaluate(`(async () => {
    const stream = await bridge.openStream(500);
    const numbers = [];
    const ended = new Promise((resolve) => stream.on("end", resolve));
    stream.on("data", ({ number, bytes }) => numbers.push(number + bytes[0] + bytes.length));
    stream.start();
    await ended;
    return numbers;
  })()`);
  // The handler adds up the number, the first byte and the length. Item 300 gives 300 + 44 + 3 =
  // 347, and item 256 gives 256 + 0 + 3 = 259, as the byte starts over at 256. Comparing whole
  // arrays also catches lost, repeated or swapped items.
  expect(numbers).toEqual(Array.from({ length: 500 }, (_, number) => number + (number % 256) + 3));
});

it("answers synchronous requests, invocations and messages, and identifies their sender", async () => {
  const { page } = await start();
  // The sender is reported with the file's address, although the page itself is loaded from a
  // loopback port.
  expect(await page.evaluate('bridge.get("x")')).toEqual({
    name: "x",
    isMainFrame: true,
    url: `file://${settings.folder}/index.html`,
  });
  expect(await page.evaluate("bridge.getLater()")).toBe("later");
  expect(await page.evaluate('bridge.invoke("double", 21)')).toBe(42);
  expect(await page.evaluate('bridge.invoke("fail").catch((error) => error.message)')).toBe(
    "Error invoking remote method 'fail': TypeError: no luck",
  );
  // An error that a handler returns, not throws, resolves the promise and keeps its message
  // without the prefix.
  expect(await page.evaluate('bridge.invoke("error-value").then((error) => [error.message, error.code])')).toEqual([
    "a value",
    undefined,
  ]);
  await page.evaluate('bridge.notify("one"); bridge.notify("two")');
  // Other lines may be present as well, and the order of the two is not checked.
  expect(await seen(page)).toEqual(expect.arrayContaining(["notice one", "notice two"]));
});

it("restarts the preload script at a reload, continues after errors in it, and reports a crashed page", async () => {
  const { example, page } = await start();
  // The counter belongs to the preload script and grows with each call. Going on to 3 after
  // `crash()` shows that the same script is still running; 1 after the reload shows a fresh one.
  expect(await page.evaluate("[bridge.countLoads(), bridge.countLoads()]")).toEqual([1, 2]);
  await page.evaluate("bridge.crash()");
  expect(await page.evaluate("bridge.countLoads()")).toBe(3);
  await reload(page);
  expect(await page.evaluate("bridge.countLoads()")).toBe(1);
  await expect.poll(async () => (await seen(page)).filter((line) => line === "loaded").length).toBe(2);

  // The navigation fails because its renderer dies, so the rejection is dropped and the
  // application's output decides.
  await page.goto("chrome://crash").catch(() => {});
  await expect.poll(example.output).toContain("page gone: crashed");
});

it("sends every external request through the session's filter and proxy", async () => {
  const { page } = await start();
  const requests: string[] = [];
  // Records the `x-example` header, which the page's `fetch` never sets, so a "yes" shows that the
  // request went through the session's filter. The CORS header lets the page read an answer from
  // another origin.
  const server = createServer((request, response) => {
    requests.push(`${request.url} ${request.headers["x-example"]}`);
    response.writeHead(request.url === "/allowed/moved" ? 302 : 200, {
      Location: "/allowed/end",
      "Access-Control-Allow-Origin": "*",
    });
    response.end("outside");
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  onTestFinished(() => void server.close());
  const outside = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const load = (url: string) => page.evaluate(`fetch("${url}").then((answer) => answer.text()).catch(String)`);
  expect(await load(`${outside}/allowed/a`)).toBe("outside");
  expect(await load(`${outside}/other`)).toMatch(/Failed to fetch/);
  // A missing network would give the same message; the "blocked" line expected below is what tells
  // the two apart.
  expect(await load("https://example.org/other")).toMatch(/Failed to fetch/);
  expect(await page.evaluate(`bridge.invoke("fetch", "${outside}/allowed/moved")`)).toBe("outside");
  expect(await page.evaluate(`bridge.invoke("fetch", "${outside}/other")`)).toBe("net::ERR_BLOCKED_BY_CLIENT");
  // No entry for `/other` means that refused requests did not reach the server. The target of the
  // redirect carries the header too, so it was filtered as a request of its own.
  expect(requests).toEqual(["/allowed/a yes", "/allowed/moved yes", "/allowed/end yes"]);
  expect(await seen(page)).toContain("blocked https://example.org/other");

  // the proxy receives the unresolved host name
  const asked: string[] = [];
  // Notes the first line of what the client sends and hangs up, so no load through this proxy can
  // succeed; only the request line matters.
  const proxy = createSocketServer((socket) => {
    socket.once("data", (data) => {
      asked.push(data.toString("latin1").split("\r\n")[0] ?? "");
      socket.destroy();
    });
  }).listen(0, "127.0.0.1");
  await once(proxy, "listening");
  onTestFinished(() => void proxy.close());
  await page.evaluate(`bridge.invoke("set-proxy", "127.0.0.1:${(proxy.address() as AddressInfo).port}")`);
  await load("https://vsp.example/allowed");
  await page.evaluate('bridge.invoke("fetch", "https://vsp.example/allowed")');
  // One line comes from the page's `fetch` and one from the application's, so both use the proxy
  // and leave the name lookup to it.
  expect(asked).toEqual(["CONNECT vsp.example:443 HTTP/1.1", "CONNECT vsp.example:443 HTTP/1.1"]);
});

it("gives a page only the USB devices that the application allows", async () => {
  const { example, page } = await start();
  const device = "(vendorId) => ({ vendorId, productId: 1, forget: async () => {} })";
  // An init script takes effect only in documents loaded afterwards, hence the reload that
  // follows. It runs in every frame, and `navigator.usb` may be absent in some, hence the
  // condition.
  await example.browser.contexts()[0]?.addInitScript(`if ("usb" in navigator) {
    USB.prototype.requestDevice = async ({ filters }) => (${device})(filters[0].vendorId);
    USB.prototype.getDevices = async () => [11415, 5].map(${device});
  }`);
  await reload(page);
  const request = (vendorId: number) =>
    page.evaluate(`navigator.usb.requestDevice({ filters: [{ vendorId: ${vendorId} }] })
      .then((device) => device.vendorId, (error) => error.name)`);
  // The fake grants any vendor, so the SecurityError for 5 can only come from the shell. Likewise,
  // `getDevices` is given two devices and has to drop one.
  expect(await request(11415)).toBe(11415);
  expect(await request(5)).toBe("SecurityError");
  expect(await page.evaluate("navigator.usb.getDevices().then((all) => all.length)")).toBe(1);
});

it("opens links in the browser and refuses windows that a page opens", async () => {
  const { example, page } = await start();
  await page.evaluate('bridge.openExternal("https://example.org/a?b=c&d")');
  await expect.poll(example.openedLinks).toEqual(["https://example.org/a?b=c&d"]);
  const windows = example.browser.contexts()[0]?.pages().length;
  // A real click gives the page user activation. Without it, Chromium's popup blocker could return
  // null by itself and the shell's refusal would not be tested.
  await page.getByRole("heading").click();
  const requests: unknown[] = [];
  const server = createServer((request, response) => response.end(String(requests.push(request.url))));
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void server.close());
  const popup = `http://127.0.0.1:${(server.address() as AddressInfo).port}/popup`;
  expect(await page.evaluate(`open("${popup}")`)).toBeNull();
  await expect.poll(() => seen(page)).toContain(`wants to open ${popup}`);
  await page.evaluate(
    'Object.assign(document.createElement("a"), { href: "https://example.org/link", target: "_blank" }).click()',
  );
  await expect.poll(() => seen(page)).toContain("wants to open https://example.org/link");
  await expect.poll(() => example.browser.contexts()[0]?.pages().length).toBe(windows);
  // The popup's address must not even be fetched before the window is refused.
  expect(requests).toEqual([]);
});

it("answers requests on its loopback port only with the secret of this run", async () => {
  const { example, page } = await start();
  const { host, pathname } = new URL(page.url());
  const [name, port] = host.split(":");
  // Writes to the socket directly because a browser or `fetch` would not let the test choose Host
  // and Origin freely. Each extra header has to end with its own line break. Only the first chunk
  // of the answer is read, which is expected to hold the status line and headers.
  const ask = async (path: string, headers = "", to = host) => {
    const socket = connect(Number(port), "127.0.0.1");
    socket.write(`GET ${path} HTTP/1.1\r\nHost: ${to}\r\n${headers}Connection: close\r\n\r\n`);
    const [data] = await once(socket, "data");
    return String(data);
  };
  // "HTTP/1.1 404 Not Found" gives "404".
  const status = async (...request: Parameters<typeof ask>) => (await ask(...request)).split(" ")[1];
  expect(name).toMatch(/\.localhost$/);
  // Three refusals: a wrong first path segment, the right one with a file outside the
  // application's folder, and the right one with a foreign origin.
  expect(await status(pathname.replace(/^\/\w+/, "/guess"))).toBe("404");
  expect(await status(pathname.replace(/file.*/, "file/etc/hostname"))).toBe("404");
  expect(await status(pathname, "Origin: https://example.org\r\n")).toBe("404");

  // the window's document contains the secret URLs of its pages, so other sites must not read or embed it
  const frame = new URL((await example.shellFrame()).url());
  expect(await status("/window/0", "", frame.host)).toBe("404");
  expect(await ask(frame.pathname, "", frame.host)).toContain("frame-ancestors 'none'");
  expect(await ask(pathname)).toContain(`frame-ancestors http://${frame.host}`);
  // other users can read every command line, and could listen on ::1, which Chromium tries first
  const secrets = [page.url(), frame.href].map((url) => new URL(url).pathname.split("/")[1] as string);
  // The limit is raised to 64 MiB because `execFile` rejects when the output outgrows its buffer.
  const { stdout } = await promisify(execFile)("ps", ["-eo", "args"], { maxBuffer: 2 ** 26 });
  expect(secrets.filter((secret) => stdout.includes(secret))).toEqual([]);
  // Without an IPv6 loopback address, listening there fails with another code, so the final check
  // then compares true with true.
  const isIPv6Missing = !Object.values(networkInterfaces())
    .flat()
    .some((own) => own?.address === "::1");
  // On an error, one `once` resolves with [error] while the other rejects with the bare error; the
  // catch wraps it, so both give the same shape. If the port were free, "listening" would yield an
  // empty array, `error` would be undefined and the check would fail.
  const usurper = createSocketServer().listen(Number(port), "::1");
  const [error] = await Promise.race([once(usurper, "error"), once(usurper, "listening")]).catch((one) => [one]);
  usurper.close();
  expect(isIPv6Missing || error?.code).toBe(isIPv6Missing || "EADDRINUSE");
});

/** Opens a page of another server, like the exchange's, without the application's content security policy. */
const openForeignPage = async (server: Server) => {
  const { example, page } = await start();
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const { port } = server.address() as AddressInfo;
  await page.evaluate(`void bridge.invoke("open-window", "http://127.0.0.1:${port}/allowed/page")`);
  return { port, foreign: await example.page(/allowed\/page/) };
};

it("asks the filter about every address of this machine, WebSockets included", async () => {
  const requests: string[] = [];
  const server = createServer((request, response) => {
    requests.push(`${request.headers.host} ${request.url}`);
    response.writeHead(200, { "Access-Control-Allow-Origin": "*" }).end("outside");
  });
  // Node passes upgrade requests here and not to the handler above. The browser accepts the
  // connection only if the answer holds the base64 SHA-1 of its own key joined with the fixed text
  // from the WebSocket standard.
  server.on("upgrade", (request, socket) => {
    requests.push(`${request.headers.host} ${request.url} ${request.headers["x-example"]}`);
    const proof = createHash("sha1").update(
      `${request.headers["sec-websocket-key"]}258EAFA5-E914-47DA-95CA-C5AB0DC85B11`,
    );
    const opened = "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n";
    socket.write(`${opened}Sec-WebSocket-Accept: ${proof.digest("base64")}\r\n\r\n`);
    // a WebSocket frame with the text "hi"
    socket.write(Buffer.from([0x81, 2, 0x68, 0x69]));
  });
  const { port, foreign } = await openForeignPage(server);
  // With "no-cors", an answer from another origin resolves as well, so "refused" cannot be a mere
  // CORS failure.
  const load = (url: string) =>
    foreign.evaluate(`fetch("${url}", { mode: "no-cors" }).then(() => "loaded", () => "refused")`);
  const open = (url: string) =>
    foreign.evaluate(`new Promise((end) => {
      const socket = new WebSocket("${url}");
      socket.onmessage = ({ data }) => end(data);
      socket.onerror = () => end("refused");
    })`);
  // All three names lead to this machine, so a filter that exempted just one spelling of the
  // loopback address would show up here.
  for (const host of ["127.0.0.1", "127.0.0.2", "a.localhost"]) {
    expect(await load(`http://${host}:${port}/other`), host).toBe("refused");
    expect(await open(`ws://${host}:${port}/other`), host).toBe("refused");
  }
  expect(await open(`ws://127.0.0.1:${port}/allowed/socket`)).toBe("hi");
  // The exact list proves that none of the six refused attempts reached the server.
  expect(requests).toEqual([`127.0.0.1:${port} /allowed/page`, `127.0.0.1:${port} /allowed/socket yes`]);
});

/** Without a network besides the loopback interface, Chromium never ends its search for WebRTC candidates. */
const isOffline = Object.values(networkInterfaces()).every((addresses) => addresses?.every((one) => one.internal));

it.skipIf(isOffline)("sends no WebRTC packets past the filter", async () => {
  const { foreign } = await openForeignPage(createServer((_, response) => response.end("outside")));
  const packets: unknown[] = [];
  // Plays the STUN server: any packet that arrives got around the filter, whatever it contains.
  const listener = createPacketSocket("udp4", (packet) => packets.push(packet));
  listener.bind(0, "127.0.0.1");
  await once(listener, "listening");
  onTestFinished(() => void listener.close());
  // resolves when the page has gathered all its WebRTC candidates
  const candidates = await foreign.evaluate(`(async () => {
    const connection = new RTCPeerConnection({ iceServers: [{ urls: "stun:127.0.0.1:${listener.address().port}" }] });
    const found = [];
    const ended = new Promise((end) => {
      connection.onicecandidate = ({ candidate }) => candidate ? found.push(candidate.candidate) : end();
    });
    connection.createDataChannel("any");
    await connection.setLocalDescription(await connection.createOffer());
    await ended;
    return found;
  })()`);
  // The data channel gives the offer something to connect, without which no candidates would be
  // gathered and the empty list would mean nothing. Comparing both lists at once shows them
  // together if the test fails.
  expect({ candidates, packets }).toEqual({ candidates: [], packets: [] });
});
