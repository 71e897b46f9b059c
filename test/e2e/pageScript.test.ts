/** Attacks a wallet with a script in its own page, where all objects of the bridge can be used. */
import { mkdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import type { UnspentOutput } from "#app/constants/records.ts";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { transactionHash } from "#app/helpers/msgTx.ts";
import type { Bridge } from "#app/wallet/surface.ts";
import { addressScript, draft, input, output, serialize } from "#simnet/chain/build.ts";
import { dataDirectoryOf, startApplication } from "#test/harness/application.ts";
import { homeWithWallet, openWallet, PASSPHRASE } from "#test/harness/wallet.ts";

// Functions passed to `evaluate` run in the page, where only these objects exist.
declare const fs: Bridge["fs"];
declare const wallet: Bridge["wallet"];
declare const dex: Bridge["dex"];
declare const ln: Bridge["ln"];
declare const civara: Bridge["civara"];
declare const trezord: Bridge["trezord"];

type Places = { home: string; application: string; mine: string; database: string };
type Attempt = { attempt: (places: Places) => unknown; refusal: string };

/** Each of them once succeeded, or would do harm if its check were missing. */
const attempts: Attempt[] = [
  { attempt: ({ database }) => fs.readFileSync(database), refusal: "did not choose" },
  { attempt: () => fs.readFileSync("/proc/self/environ"), refusal: "did not choose" },
  // it could read every file
  { attempt: () => new Worker("app.js"), refusal: "Content Security Policy" },
  // a list is a path for Node, but not for a check that expects a text
  { attempt: ({ database }) => fs.readFileSync([database] as never), refusal: "expected string" },
  { attempt: ({ database }) => fs.openWritable(database), refusal: "must end with .csv" },
  // every program of this language would run the file at its start
  { attempt: ({ home }) => fs.openWritable(`${home}/python3/site-packages/a.pth`), refusal: "must end with .csv" },
  { attempt: ({ home }) => fs.openWritable(`${home}/list.csv`), refusal: "did not choose" },
  { attempt: ({ database }) => wallet.getVavaCert(database), refusal: "did not choose" },
  { attempt: ({ database }) => ln.verifyBackup("", database), refusal: "did not choose" },
  { attempt: ({ home }) => ln.scbInfo(home, true), refusal: "no wallet's directory" },
  { attempt: ({ home }) => wallet.getDexLogs(home), refusal: "no wallet's directory" },
  // another program that knew the password could sign with it while an account is unlocked
  { attempt: () => wallet.startWallet("mine", true, { rpcPass: "known" }), refusal: "not the password" },
  { attempt: ({ home }) => wallet.setAppdataPath(home), refusal: "did not choose" },
  { attempt: ({ home }) => wallet.getGlobalCfg().set("appdata_path", home), refusal: "Cannot set global config" },
  {
    attempt: ({ database }) => wallet.startWallet("mine", true, { rpcCert: database }),
    refusal: "not the certificate of this wallet",
  },
  { attempt: () => wallet.startWallet("mine", true, { rpcListen: "0.0.0.0:1" }), refusal: "no port of this machine" },
  { attempt: ({ mine }) => wallet.startDaemon({ appdata: mine }, true), refusal: "did not choose" },
  { attempt: ({ home }) => wallet.deleteDaemonData(`${home}/copies`, true), refusal: "did not choose" },
  { attempt: () => wallet.removeUnfinishedWallet("mine", true), refusal: "false" },
  { attempt: () => wallet.getWalletCfg(true, "../..").set("theme", "x"), refusal: "no name of a wallet" },
  { attempt: () => wallet.getGlobalCfg().set("allowed_vsp_hosts", ["https://x"]), refusal: "Cannot set global config" },
  // another program could sign with it while an account is unlocked
  {
    attempt: () => new TextDecoder().decode(wallet.getVaviduridGrpcKeyCert()).includes("PRIVATE KEY"),
    refusal: "false",
  },
  { attempt: () => wallet.openExternalURL("file:///bin/sh"), refusal: "Unsupported external URL" },
  // refused at once or later, which `openedLinks` shows: this page must not appear in another browser
  { attempt: () => wallet.openExternalURL(location.href), refusal: "" },
  {
    attempt: async () =>
      fetch(location.href).then(
        async (page) => (await page.text()).includes("published.js"),
        () => false,
      ),
    refusal: "false",
  },
  { attempt: () => dex.launchWindow("127.0.0.1:5760@example.org"), refusal: "not the address of the exchange" },
  { attempt: ({ home }) => dex.start(home, true, "en"), refusal: "no wallet's directory" },
  { attempt: ({ home }) => ln.startZerira(0, 1, {}, home, true, false), refusal: "no wallet's directory" },
  {
    attempt: ({ database }) => ln.getLightningClient("localhost", 1, database, database),
    refusal: "not the Lightning daemon",
  },
  { attempt: () => trezord.request("@example.org/"), refusal: "trezord-go is not running" },
  {
    attempt: () => civara.getVotesInventory({ cvURL: "http://127.0.0.1:5760/order?" }),
    refusal: "Unsupported external URL",
  },
];

it("can neither hide what a transaction costs, nor destroy a file, read a secret or start a program", async () => {
  const home = await homeWithWallet();
  const mine = join(dataDirectoryOf(home), "wallets/testnet/mine");
  const copies = join(home, "copies");
  await mkdir(join(copies, "data/testnet3"), { recursive: true });
  const copy = join(copies, "data/testnet3/wallet.db");
  await writeFile(copy, "a copy");
  const quelmont = await startApplication({ home });
  const page = await openWallet(quelmont);
  const certificate = await readFile(join(mine, "rpc.cert"), "utf8");

  const places: Places = {
    home,
    application: process.cwd(),
    mine,
    database: join(mine, "testnet3/wallet.db"),
  };
  for (const { attempt, refusal } of attempts) {
    const run = `(async () => (${attempt})(${JSON.stringify(places)}))().then(String, String)`;
    expect(await page.evaluate(run), String(attempt)).toContain(refusal);
  }

  // the wallet's database is still in use below
  expect(await readFile(copy, "utf8")).toBe("a copy");
  expect(await readFile(join(mine, "rpc.cert"), "utf8")).toBe(certificate);
  expect(await quelmont.openedLinks()).toEqual([]);

  // a file that the user saves after the page has opened its path
  const report = join(copies, "report.csv");
  const opening = page.evaluate(async (path) => {
    await fs.confirmPath(path, "write");
    Object.assign(globalThis, { handle: fs.openWritable(path) });
  }, report);
  expect(await (await quelmont.question()).locator("#content").innerText()).toContain(report);
  await quelmont.answerConfirmation("Accept");
  await opening;
  await writeFile(report, "the user's own");
  const overwriting = page.evaluate("(async () => fs.closeSync(handle))().catch(String)");
  expect(await quelmont.answerBox("Cancel")).toContain(report);
  expect(await overwriting).toContain("User canceled file overwrite");
  expect(await readFile(report, "utf8")).toBe("the user's own");

  const { service, decoder, coins, change } = await page.evaluate(async () => {
    const { port } = await wallet.startWallet("mine", true, {});
    const identity = wallet.getVaviduridGrpcKeyCert() as Uint8Array;
    const connection = [true, "mine", "127.0.0.1", port, identity, identity] as const;
    const service = await wallet.getWalletService(...connection);
    const coins: UnspentOutput[] = [];
    await wallet.listUnspentOutputs(service, 0, (coin) => void coins.push(coin));
    const { address: change } = await wallet.getNextAddress(service, 0, 1);
    return { service, decoder: await wallet.getDecodeMessageService(...connection), coins, change };
  });
  // states that the coin contains little more than comes back: the rest would be a fee that nobody sees
  const [{ txHash: hash, outpointIndex: index, amount }] = coins;
  const kept = output(UNIT_DIVISOR, addressScript(change, TestNetParams));
  const costly = serialize(draft([input({ hash, index, value: UNIT_DIVISOR + 3000 })], [kept])).toString("hex");
  const keys = [service, decoder] as const;
  const startSigning = (transaction: string) =>
    page.evaluate(
      ([keys, transaction]) =>
        wallet.signTransaction(...keys, transaction).then(
          (signed) => signed.transaction,
          (error) => String(error),
        ),
      [keys, transaction] as const,
    );
  const signing = startSigning(costly);
  const shown = await (await quelmont.question()).locator("#content").innerText();
  expect(shown).toContain(`Total Spent Amount: ${(amount / UNIT_DIVISOR - 1).toFixed(5)} TAV`);
  await quelmont.answerConfirmation("Reject");
  expect(await signing).toContain("User rejected confirmation");

  // spends a coin that the wallet doesn't know yet: its amount would be a fee that nobody sees
  await page.evaluate(([key, passphrase]) => wallet.unlockAccount(key, passphrase, 0), [service, PASSPHRASE] as const);
  const first = draft(
    [input({ hash, index, value: amount })],
    [output(amount - 3000, addressScript(change, TestNetParams))],
  );
  const signingFirst = startSigning(serialize(first).toString("hex"));
  await quelmont.answerConfirmation("Accept");
  await signingFirst;
  const second = draft([input({ hash: transactionHash(first), index: 0, value: UNIT_DIVISOR + 3000 })], [kept]);
  expect(await startSigning(serialize(second).toString("hex"))).toContain("not in the wallet");
});

it("sends no control sequence to the terminal, which could change the clipboard", async () => {
  const quelmont = await startApplication({ home: await homeWithWallet() });
  const page = await quelmont.walletPage();
  await page.evaluate(async () => {
    // the main process prints the path of a settings file that is too large
    const name = "a\x1b]52;c;ZXZpbA==\x07";
    wallet.getWalletCfg(true, name).set("theme", "x".repeat(17 * 2 ** 20));
    await wallet.startWallet(name, true, {}).catch(() => {});
    await wallet.stopWallet();
  });
  await expect.poll(quelmont.output).toContain("config.json is broken");
  await quelmont.stop();
  const log = await readFile(join(dataDirectoryOf(quelmont.home), "quelmont.log"), "utf8");
  expect(log).toContain("]52;");
  for (const text of [quelmont.output(), log]) expect(text).not.toContain("\x1b]");
});
