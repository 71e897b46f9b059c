/**
 * The Chromium process that shows every window. It has its own profile and is controlled over a pipe: when the pipe
 * closes, because this process has exited for whatever reason, Chromium exits too and its profile is deleted.
 */
import { spawn } from "node:child_process";
import { EventEmitter, once } from "node:events";
import { mkdirSync, mkdtempSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import type { Duplex, Readable } from "node:stream";
import type { CDPSession } from "playwright-core";

export type BrowserOptions = {
  /** Path of the Chromium program. */
  program: string;
  /** Shown in the first window. All users of the machine can read it on the command line: it must contain no secret. */
  url: string;
  /** The port of the local server, which serves our pages and is the proxy for all other requests. */
  port: number;
  headless: boolean;
  /** Lets a debugger or a test attach: the address is written to standard error. */
  inspectable: boolean;
  hasGpu: boolean;
};

/** One page or frame, to which commands can be sent. */
export type Target = {
  id: string;
  type: string;
  url: string;
  send: CDPSession["send"];
  on: CDPSession["on"];
};

export type Browser = {
  send: CDPSession["send"];
  /** Called for every page and frame before its first script runs; it continues when the promise settles. */
  onTarget: (prepare: (target: Target, parent: Target | undefined) => Promise<void>) => void;
  onTargetGone: (listener: (target: Target, reason: "closed" | "crashed") => void) => void;
  /** Resolves when Chromium has exited and its profile is deleted. */
  ended: Promise<void>;
  end: () => Promise<void>;
};

// Deletes the profile after Chromium's exit, even if this process has exited before. `cat` ends when the last of
// Chromium's child processes has: until then they may write to the profile.
const KEEPER = 'profile=$1; shift; "$@" | cat; rm -rf "$profile"';

/** Passphrases and seeds are typed in these pages: Chromium must neither store them nor offer to. */
const PREFERENCES = {
  // no page can send packets past the proxy
  webrtc: { ip_handling_policy: "disable_non_proxied_udp" },
  browser: { enable_spellchecking: false },
  // 2 denies without asking
  profile: {
    default_content_setting_values: { geolocation: 2, notifications: 2, media_stream_camera: 2, media_stream_mic: 2 },
  },
  credentials_enable_service: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
};

const makeProfile = (): string => {
  const profile = mkdtempSync(join(tmpdir(), "quelmont-"));
  mkdirSync(join(profile, "Default"));
  writeFileSync(join(profile, "Default/Preferences"), JSON.stringify(PREFERENCES));
  return profile;
};

const argumentsFor = ({ url, port, headless, inspectable, hasGpu }: BrowserOptions, profile: string): string[] => [
  `--app=${url}`,
  `--user-data-dir=${profile}`,
  "--remote-debugging-pipe",
  // the size of Quelmont's window, so that it does not visibly change after opening
  "--window-size=1192,790",
  "--no-first-run",
  "--no-default-browser-check",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-default-apps",
  "--disable-extensions",
  "--disable-sync",
  "--disable-quic",
  // the last feature would delay the first frame of a new page by up to half a second
  "--disable-features=Translate,MediaRouter,OptimizationHints,PaintHolding",
  "--password-store=basic",
  "--site-per-process",
  // all requests except those for our own pages use the proxy, also requests to this machine
  `--proxy-server=127.0.0.1:${port}`,
  `--proxy-bypass-list=<-loopback>;*.localhost:${port}`,
  ...(headless ? ["--headless"] : []),
  ...(hasGpu ? [] : ["--disable-gpu"]),
  ...(inspectable ? ["--remote-debugging-port=0"] : []),
  // Chromium refuses to start as root with its sandbox enabled; the second flag hides its warning about that
  ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []),
];

type Message = {
  id?: number;
  method?: string;
  params?: unknown;
  result?: unknown;
  error?: { message: string };
  sessionId?: string;
};

/** Sends commands and receives events over the pipe: JSON texts that end with a zero byte. */
const speakOver = (
  pipe: { out: Duplex; in: Duplex },
  receive: (method: string, params: unknown, session: string) => void,
) => {
  const waiting = new Map<number, { keep: (value: never) => void; fail: (error: Error) => void; method: string }>();
  let last = 0;
  let pieces: Buffer[] = [];
  pipe.in.on("data", (data: Buffer) => {
    let start = 0;
    for (let end = data.indexOf(0); end >= 0; end = data.indexOf(0, start)) {
      const message: Message = JSON.parse(Buffer.concat([...pieces, data.subarray(start, end)]).toString());
      pieces = [];
      start = end + 1;
      const request = message.id === undefined ? undefined : waiting.get(message.id);
      if (message.id !== undefined) waiting.delete(message.id);
      if (message.error) request?.fail(new Error(`${request.method}: ${message.error.message}`));
      else if (request) request.keep(message.result as never);
      else if (message.method) receive(message.method, message.params, message.sessionId ?? "");
    }
    if (start < data.length) pieces.push(data.subarray(start));
  });
  const failAll = () => {
    for (const { fail, method } of waiting.values()) fail(new Error(`${method}: the browser has ended`));
    waiting.clear();
  };
  pipe.in.on("close", failAll).on("error", failAll);
  pipe.out.on("error", failAll);
  return (session: string): CDPSession["send"] =>
    ((method: string, params: unknown = {}) =>
      new Promise((keep, fail) => {
        if (pipe.out.destroyed) return fail(new Error(`${method}: the browser has ended`));
        last += 1;
        waiting.set(last, { keep, fail, method });
        pipe.out.write(`${JSON.stringify({ id: last, method, params, sessionId: session || undefined })}\0`);
      })) as CDPSession["send"];
};

export const launchBrowser = (options: BrowserOptions): Browser => {
  const profile = makeProfile();
  const child = spawn("/bin/sh", ["-c", KEEPER, "sh", profile, options.program, ...argumentsFor(options, profile)], {
    // detached, so that Ctrl+C in the terminal does not reach it: the application first stops the programs that it
    // started, then the browser
    detached: true,
    // temporary files of Chromium are deleted with its profile; only on Linux, because elsewhere its socket's path
    // would become too long
    env: {
      ...process.env,
      BREAKPAD_DUMP_LOCATION: profile,
      ...(process.platform === "linux" && { TMPDIR: profile }),
    },
    stdio: ["ignore", "ignore", "pipe", "pipe", "pipe"],
  });
  // Chromium's error output is ignored, unless a test needs the address in it
  createInterface({ input: child.stderr as Readable }).on("line", (line) => {
    if (line.startsWith("DevTools listening")) console.error(line);
  });
  const ended = once(child, "exit").then(() => undefined);
  const sessions = new Map<string, { target: Target; events: EventEmitter }>();
  const gone: ((target: Target, reason: "closed" | "crashed") => void)[] = [];
  let prepare: (target: Target, parent: Target | undefined) => Promise<void> = async () => {};

  const attached = async (
    { sessionId, targetInfo }: { sessionId: string; targetInfo: { targetId: string; type: string; url: string } },
    parent: string,
  ) => {
    const events = new EventEmitter();
    const send = connect(sessionId);
    const { targetId: id, type, url } = targetInfo;
    const target = { id, type, url, send, on: events.on.bind(events) as unknown as CDPSession["on"] };
    sessions.set(sessionId, { target, events });
    // nested frames are reported too; the commands are sent without waiting, since Chromium handles them in order
    const nested = send("Target.setAutoAttach", { autoAttach: true, waitForDebuggerOnStart: true, flatten: true });
    await Promise.all([nested, prepare(target, sessions.get(parent)?.target)]).finally(() =>
      // also after a failure: otherwise the page would stay paused and empty for ever
      send("Runtime.runIfWaitingForDebugger"),
    );
  };

  const connect = speakOver(
    { out: child.stdio[3] as Duplex, in: child.stdio[4] as Duplex },
    (method, params, session) => {
      if (method === "Target.attachedToTarget") {
        // a frame that is removed before it was ready causes an error here, which can be ignored
        attached(params as Parameters<typeof attached>[0], session).catch(() => {});
        return;
      }
      if (method === "Target.detachedFromTarget") {
        const { sessionId } = params as { sessionId: string };
        const lost = sessions.get(sessionId);
        sessions.delete(sessionId);
        if (lost) for (const listener of gone) listener(lost.target, "closed");
        return;
      }
      const known = sessions.get(session);
      if (method === "Inspector.targetCrashed" && known) for (const listener of gone) listener(known.target, "crashed");
      known?.events.emit(method, params);
    },
  );

  const send = connect("");
  return {
    send,
    onTarget: (work) => {
      prepare = work;
      send("Target.setAutoAttach", { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }).catch(() => {});
    },
    onTargetGone: (listener) => gone.push(listener),
    ended,
    end: async () => {
      (child.stdio[3] as Duplex).destroy();
      (child.stdio[4] as Duplex).destroy();
      await ended;
    },
  };
};
