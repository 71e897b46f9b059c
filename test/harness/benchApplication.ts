/** Starts the application for a benchmark, which is a separate program without the test runner. */
import { type ChildProcessByStdio, execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Readable } from "node:stream";
import type { Frame } from "playwright-core";
import { build, type Rollup } from "vite";
import { required } from "#app/helpers/required.ts";
import type { WalletBridge } from "#app/wallet/surface.ts";
import { type Control, controlNetwork } from "#simnet/control/client.ts";
import { connectToPages, findEndpoint, makeInspectableElectron } from "./electron.ts";
import { clickOverPage } from "./waiting.ts";

// Functions passed to `evaluate` run in the page.
declare const wallet: WalletBridge;

const endpointOf = (application: ChildProcessByStdio<null, Readable, Readable>): Promise<string> =>
  new Promise((resolve, reject) => {
    let output = "";
    for (const stream of [application.stdout, application.stderr]) {
      stream.on("data", (data) => {
        output += data;
        const found = findEndpoint(output);
        if (found) resolve(found);
      });
    }
    application.on("exit", () => reject(new Error(`The application ended at its start.\n${output}`)));
  });

const findPages = async (endpoint: string) => {
  const browser = await connectToPages(endpoint, 2);
  const frames = browser.contexts().flatMap((context) => context.pages().map((page) => page.mainFrame()));
  const find = (file: string) => frames.find((frame) => frame.url().endsWith(file));
  return { page: required(find("/app.html"), "page"), view: required(find("/confirmation-dialog.html"), "view") };
};

/** Creates a wallet in the application; returns the page's key for its service. */
const openWallet = async ({ page, view }: { page: Frame; view: Frame }, seed: string) => {
  const opening = page.evaluate(async (seed) => {
    wallet.onConfirmationDialogCallbacks(
      () => {},
      () => {},
    );
    await wallet.createNewWallet("bench", true);
    // no question is asked for a wallet that is not selected
    wallet.setSelectedWallet({ label: "bench", network: "testnet", finished: false, value: { wallet: "bench" } });
    const { port } = await wallet.startWallet("bench", true, {}, 20, false, false);
    const identity = wallet.getVaviduridGrpcKeyCert()!;
    const params = { isTestNet: true, walletName: "bench", address: "127.0.0.1", port, key: identity, cert: identity };
    const loader = await wallet.getLoader(params);
    await wallet.createWallet(loader, null, "bench", seed);
    const sync = await wallet.spvSync(loader, [], true, "bench");
    await new Promise<void>((resolve) => {
      sync.on("data", ({ notificationType }) => {
        if (notificationType === 0) resolve();
      });
    });
    return wallet.getWalletService(true, "bench", "127.0.0.1", port, identity, identity);
  }, seed);
  await clickOverPage(view.getByRole("button", { name: "Accept" }));
  return opening;
};

/** Bundles a module for the page as one script, which uses the page's bridge. */
const buildScript = async (entry: string): Promise<string> => {
  const built = await build({
    configFile: false,
    // hides a warning: one of the packages contains a directive that a single script cannot keep
    logLevel: "error",
    // the script has no address of its own: its workers are those of the application's page
    base: "./",
    define: { "process.env.NODE_ENV": '"production"', "import.meta.url": "document.baseURI" },
    worker: { format: "es", rolldownOptions: { output: { entryFileNames: "app-[name].js" } } },
    build: { write: false, lib: { entry, formats: ["iife"], name: "benchmark" } },
  });
  return ([built].flat() as Rollup.RollupOutput[])[0].output[0].code;
};

export type BenchApplication = {
  /** The directory that the application uses as its home; it is removed at the end. */
  home: string;
  control: Control;
  page: Frame;
  /** Creates a wallet from a seed, as hexadecimal text, and synchronises it. */
  openWallet: (seed: string) => ReturnType<typeof openWallet>;
  /** Runs a module in the page; functions that it adds to the global object can be called from then on. */
  runInPage: (entry: string) => Promise<unknown>;
};

/** Starts the application in a temporary home, runs the measurement, and exits. */
export const measureApplication = async (measure: (application: BenchApplication) => Promise<void>): Promise<never> => {
  const home = mkdtempSync(join(tmpdir(), "quelmont-bench-"));
  mkdirSync(join(home, "tmp"));
  execFileSync(process.execPath, ["scripts/build.mjs"], { stdio: ["ignore", "ignore", "inherit"] });
  const application = spawn(process.execPath, ["scripts/start.mjs", "--testnet"], {
    env: {
      ...process.env,
      HOME: home,
      TMPDIR: join(home, "tmp"),
      QUELMONT_BUILT: "1",
      ...(await makeInspectableElectron(home)),
    },
    stdio: ["ignore", "pipe", "pipe"],
  });
  const control = await controlNetwork({ directory: join(home, ".quelmont-simnet") });
  try {
    await control.change({ blockSeconds: 0 });
    const pages = await findPages(await endpointOf(application));
    await measure({
      home,
      control,
      page: pages.page,
      openWallet: (seed) => openWallet(pages, seed),
      runInPage: async (entry) => pages.page.evaluate(await buildScript(entry)),
    });
  } finally {
    control.leave();
    if (application.exitCode === null) {
      application.kill("SIGTERM");
      await once(application, "exit");
    }
    rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  }
  // the connection to the browser would keep this process running
  process.exit();
};
