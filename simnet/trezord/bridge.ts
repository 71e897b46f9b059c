/**
 * The simulated bridge program's HTTP interface: lists the connected devices and passes messages to them. An
 * application acquires a device before it sends messages, and names the previous session.
 *
 * Below `/device`, the simulated device can be seen and operated, by people (`panel.html`) and by tests (`control.ts`).
 */
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { text } from "node:stream/consumers";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { ReplySchema, RequestSchema } from "#proto/gen/trezor_pb.ts";
import { readFrame, writeFrame } from "#proto/trezorFrames.ts";
import { Device, type Display } from "./device.ts";
import { makeFirmware } from "./firmware.ts";
import { type Memory, readMemory, writeMemory } from "./memory.ts";
import panel from "./panel.html?raw";

/** Actions of the device's owner, other than pressing buttons. */
export type Handling = Partial<Omit<Memory, "words" | "hasPin">>;

/**
 * What the panel and the tests get to see: the memory without `words`, plus what the device shows
 * and what has been confirmed.
 */
export type Sight = Omit<Memory, "words"> & { display: Display; confirmed: readonly string[] };

/**
 * The longest wait of `listen`, which then answers with the unchanged list.
 */
const LISTEN_MS = 30_000;

/** An invalid request; the application receives the text. */
class BadRequest extends Error {}

/**
 * Compares the JSON texts, so the order of elements and properties counts.
 */
const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/** The device's USB connection: it gets a new path each time that it is plugged in. */
const createPlug = (directory?: string) => {
  // One object for the whole run: `handle` changes it in place, and `save` writes that same
  // object.
  const memory = readMemory(directory);
  let path = 1;
  let session: string | null = null;
  // Isn't reset when the device is plugged in again, so an old session number can't become valid a
  // second time.
  let sessions = 0;
  const listeners = new Set<() => void>();

  // Afterwards the old path and the old session are both refused, and waiting `listen` calls wake
  // up to report the new state. Uses `device` and `isLeaving`, which are declared below, so it
  // can't be called before they are set.
  const replug = (): void => {
    device.unplug();
    session = null;
    isLeaving = false;
    path += 1;
    // Each `done` removes itself from the set during this loop, which a `Set` permits.
    for (const tell of listeners) tell();
  };
  /** Whether the device restarts when its session is released: before that, the application still needs its answer. */
  let isLeaving = false;
  const save = () => writeMemory(memory, directory);
  const restart = () => {
    isLeaving = true;
  };
  const device = new Device(memory, { save, restart });

  // Holds one device at most, for example path "1" with session null before the first `acquire`.
  const enumerate = () => (memory.isPluggedIn ? [{ path: String(path), session }] : []);
  // `listen` compares paths only, so acquiring or releasing a device does not end a wait.
  const paths = (list: readonly { path: string }[]) => list.map((one) => one.path);

  const checkSession = (given: string): void => {
    // After a release `session` is null, which no given text equals, so calls are refused until
    // the next `acquire`.
    if (!memory.isPluggedIn || given !== session) throw new BadRequest("session not found");
  };

  return {
    enumerate,
    /** Waits until the connected devices differ from the given ones. */
    listen: async (known: { path: string }[]) => {
      // An application whose list is already out of date, say with path "1" when the device is at
      // "2", gets its answer at once.
      if (isSame(paths(known), paths(enumerate()))) {
        await new Promise<void>((resolve) => {
          // Called by the timer or by `replug`, whichever is first; it cleans up both, so neither
          // a timer nor a listener is left over.
          const done = () => {
            clearTimeout(timer);
            listeners.delete(done);
            resolve();
          };
          const timer = setTimeout(done, LISTEN_MS);
          listeners.add(done);
        });
      }
      return enumerate();
    },
    acquire: (wanted: string, previous: string) => {
      if (!memory.isPluggedIn || wanted !== String(path)) throw new BadRequest("device not found");
      // Without a session the caller has to name "null", as in `/acquire/1/null`. To take over
      // from session "1" it names "1" and gets "2", after which calls with "1" fail.
      if (previous !== String(session)) throw new BadRequest("wrong previous session");
      device.cancel();
      sessions += 1;
      session = String(sessions);
      return { session };
    },
    release: (given: string) => {
      checkSession(given);
      session = null;
      // A restart requested during a call happens only here, once the application has its answer;
      // the device then returns under a new path.
      if (isLeaving) replug();
      return {};
    },
    call: async (given: string, frame: string): Promise<string> => {
      checkSession(given);
      const reply = await device.answer(readFrame(RequestSchema, frame).kind).catch((error: Error) => {
        throw new BadRequest(error.message);
      });
      // The answer may take long, for instance until a button is pressed. If the device was
      // unplugged or acquired by another application meanwhile, the old session must not receive
      // the reply.
      checkSession(given);
      return writeFrame(ReplySchema, { kind: reply });
    },
    // Returns without a reply from the device, so an application can cancel while its `call` is
    // still waiting. Messages other than `cancel` have no effect here.
    post: (given: string, frame: string) => {
      checkSession(given);
      if (readFrame(RequestSchema, frame).kind.case === "cancel") device.cancel();
      return {};
    },

    look: (): Sight => {
      const { words: _, ...others } = memory;
      return { ...others, display: device.display, confirmed: device.confirmed };
    },
    press: (yes: boolean) => device.press(yes),
    handle: (handling: Handling): void => {
      // A change to one of these four values counts as a new connection; other changes are only
      // saved.
      const plugged = ({ id, model, isPluggedIn, isInBootloader }: Memory) => [id, model, isPluggedIn, isInBootloader];
      // Copies the values into a new array before `memory` is changed in place; otherwise there
      // would be nothing to compare with.
      const before = plugged(memory);
      Object.assign(memory, handling);
      save();
      // Unplugging raises the path as well, so a device at path 1 that is unplugged and plugged in
      // again comes back at 3.
      if (!isSame(before, plugged(memory))) replug();
    },
    firmware: () => makeFirmware({ model: memory.model, version: [9, 0, 0] }),
  };
};

type Plug = ReturnType<typeof createPlug>;

const answerApplication = async (plug: Plug, url: string, body: string): Promise<unknown> => {
  // `/acquire/1/null` splits into an empty text, "acquire", "1" and "null"; missing parts become
  // empty and fail the checks in `plug`.
  const [, what, one = "", other = ""] = url.split("/");
  switch (what) {
    case "enumerate":
      return plug.enumerate();
    case "listen":
      return plug.listen(JSON.parse(body));
    case "acquire":
      return plug.acquire(one, other);
    case "release":
      return plug.release(one);
    case "call":
      return plug.call(one, body);
    case "post":
      return plug.post(one, body);
    default:
      throw new BadRequest("not found");
  }
};

/**
 * A POST to another path below `/device` changes the memory. Whatever the request, the answer is
 * the state after it.
 */
const answerOwner = async (plug: Plug, url: string, method: string | undefined, body: string): Promise<unknown> => {
  if (method === "POST" && url === "/device/press") plug.press(JSON.parse(body));
  else if (method === "POST") plug.handle(JSON.parse(body));
  return plug.look();
};

const send = (response: ServerResponse, status: number, content: unknown): void => {
  // Frames and firmware go out unchanged; as JSON, a frame would be wrapped in quotation marks.
  const isPlain = typeof content === "string" || Buffer.isBuffer(content);
  response.writeHead(status, { "Content-Type": isPlain ? "text/plain" : "application/json" });
  response.end(isPlain ? content : JSON.stringify(content));
};

export const startBridge = async (directory?: string): Promise<{ address: string; stop: () => void }> => {
  const { TREZOR_BRIDGE_URL: address, TREZOR_BRIDGE_ORIGIN: applicationOrigin } = serviceEndpoints(process.env);
  const plug = createPlug(directory);

  const answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const { url = "/", method, headers } = request;
    // protects against DNS rebinding, by which a foreign page could access this address under its own host name
    const isHere = headers.host === new URL(address).host;
    // Opening the panel directly or calling from a test sends no `Origin`, so its absence is
    // accepted here. Elsewhere the header has to name the application.
    const isOwner = url.startsWith("/device") && (headers.origin === undefined || headers.origin === address);
    if (!isHere || !(isOwner || headers.origin === applicationOrigin)) return send(response, 403, "forbidden");
    if (url === "/device") {
      response.writeHead(200, { "Content-Type": "text/html; charset=utf-8" }).end(panel);
      return;
    }
    if (url === "/device/firmware") return send(response, 200, plug.firmware());
    const body = await text(request);
    try {
      const found = isOwner ? answerOwner(plug, url, method, body) : answerApplication(plug, url, body);
      send(response, 200, await found);
    } catch (error) {
      // Both kinds of error reach the caller as a 400, but only unexpected ones are printed.
      if (!(error instanceof BadRequest)) console.error(error);
      send(response, 400, { error: (error as Error).message });
    }
  };

  const server = createServer((request, response) => {
    // Reached when reading the body fails, for example because the caller hung up; no answer is
    // possible then, so the connection is dropped.
    answer(request, response).catch(() => response.destroy());
  });
  // like the vendor's program, it keeps connections open
  server.keepAliveTimeout = 0;
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(Number(new URL(address).port), "127.0.0.1", resolve);
  });
  const stop = (): void => {
    // With no timeout for idle connections, `close` alone could leave the server waiting for them
    // indefinitely.
    server.closeAllConnections();
    server.close();
  };
  return { address, stop };
};
