/** Security tests: no secret may reach the log, and nothing may be signed or created that the user refused. */

import { mkdirSync, rmSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { status } from "@grpc/grpc-js";
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished } from "vitest";
import { getWalletCfg } from "#app/config/index.ts";
import { getWalletDb } from "#app/config/paths.ts";
import { errorReport } from "#app/helpers/errors.ts";
import {
  DecodedTransaction_ScriptClass as ScriptClass,
  TransactionDetails_TransactionType as TransactionType,
} from "#proto/gen/walletrpc_pb.ts";
import { answerConfirmations, startBridge, startDaemon, useTemporaryHome } from "#test/bridge/testBridge.ts";

/**
 * 32 bytes as 64 hexadecimal digits; the first 32 digits also serve as a shorter seed.
 */
const SEED = "00112233445566778899aabbccddeeff00112233445566778899aabbccddeeff";

/**
 * Gives a text the form in which `note` records bytes, so that a passphrase can be compared with
 * what the daemon got: `secret` becomes `736563726574`.
 */
const hexOf = (text: string) => Buffer.from(text).toString("hex");

let restoreHome: () => void;
let daemon: Awaited<ReturnType<typeof startDaemon>>;
/**
 * The requests that handlers passed to `note`, in order of arrival. Only signing, creating a
 * wallet and `spvSync` are noted, so an empty list means that none of these was asked for,
 * although the daemon may have answered other questions.
 */
let received: { method: string; request: Record<string, unknown> }[] = [];

/** Records a request that reached the daemon, with bytes in hexadecimal. */
const note = (method: string, request: object) => {
  // Converts the fields of the request itself, not those nested deeper. Empty bytes become an
  // empty text, which is how the tests recognise a passphrase that was not given.
  const fields = Object.entries(request).map(([name, value]) => [
    name,
    value instanceof Uint8Array ? Buffer.from(value).toString("hex") : value,
  ]);
  received.push({ method, request: Object.fromEntries(fields) });
};

/**
 * `validateAddress` below tells these apart by their text: `foreign` is not the wallet's,
 * `imported` is but has the account number of imported keys, and any other address belongs to
 * account 0.
 */
const OWN = "own";
const FOREIGN = "foreign";
const IMPORTED = "imported";
/**
 * Builds the daemon's answer to a decoding request. An input's place in the list is also the index
 * of the output that it spends, so `[351, 0]` spends outputs 0 and 1, with 351 and 0 as the
 * amounts that the transaction claims. A case that needs another transaction type adds it to the
 * result.
 */
const decoded = (
  inputs: number[],
  outputs: [value: number, ...addresses: string[]][],
  scriptClass: ScriptClass = ScriptClass.PUB_KEY_HASH,
) => ({
  inputs: inputs.map((amount, previousTransactionIndex) => ({ amountIn: BigInt(amount), previousTransactionIndex })),
  outputs: outputs.map(([value, ...addresses]) => ({ value: BigInt(value), addresses, scriptClass })),
});
/** The wallet's coins, by the index of their output; every input spends one of the same transaction. */
let coins: number[] = [];
/**
 * The answer to each decoding request, whatever bytes are sent, so a test has to set it before it
 * signs.
 */
let transaction = decoded([], []);

// One daemon serves all the tests here. Its handlers read `coins` and `transaction` when they are
// called, so a test changes the answers by assigning to these, without a restart.
beforeAll(async () => {
  restoreHome = useTemporaryHome();
  daemon = await startDaemon({
    WalletService: {
      // An imported address is reported as the wallet's own, with account 2147483647. That number
      // alone must make `readSpending` count the payment as spent.
      validateAddress: ({ request: { address } }, done) =>
        done(null, {
          isValid: true,
          isMine: address !== FOREIGN,
          accountNumber: address === IMPORTED ? 2 ** 31 - 1 : 0,
        }),
      // Without coins, the answer is the status that `ownCoins` turns into an empty map. Otherwise
      // the position in `coins` becomes the output index: `[1000, 20]` gives 1000 at output 0 and
      // 20 at output 1.
      getTransaction: (_call, done) => {
        if (coins.length === 0) return done({ code: status.NOT_FOUND, details: "item does not exist" });
        const credits = coins.map((amount, index) => ({ index, amount: BigInt(amount) }));
        done(null, { transaction: { credits } });
      },
      // The single byte is what the signing tests expect back as `ab`.
      signTransaction: ({ request }, done) => {
        note("signTransaction", request);
        done(null, { transaction: Uint8Array.of(0xab) });
      },
      unlockAccount: (_call, done) => done({ code: status.INVALID_ARGUMENT, details: "invalid passphrase" }),
    },
    WalletLoaderService: {
      createWallet: ({ request }, done) => {
        note("createWallet", request);
        done(null, {});
      },
      openWallet: (_call, done) => done({ code: status.INVALID_ARGUMENT, details: "invalid passphrase:: wallet.Open" }),
      // Ends the stream without a message, after the request is noted, so whoever waits for the
      // end finds it in `received`.
      spvSync: (call) => {
        note("spvSync", call.request);
        call.end();
      },
    },
    SeedService: {
      // The digits `0102` and the word `aardvark` come back in the log test, which searches the
      // log for them.
      generateRandomSeed: (_call, done) =>
        done(null, { seedBytes: Uint8Array.of(1, 2), seedHex: "0102", seedMnemonic: "aardvark adroitness" }),
      // Repeats the input in its error, so a secret could reach the log through the error's text
      // even if the arguments were left out.
      decodeSeed: ({ request }, done) =>
        done({ code: status.INVALID_ARGUMENT, details: `${request.userInput} not valid at position 3` }),
    },
    DecodeMessageService: { decodeRawTransaction: (_call, done) => done(null, { transaction }) },
  });
});
beforeEach(() => {
  received = [];
});
afterAll(() => {
  daemon.kill();
  restoreHome();
});

it("has no VSP that the user refuses vote with tickets, since it gets a fee and their keys", async () => {
  const bridge = startBridge();
  const shown = answerConfirmations(bridge, false);
  const { wallet } = bridge;
  const service = await daemon.open(wallet.getWalletService);
  const vsp = { host: "stranger.example/?", pubkey: "key" };
  // Functions instead of promises, so that the second request starts only after the first was
  // refused.
  for (const give of [
    () => wallet.purchaseTickets(service, { value: 0 }, 1, true, vsp, {}),
    () => wallet.processUnmanagedTicketsStartup(service, vsp.host, vsp.pubkey, 0, 0),
  ])
    await expect(give()).rejects.toThrow("User rejected confirmation");
  // `texts` is a list, so one entry has to equal this address: the `/?` at the end of the host
  // that the page gave must not be shown as part of it.
  expect(shown[0].texts).toContain("https://stranger.example");
});

describe("signing", () => {
  // Signs with a new bridge and returns an error as the result instead of throwing it, so a test
  // can also check what the user saw before the failure. `shown` is undefined if no confirmation
  // was asked for.
  const sign = async (isAccepted: boolean) => {
    const bridge = startBridge();
    const shown = answerConfirmations(bridge, isAccepted);
    const { wallet } = bridge;
    const keys = [
      await daemon.open(wallet.getWalletService),
      await daemon.open(wallet.getDecodeMessageService),
    ] as const;
    const result = await wallet.signTransaction(...keys, "0102").catch((error) => error);
    return { result, shown: shown[0]?.texts.join("") };
  };

  // Amounts are whole numbers, of which 100,000,000 make 1 TAV. In the first case the fee is 1000
  // - 600 - 350 = 50, and with the 600 for `foreign` the total is 650, shown as 0.0000065 TAV. In
  // the second, only the fee of 10 leaves the wallet. Where an output of 290 out of 300 isn't
  // accepted as the wallet's, the total is the full 300.
  it.each([
    {
      title: "a payment to others is listed and counts with the fee",
      given: decoded(
        [1000],
        [
          [600, FOREIGN],
          [350, OWN],
        ],
      ),
      shown: "Total Spent Amount: 0.0000065 TAVNon-wallet outputs:foreign: 0.000006 TAV",
    },
    {
      title: "coins that stay in the wallet cost the fee alone",
      given: decoded([1000], [[990, OWN]]),
      shown: "Total Spent Amount: 0.0000001 TAV",
    },
    {
      title: "imported keys, shared outputs and unknown scripts count as spent",
      given: decoded([300], [[100, IMPORTED], [100, OWN, FOREIGN], [100]]),
      shown:
        "Total Spent Amount: 0.000003 TAVNon-wallet outputs:" +
        "imported: 0.000001 TAVown, foreign: 0.000001 TAV[unrecognized script]: 0.000001 TAV",
    },
    {
      title: "the amounts of the wallet's coins are its own, not those in the transaction",
      given: decoded([351, 0], [[350, OWN]]),
      own: [1000, 20],
      shown: "Total Spent Amount: 0.0000067 TAV",
    },
    {
      title: "an address for another kind of signature is named, and never the wallet's",
      given: decoded([300], [[290, OWN]], ScriptClass.PUB_KEY_HASH_ALT),
      shown: "Total Spent Amount: 0.000003 TAVNon-wallet outputs:own: 0.0000029 TAV",
    },
    {
      title: "a ticket pays nobody that it names, since its coins return to somebody else",
      given: decoded([300], [[290, FOREIGN]], ScriptClass.STAKE_SUBMISSION),
      shown: "Total Spent Amount: 0.000003 TAVNon-wallet outputs:[unrecognized script]: 0.0000029 TAV",
    },
    {
      title: "coins in a ticket's commitment to the wallet are lost",
      given: decoded([300], [[290, OWN]], ScriptClass.NON_STANDARD),
      shown: "Total Spent Amount: 0.000003 TAVNon-wallet outputs:[unrecognized script]: 0.0000029 TAV",
    },
  ])("$title", async ({ given, own = given.inputs.map(({ amountIn }) => Number(amountIn)), shown }) => {
    // Unless a case gives `own`, the wallet's coins have the amounts that the transaction claims.
    // The case that does claims 351 + 0 but owns 1000 + 20, so the total is 1020 - 350 = 670;
    // trusting the claim would show a fee of 1.
    transaction = given;
    coins = own;
    const answer = await sign(true);
    expect(answer.shown).toBe(`Really sign the given transaction?${shown}`);
    expect(answer.result).toEqual({ transaction: "ab", unsignedInputIndexes: [] });
    expect(received[0].request).toMatchObject({
      serializedTransaction: "0102",
      passphrase: "",
    });
  });

  it.each([
    {
      title: "that also spends a coin which the wallet doesn't know, and could receive later",
      given: decoded([1000, 0], [[990, OWN]]),
      reason: "not in the wallet",
    },
    {
      title: "that is a ticket, whose other outputs nobody can spend",
      given: { ...decoded([1000], [[990, OWN]]), transactionType: TransactionType.TICKET_PURCHASE },
      reason: "Only ordinary payments",
    },
  ])("signs nothing $title", async ({ given, reason }) => {
    // The wallet has just output 0. The first case fails at its second input, which spends output
    // 1; the second fails on its type, before any coin is looked up.
    transaction = given;
    coins = [1000];
    const { result, shown } = await sign(true);
    expect(result).toMatchObject({ message: expect.stringContaining(reason) });
    // The refusal comes before the user is asked, so there is neither a confirmation nor a request
    // to sign.
    expect([shown, received]).toEqual([undefined, []]);
  });

  it("sends no request to the daemon when the user refuses", async () => {
    transaction = decoded([1000], [[600, FOREIGN]]);
    coins = [1000];
    const { result } = await sign(false);
    expect(result).toEqual(new Error("User rejected confirmation"));
    // Decoding and looking up coins and addresses come before the question and are not noted; what
    // must be absent is the request to sign.
    expect(received).toEqual([]);
  });
});

describe("creating a wallet", () => {
  it.each([
    { given: SEED, seed: SEED, cells: 33 },
    { given: SEED.slice(0, 32), seed: SEED.slice(0, 32), cells: 1 },
    // decoding stops at the first pair that is not hexadecimal: the rest is neither used nor shown
    { given: `${SEED.slice(0, 32)}xx${SEED}`, seed: SEED.slice(0, 32), cells: 1 },
  ])(
    "shows the wallet, and the seed that the daemon gets of $given, in $cells cells",
    async ({ given, seed, cells }) => {
      const bridge = startBridge();
      const shown = answerConfirmations(bridge, true);
      await bridge.wallet.createWallet(await openLoader(bridge), null, "secret", given);
      // Three texts come before the seed, and all that follow belong to it.
      const [_label, _colon, name, ...shownSeed] = shown[0].texts;
      // The second entry of `connection` is the wallet's name, as `openLoader` unpacks it.
      expect(name).toBe(daemon.connection[1]);
      expect(shownSeed).toHaveLength(cells);
      // A seed shown in one cell can be compared as it stands; for the one split over 33 cells,
      // only the number is checked.
      if (cells === 1) expect(shownSeed).toEqual([seed]);
      expect(received[0].request).toMatchObject({
        seed,
        privatePassphrase: hexOf("secret"),
        publicPassphrase: "",
      });
    },
  );

  it("asks about no seed that the wallet would not get, because it exists or is being created", async () => {
    const bridge = startBridge();
    const shown = answerConfirmations(bridge, true);
    const loader = await openLoader(bridge);
    // Not awaited yet, because the next call has to arrive while this one is still running.
    const first = bridge.wallet.createWallet(loader, null, "secret", SEED);
    await expect(bridge.wallet.createWatchingOnlyWallet(loader, "xpub")).rejects.toThrow("being created");
    await first;
    // The test's daemon only notes the request and creates no database, so an empty file at the
    // expected path plays the existing wallet.
    const database = getWalletDb(true, daemon.connection[1]);
    mkdirSync(dirname(database), { recursive: true });
    writeFileSync(database, "");
    // Runs even if an expectation fails. A file left behind would make later tests that create a
    // wallet of this name fail.
    onTestFinished(() => rmSync(database));
    await expect(bridge.wallet.createWallet(loader, null, "secret", SEED)).rejects.toThrow("already exists");
    // The only confirmation is that of the first creation: both others were refused before the
    // user saw a seed.
    expect(shown).toHaveLength(1);
  });

  it("creates nothing when the user refuses the seed", async () => {
    const bridge = startBridge();
    answerConfirmations(bridge, false);
    const creation = bridge.wallet.createWallet(await openLoader(bridge), null, "secret", SEED);
    await expect(creation).rejects.toThrow("User rejected confirmation");
    expect(received).toEqual([]);
  });
});

/**
 * Declared after the suites that use it, which works because their tests run only once the whole
 * module has been evaluated.
 */
const openLoader = ({ wallet }: ReturnType<typeof startBridge>) => {
  const [isTestNet, walletName, address, port, key, cert] = daemon.connection;
  return wallet.getLoader({ isTestNet, walletName, address, port, key, cert });
};

it("writes no secret to the log, whether the calls succeed or fail", async () => {
  // These answers make starting and connecting the node fail, so that the log of failed calls is
  // covered as well.
  const bridge = startBridge({
    "get-cli-options": { rpcCert: "/missing" },
    "start-daemon": () => new Error("no node"),
    "connect-daemon": () => new Error("no node"),
  });
  const { wallet } = bridge;
  answerConfirmations(bridge, true);
  const loader = await openLoader(bridge);
  const seedService = await daemon.open(wallet.getSeedService);
  const walletService = await daemon.open(wallet.getWalletService);
  const secret = "hunter2";
  const node = { rpc_user: "u", rpc_pass: secret, rpc_cert: "/missing", rpc_host: "h", rpc_port: "1" };
  const config = wallet.getWalletCfg(true, "test");
  // Written to the configuration directly, then read through the bridge's `config` for
  // `startWallet` below, so a stored password is covered besides those passed as arguments.
  getWalletCfg(true, "test").set("dexwallet_rpcpass", secret);
  // All the calls start here, without waiting for each other, and each that can carry a secret
  // gets `secret` or `SEED`.
  const calls = [
    wallet.createWallet(loader, secret, secret, SEED),
    wallet.openWallet(loader, secret),
    wallet.spvSync(loader, [], true, secret),
    wallet.rpcSync(loader, node, true, secret),
    wallet.generateSeed(seedService),
    wallet.decodeSeed(seedService, secret),
    wallet.unlockAccount(walletService, secret, 0),
    wallet.startDaemon({ rpcCreds: node }, true),
    wallet.connectDaemon({ rpcCreds: node }),
    wallet.startWallet("test", true, { rpcPass: config.get("dexwallet_rpcpass") }),
  ];
  // Waits for every call even if some reject; `Promise.all` would stop at the first failure, with
  // later log entries still to come.
  const outcomes = await Promise.allSettled(calls);
  // the page logs errors too
  const reports = outcomes.map((outcome) => (outcome.status === "rejected" ? errorReport(outcome.reason) : ""));
  const log = [...bridge.log(), ...reports].join("\n");
  // This and the next expectation show that errors do reach the log, since the search for secrets
  // below would also succeed on an empty one. An error text without a secret stays readable, while
  // that of decoding a seed is left out.
  expect(log).toContain("Open Wallet errored  3 INVALID_ARGUMENT: invalid passphrase:: wallet.Open");
  expect(log).toContain("Decode Seed errored  [error text omitted]");
  // `0102` and `aardvark` are from the generated seed, and `PRIVATE KEY` would appear in the
  // header of a key in PEM form.
  for (const word of [secret, SEED, "aardvark", "0102", "PRIVATE KEY"]) expect(log).not.toContain(word);
});

it("sends no passphrase with a synchronisation when none was given", async () => {
  const bridge = startBridge();
  const stream = await bridge.wallet.spvSync(await openLoader(bridge), undefined, false, "");
  // By the time the stream ends, the daemon has noted the request, so `received[0]` exists.
  await new Promise<void>((resolve) => stream.on("end", resolve));
  expect(received[0].request).toMatchObject({ spvConnect: [], privatePassphrase: "" });
});
