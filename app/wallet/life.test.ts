/** Creates, uses and restores a wallet through the bridge's calls, with the simulated wallet daemon. */
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, it } from "vitest";
import { getWalletPath } from "#app/config/paths.ts";
import type {
  StreamedResponse,
  SyncNotification,
  TransactionNotification,
  TransactionRecord,
} from "#app/constants/records.ts";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import { type Control, controlNetwork } from "#simnet/control/client.ts";
import { startDaemon } from "#simnet/vavidurid/services/daemon.ts";
import { answerConfirmations, startBridge, useTemporaryHome } from "#test/bridge/testBridge.ts";
import { eventually } from "#test/eventually.ts";

const PASSPHRASE = "hunter2";

let restoreHome: () => void;
let control: Control;
let directory: string;
/**
 * What must be stopped after a test, in the order in which it was started.
 */
const ends: (() => unknown)[] = [];

beforeEach(async () => {
  // The home must be replaced first, because the network's directory is derived from it in the
  // next line.
  restoreHome = useTemporaryHome();
  directory = join(process.env.HOME!, "simnet");
  control = await controlNetwork({ directory });
  // The tests call `control.mine` wherever they need a block, and compare exact heights and
  // balances afterwards. Blocks that came by themselves would upset these comparisons.
  await control.change({ blockSeconds: 0 });
});
afterEach(async () => {
  // `splice(0)` also empties the list, so the next test doesn't stop these daemons again. The
  // latest is stopped first, one after the other, while the network and the home directory that
  // they use still exist.
  for (const end of ends.splice(0).reverse()) await end();
  control.leave();
  restoreHome();
});

/** Starts a wallet's daemon like the main process, and opens the services that need no open wallet. */
const startWallet = async (walletName: string) => {
  // Each wallet gets a bridge of its own, as if the application had been started anew. Its
  // questions are answered with yes, and `shown` collects them for the tests that check their
  // texts.
  const bridge = startBridge();
  const { wallet } = bridge;
  const shown = answerConfirmations(bridge, true);
  const options = {
    appdata: getWalletPath(true, walletName),
    testnet: true,
    gapLimit: 20,
    grpcListen: "127.0.0.1:0",
    issueClientCert: true,
  };
  // With port 0 the system picks a free port, so the address is known only once the daemon runs,
  // and is read from the daemon below.
  const daemon = await startDaemon(options, directory);
  // The first test also stops its daemon by itself, so `stop` may run twice for the same daemon
  // and has to bear that.
  ends.push(() => daemon.stop());
  const [address, port] = daemon.address.split(":");
  const pem = new TextEncoder().encode(daemon.clientCertificate);
  // Each service has a connector with the same parameters, so the type of one stands for them all.
  // The PEM text is given both as key and as certificate.
  const open = (connector: typeof wallet.getWalletService) => connector(true, walletName, address, port, pem, pem);
  const loader = await wallet.getLoader({ isTestNet: true, walletName, address, port, key: pem, cert: pem });
  return { wallet, open, loader, shown, stop: () => daemon.stop() };
};

/** Resolves with what `pick` finds in the stream's messages. */
const next = <Data, Found>(stream: StreamedResponse<Data>, pick: (data: Data) => Found | undefined | false) =>
  new Promise<Found>((resolve, reject) => {
    // A promise settles only once, so the listeners can stay on the stream: later messages and
    // errors change nothing. The test must call `next` before it causes the event, or the message
    // may have passed already.
    stream.on("error", (error) => reject(new Error(String(error))));
    stream.on("data", (data) => {
      const found = pick(data);
      // A falsy result means that the message wasn't the wanted one, so `pick` can't be used to
      // find 0 or an empty string.
      if (found) resolve(found);
    });
  });

/**
 * Compares with 0 explicitly: a test for a falsy value would also accept a message that lacks the
 * field.
 */
const isSynced = ({ notificationType }: SyncNotification) => notificationType === 0;

/** Opens a synchronised wallet with mined coins, and unlocks its first account. */
const startFunded = async () => {
  const started = await startWallet("funded");
  const { wallet, open, loader } = started;
  // The seed is fixed: 32 repetitions of "07" are 64 hexadecimal digits, thus 32 bytes.
  await wallet.createWallet(loader, null, PASSPHRASE, "07".repeat(32));
  await next(await wallet.spvSync(loader, [], false), isSynced);
  const service = await open(wallet.getWalletService);
  const { address } = await wallet.getNextAddress(service, 0);
  await control.pay(address, 5000 * UNIT_DIVISOR);
  // The payment must be in a block before the tests spend it, as they ask for coins with at least
  // one confirmation.
  await control.mine(2);
  await wallet.setAccountPassphrase(service, 0, null, PASSPHRASE, PASSPHRASE);
  // The calls that buy tickets and sign messages take no passphrase, so the account has to be
  // unlocked beforehand.
  await wallet.unlockAccount(service, PASSPHRASE, 0);
  return { ...started, service, address };
};

// One wallet passes through three stages. It is used and closed under the name "first", opened
// again by a new daemon from the same directory, and finally restored as "second" from nothing but
// its seed. The balance taken before closing is the measure for both later stages.
it("creates, funds, spends, closes, opens and restores a wallet", async () => {
  const first = await startWallet("first");
  const { wallet, open, loader } = first;
  const { versionString } = await wallet.getVersionResponse(await open(wallet.getVersionService));
  expect(versionString).toBe("10.0.0");
  const { seedBytes } = await wallet.generateSeed(await open(wallet.getSeedService));
  await wallet.createWallet(loader, null, PASSPHRASE, seedBytes);
  const sync = await wallet.spvSync(loader, [], false);
  await next(sync, isSynced);

  const service = await open(wallet.getWalletService);
  const decoder = await open(wallet.getDecodeMessageService);
  const notifications = await wallet.transactionNotifications(service);
  const { address } = await wallet.getNextAddress(service, 0);
  await expect(wallet.validateAddress(service, address)).resolves.toMatchObject({ isMine: true, accountNumber: 0 });

  // The listener is attached before the payment is made; after it, the notification could already
  // be gone.
  const heard = next(notifications, ({ unminedTransactions }) => unminedTransactions[0]);
  const paid = await control.pay(address, 5 * UNIT_DIVISOR);
  // A transaction that is in no block yet has the height -1.
  expect(await heard).toMatchObject({ txHash: paid, amount: 5 * UNIT_DIVISOR, direction: "received", height: -1 });

  // The promise above is settled by now, so the same stream can be watched for the next event
  // without disturbing it.
  const attached = next(notifications, ({ attachedBlocks }: TransactionNotification) => attachedBlocks[0]);
  const height = await control.mine(1);
  expect(await attached).toMatchObject({ height, transactions: expect.arrayContaining([expect.anything()]) });
  // The range includes the block just mined. The payment was the only transaction so far, so none
  // may be left among the unmined ones.
  const { mined, unmined } = await wallet.getTransactions(service, 1, height);
  const received = mined.find(({ txHash }) => txHash === paid);
  expect(unmined).toEqual([]);
  expect(received).toMatchObject({ height, isMix: false, creditAddresses: [address] });

  // the confirmation must show what the transaction spends
  const foreign = TestNetParams.TreasuryAddress;
  const constructed = await wallet.constructTransaction(service, 0, 1, [
    { destination: foreign, amount: UNIT_DIVISOR },
  ]);
  // The inputs minus all outputs, including the change that returns to the wallet: what remains is
  // the fee.
  const fee = constructed.totalPreviousOutputAmount - constructed.totalOutputAmount;
  // an account has no passphrase of its own until one is set
  await wallet.setAccountPassphrase(service, 0, null, "account", PASSPHRASE);
  // From now on the account answers to its own passphrase only; the wallet's is refused. The error
  // is compared as text, which works whether or not it is an `Error`.
  await expect(wallet.unlockAccount(service, PASSPHRASE, 0)).rejects.toSatisfy((error) =>
    String(error).includes("invalid passphrase"),
  );
  await wallet.unlockAccount(service, "account", 0);
  // Signing raises the question that the next lines read as the last one shown. It must name the
  // receiver and the amount together with the fee: one coin and a fee of a hundredth of a coin
  // give "1.01 TAV".
  const { transaction } = await wallet.signTransaction(service, decoder, constructed.unsignedTransaction);
  expect(first.shown.at(-1)?.texts).toContain(`${foreign}: `);
  expect(first.shown.at(-1)?.texts).toContain(`${(UNIT_DIVISOR + fee) / UNIT_DIVISOR} TAV`);
  // Again the listener comes before the action. The fee in the notification must equal the one
  // computed from the constructed transaction.
  const published = next(notifications, ({ unminedTransactions }) => unminedTransactions[0]);
  const { transactionHash } = await wallet.publishTransaction(service, transaction);
  expect(await published).toMatchObject({ txHash: transactionHash, direction: "sent", fee });
  // Decodes the transaction without the daemon's decoder that was passed for signing.
  const decoded = await wallet.decodeTransactionLocal(transaction, TestNetParams);
  expect(decoded.outputs.map(({ decodedScript }) => decodedScript.address)).toContain(foreign);

  await wallet.changePassphrase(service, PASSPHRASE, "new", true);
  // Creating an account with the new passphrase proves that the change took effect. The first
  // account has the number 0, so this one gets 1.
  await expect(wallet.getNextAccount(service, "new", "savings")).resolves.toEqual({ accountNumber: 1 });
  // The spending must be in a block before the balance is taken, since a wallet restored from its
  // seed has to arrive at the same figures from the chain.
  await control.mine(1);
  const balance = await wallet.getBalance(service, 0, 1);
  await wallet.closeWallet(loader);
  await first.stop();

  // The same name gives the same directory, so the new daemon finds the wallet that the stopped
  // one left there.
  const again = await startWallet("first");
  await expect(again.wallet.openWallet(again.loader, "")).resolves.toEqual({ watchingOnly: false });
  await next(await again.wallet.spvSync(again.loader, [], false), isSynced);
  const reopened = await again.open(again.wallet.getWalletService);
  await expect(again.wallet.getBalance(reopened, 0, 1)).resolves.toEqual(balance);
  // The account's passphrase has survived both the change of the wallet's passphrase and the
  // restart.
  await expect(again.wallet.unlockAccount(reopened, "account", 0)).resolves.toBe(true);

  // Another name gives another directory. Only the seed connects this wallet with the first one.
  const second = await startWallet("second");
  await second.wallet.createWallet(second.loader, null, PASSPHRASE, seedBytes);
  // The passphrase is the one given to this new wallet two lines above; the later change to "new"
  // concerned the first wallet only.
  await next(await second.wallet.spvSync(second.loader, [], true, PASSPHRASE), isSynced);
  const restored = await second.open(second.wallet.getWalletService);
  await expect(second.wallet.getBalance(restored, 0, 1)).resolves.toEqual(balance);
});

it("buys tickets, follows them and votes", async () => {
  const { wallet, open, service } = await startFunded();
  const vsp = { host: "vsp.example.org", pubkey: "key" };
  const { ticketHashes } = await wallet.purchaseTickets(service, { value: 0 }, 2, true, vsp, {});
  expect(ticketHashes).toHaveLength(2);
  await expect(wallet.getTicket(service, strHashToRaw(ticketHashes[0]))).resolves.toMatchObject({
    status: "unmined",
    block: null,
    ticket: { txHash: ticketHashes[0], hash: ticketHashes[0], txType: "ticket", vspHost: "https://vsp.example.org" },
    spender: { txHash: null },
  });
  const height = await control.mine(1);
  const tickets = await wallet.getTickets(service, 1, height);
  // Both sides are sorted, because the order in which the tickets are listed isn't part of what is
  // tested. The same holds for the two comparisons below.
  expect(tickets.map(({ status, ticket }) => [status, ticket.txHash]).sort()).toEqual(
    ticketHashes.map((hash) => ["immature", hash]).sort(),
  );
  const [{ host, tickets: tracked }] = await wallet.getVSPTrackedTickets(service);
  expect(host).toBe("https://vsp.example.org");
  expect(tracked.map(({ ticketHash }) => ticketHash).sort()).toEqual([...ticketHashes].sort());
  const { ticketAddresses } = await wallet.committedTickets(service, ticketHashes.map(strHashToRaw));
  expect(ticketAddresses.map(({ ticket }) => ticket).sort()).toEqual([...ticketHashes].sort());

  const voting = await open(wallet.getVotingService);
  const { agendasList } = await wallet.getAgendas(await open(wallet.getAgendaService));
  const [agenda] = agendasList;
  // The vote must be something other than abstaining, so that a stored vote can be told from none.
  const choice = agenda.choicesList.find(({ isAbstain }) => !isAbstain)!;
  await wallet.setAgendaVote(voting, agenda.id, choice.id);
  const { choicesList } = await wallet.getVoteChoices(voting);
  // The daemon may list other agendas and further fields, so only the entry for this agenda is
  // compared, and only by its two ids.
  expect(choicesList).toContainEqual(expect.objectContaining({ agendaId: agenda.id, choiceId: choice.id }));

  const [key] = TestNetParams.CvKeys;
  await wallet.setTreasuryPolicy(voting, key, "yes");
  // The list must hold exactly this one policy, while the list for single spendings below may
  // contain others.
  await expect(wallet.getTreasuryPolicies(voting)).resolves.toEqual({ policiesList: [{ key, policy: "yes" }] });
  // "ab" and 62 zeros are 64 digits, the length of a transaction's hash. The value reads
  // differently backwards, so bytes returned in the wrong order would be noticed.
  const spend = `ab${"0".repeat(62)}`;
  await wallet.setTSpendPolicy(voting, spend, "no");
  const { policiesList } = await wallet.getTSpendPolicies(voting);
  expect(policiesList).toContainEqual({ hash: spend, policy: "no" });
});

it("signs messages, lists coins, and sends all of them", async () => {
  const { wallet, open, service, address } = await startFunded();
  const { signature } = await wallet.signMessage(service, address, "hello");
  const verifier = await open(wallet.getMessageVerificationService);
  // Signing returns hexadecimal text, whereas verifying takes base64.
  const base64 = Buffer.from(signature, "hex").toString("base64");
  await expect(wallet.verifyMessage(verifier, address, "hello", base64)).resolves.toEqual({ valid: true });
  await expect(wallet.verifyMessage(verifier, address, "hullo", base64)).resolves.toEqual({ valid: false });
  // The second address doesn't belong to the wallet. Its failure must appear in its own reply, and
  // not reject the whole call or spoil the first signature, which has to equal the one made singly
  // above.
  const { replies } = await wallet.signMessages(service, [
    { address, message: "hello" },
    { address: TestNetParams.TreasuryAddress, message: "hello" },
  ]);
  expect(replies).toEqual([
    { signature, error: "" },
    { signature: "", error: expect.stringMatching(/./) },
  ]);

  // `streamHistory` must return the same records as the bridge's calls
  const listed = await wallet.getTransactions(service, 1, 1000);
  const built = { mined: [] as TransactionRecord[], unmined: [] as TransactionRecord[] };
  // The records arrive in portions and are appended as they come. The comparison below covers
  // their order too, so the portions must follow each other as in the complete list.
  await streamHistory(wallet, service, 1, 1000, 0, (mined, unmined) => {
    built.mined.push(...mined);
    built.unmined.push(...unmined);
  });
  // Two empty lists would be equal as well and would prove nothing.
  expect(built.mined.length).toBeGreaterThan(0);
  expect(built).toEqual(listed);

  const coins: number[] = [];
  await wallet.listUnspentOutputs(service, 0, ({ amount }) => coins.push(amount));
  const { spendable } = await wallet.getBalance(service, 0, 1);
  // The listed coins and the balance come from different calls and must agree to the last atom.
  expect(coins.reduce((sum, amount) => sum + amount, 0)).toBe(spendable);
  // Sending everything uses all spendable coins as inputs. `totalAmount` is what the outputs
  // receive, thus the amount after the fee.
  const all = await wallet.constructSendAllTransaction(service, 0, 1, [{ data: { destination: address } }]);
  expect(all).toMatchObject({ totalPreviousOutputAmount: spendable, totalAmount: all.totalOutputAmount });
  // A single atom more than the wallet has is the smallest amount that must fail.
  const tooMuch = wallet.constructTransaction(service, 0, 1, [{ destination: address, amount: spendable + 1 }]);
  // An index above 0 demands that some text stands before the daemon's message, so the bare
  // message wouldn't do.
  await expect(tooMuch).rejects.toSatisfy((error) => String(error).indexOf("insufficient balance") > 0);
});

it("informs a page that subscribed late that the wallet has synchronised", async () => {
  const { wallet, loader } = await startWallet("quick");
  await wallet.createWallet(loader, null, PASSPHRASE, "07".repeat(32));
  const sync = await wallet.spvSync(loader, [], false);
  // Leaves the wallet a second to synchronise while nobody listens to the stream.
  await pause(1000);
  const heard: SyncNotification[] = [];
  sync.on("data", (notification) => heard.push(notification));
  await eventually(() => expect(heard.some(isSynced)).toBe(true));
  // The earlier messages must be delivered too, and not just the last one: the first that is heard
  // still reports the single peer.
  expect(heard[0]).toMatchObject({ peerInformation: { peerCount: 1 } });
});
