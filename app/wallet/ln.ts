/** The calls to the Lightning daemon, and the only module that converts its answers. */
import type { DescService } from "@bufbuild/protobuf";
import type { LNDaemonCredentials } from "#app/constants/channels.ts";
import type { LNInvoice } from "#app/constants/lightning.ts";
import { INVALID_NODE_ID } from "#app/constants/messages.ts";
import {
  INVOICE_STATUS_CANCELED,
  INVOICE_STATUS_EXPIRED,
  INVOICE_STATUS_OPEN,
  INVOICE_STATUS_SETTLED,
  MAINNET,
  TESTNET,
} from "#app/constants/quelmont.ts";
import { MAX_TAV_AMOUNT } from "#app/constants/tavrel.ts";
import { isValidAddress } from "#app/helpers/addresses.ts";
import { base64ToHex, hexToBytes, strHashToRaw } from "#app/helpers/byteActions.ts";
import {
  closeClient,
  mappedRequest,
  simpleRequest,
  startDuplexStream,
  startStream,
} from "#app/middleware/grpcClient.ts";
import { getServiceClient } from "#app/middleware/lightningDaemon.ts";
import { type PlainRecord, readPlain } from "#app/middleware/plainRecord.ts";
import { Autopilot } from "#proto/gen/autopilotrpc_pb.ts";
import { Invoices } from "#proto/gen/invoicesrpc_pb.ts";
import {
  AddressType,
  type InvoiceSchema,
  Invoice_InvoiceState as InvoiceState,
  Lightning,
  WalletUnlocker,
} from "#proto/gen/lnrpc_pb.ts";
import { WatchtowerClient } from "#proto/gen/wtclientrpc_pb.ts";
import type { Confirmations } from "./confirmation.ts";
import type { Credentials } from "./credentials.ts";
import type { ChosenFiles } from "./files.ts";
import type { MainProcess } from "./mainProcess.ts";
import { openStream, shimStreamedResponse } from "./streams.ts";
import type { LightningConnector, LnBridge } from "./surface/ln.ts";

/** The delay before sending a request on a new stream: the daemon would lose an earlier one. */
const PAYMENT_DELAY_MS = 200;

const statusOf = ({ state, creationDate, expiry }: PlainRecord<typeof InvoiceSchema>): LNInvoice["status"] => {
  // All times are in seconds, so the clock's milliseconds are divided by 1000. An invoice created
  // 3600 s ago with an expiry of 3500 s has expired for 100 s.
  const hasExpired = Date.now() / 1000 > creationDate + expiry;
  // Comes before the cases that look at the time: a paid invoice must not turn into an expired one
  // later. A state that none of the three lines names gives the empty status.
  if (state === InvoiceState.SETTLED) return INVOICE_STATUS_SETTLED;
  if (state === InvoiceState.CANCELED) return hasExpired ? INVOICE_STATUS_EXPIRED : INVOICE_STATUS_CANCELED;
  if (state === InvoiceState.OPEN) return hasExpired ? INVOICE_STATUS_EXPIRED : INVOICE_STATUS_OPEN;
  return "";
};

/** Returns undefined for an invoice that the daemon could not decode. */
export const formatInvoice = (invoice: PlainRecord<typeof InvoiceSchema>): LNInvoice | undefined =>
  invoice.paymentRequest.startsWith("[ERROR]")
    ? undefined
    : { ...invoice, status: statusOf(invoice), rHashHex: base64ToHex(invoice.rHash) };

/** Refuses text that is not hexadecimal: only the digits before the first wrong one would reach the daemon. */
const nodeKey = (hex: string): Uint8Array<ArrayBuffer> => {
  const bytes = hexToBytes(hex);
  // Each byte takes two digits. If "02zz" yields only the byte 2, then 2 differs from 4 and the
  // text is refused. An odd number of digits never matches either.
  if (2 * bytes.length !== hex.length) throw new Error(INVALID_NODE_ID);
  return bytes;
};

const { method } = Lightning;

/**
 * Connects only to the running daemon, with its own files: another process that received the macaroon could spend the
 * node's coins, and the page could have any other file sent instead of the macaroon.
 */
const connectors = (getCredentials: () => Promise<LNDaemonCredentials | null | undefined>) => {
  const connectorOf =
    (service: DescService): LightningConnector =>
    async (address, port, certPath, macaroonPath) => {
      // Asked anew for each connection, so the comparison is made with the daemon that runs now
      // and not with an earlier one.
      const running = await getCredentials();
      // Without a running daemon the first comparison fails and the others aren't evaluated. The
      // port may come as a number or as text, so both are compared as text. The macaroon may be
      // left out, as for the unlock service, but one that is given must be the daemon's own.
      const isSame =
        running?.address === address &&
        String(running.port) === String(port) &&
        running.certPath === certPath &&
        (!macaroonPath || running.macaroonPath === macaroonPath);
      if (!isSame) throw new Error("This is not the Lightning daemon that runs for the wallet");
      // The address served for the comparison only and isn't passed on.
      return getServiceClient(service)(port, certPath, macaroonPath);
    };
  return {
    getLightningClient: connectorOf(Lightning),
    getWalletUnlockerClient: connectorOf(WalletUnlocker),
    getWatchtowerClient: connectorOf(WatchtowerClient),
    getLNInvoiceClient: connectorOf(Invoices),
    getLNAutopilotClient: connectorOf(Autopilot),
  };
};

/**
 * Connectors resolve with a key, and the other calls name their client by it. Calls that spend
 * coins wait for the user's confirmation before they send the request, so a rejected confirmation
 * ends them without a payment. Backups go through `files`, which accepts only paths that the user
 * chose.
 */
export const lnCalls = (
  { invocable }: Pick<MainProcess, "invocable">,
  { sendLNPayment, signTx }: Pick<Confirmations, "sendLNPayment" | "signTx">,
  files: ChosenFiles,
  { identity }: Pick<Credentials, "identity">,
): LnBridge => ({
  ...connectors(invocable("zerira-creds")),
  closeClients: (keys) => keys.forEach(closeClient),

  startZerira: invocable("start-zerira"),
  stopZerira: invocable("stop-zerira"),
  zeriraCreds: invocable("zerira-creds"),
  removeZerira: invocable("ln-remove-dir"),
  scbInfo: invocable("ln-scb-info"),

  // The page holds `walletKeyCert` only in the form that `identity.reveal` takes; the daemon gets
  // the revealed value.
  unlockWallet: (key, passphrase, walletKeyCert) =>
    simpleRequest(key, WalletUnlocker.method.unlockWallet, {
      walletPassword: Buffer.from(passphrase),
      tavwClientKeyCert: identity.reveal(walletKeyCert),
    }),
  getInfo: (key) => simpleRequest(key, method.getInfo, {}),
  getWalletBalance: (key) => simpleRequest(key, method.walletBalance, {}),
  getTransactions: async (key, startHeight, endHeight) => {
    const { transactionsList } = await simpleRequest(key, method.getTransactions, { startHeight, endHeight });
    // Leaves out the raw transaction and keeps all other fields.
    return transactionsList.map(({ rawTxHex: _, ...transaction }) => transaction);
  },
  newAddress: (key) =>
    mappedRequest(key, method.newAddress, { type: AddressType.PUBKEY_HASH }, ({ address }) => address),
  sendCoins: async (key, addr, atoms) => {
    // any other text would appear in the question like words of the application
    if ([MAINNET, TESTNET].every((network) => isValidAddress(addr, network))) throw new Error("This is not an address");
    // The address is checked before this question and the coins are sent after it. The amount and
    // the address are the same values in both, so the user agrees to exactly what is requested.
    await signTx(atoms, [{ address: addr, amount: atoms }], false);
    return simpleRequest(key, method.sendCoins, { addr, amount: BigInt(atoms) });
  },

  connectPeer: (key, pubkey, host) => simpleRequest(key, method.connectPeer, { addr: { pubkey, host } }),
  getChannelBalance: (key) => simpleRequest(key, method.channelBalance, {}),
  listChannels: async (key) => ({ channels: (await simpleRequest(key, method.listChannels, {})).channelsList }),
  listPendingChannels: async (key) => {
    // A single answer holds the four lists; they are renamed to what the page expects.
    const lists = await simpleRequest(key, method.pendingChannels, {});
    return {
      totalLimboBalance: lists.totalLimboBalance,
      pendingOpenChannels: lists.pendingOpenChannelsList,
      pendingClosingChannels: lists.pendingClosingChannelsList,
      pendingForceClosingChannels: lists.pendingForceClosingChannelsList,
      waitingCloseChannels: lists.waitingCloseChannelsList,
    };
  },
  listClosedChannels: async (key) => ({ channels: (await simpleRequest(key, method.closedChannels, {})).channelsList }),
  subscribeChannelEvents: (key) => openStream(key, method.subscribeChannelEvents, {}),
  // The daemon is asked for its network only if coins are to be pushed; an ordinary channel needs
  // no extra request.
  openChannel: async (key, pubkey, localAtoms, pushAtoms) => {
    // pushed coins are a gift that the user never confirms; the daemon is asked because the page could change the
    // network in the configuration
    if (pushAtoms && !(await simpleRequest(key, method.getInfo, {})).testnet) {
      throw new Error("Coins can be pushed to the other side on the test network only");
    }
    // `nodeKey` throws before the stream is opened, so a malformed key reaches the daemon in no
    // form. `BigInt` can't convert undefined, hence the 0 when nothing is pushed.
    return openStream(key, method.openChannel, {
      nodePubkey: nodeKey(pubkey),
      localFundingAmount: BigInt(localAtoms),
      pushAtoms: BigInt(pushAtoms || 0),
    });
  },
  closeChannel: (key, fundingTxid, outputIndex, force) =>
    openStream(key, method.closeChannel, {
      channelPoint: { fundingTxidBytes: strHashToRaw(fundingTxid), outputIndex },
      force,
    }),

  addInvoice: (key, memo, atoms) => simpleRequest(key, method.addInvoice, { memo, value: BigInt(atoms) }),
  // The page knows the hash in base64, as the invoices carry it: "AP8=" becomes "00ff" and then
  // the bytes 0 and 255.
  cancelInvoice: (key, paymentHash) =>
    simpleRequest(key, Invoices.method.cancelInvoice, { paymentHash: hexToBytes(base64ToHex(paymentHash)) }),
  listInvoices: async (key, reversed) => {
    const { invoicesList, ...offsets } = await simpleRequest(key, method.listInvoices, { reversed });
    // `flatMap` converts and filters in one pass: an invoice that can't be formatted becomes an
    // empty list and vanishes.
    const invoices = invoicesList.flatMap((invoice) => formatInvoice(invoice) ?? []);
    // The remaining fields of the answer are passed on unchanged. `reverse` works in place, but on
    // the new list that `flatMap` made.
    return { ...offsets, invoices: reversed ? invoices.reverse() : invoices };
  },
  subscribeToInvoices: (key) =>
    shimStreamedResponse(startStream(key, method.subscribeInvoices, {}, readPlain), formatInvoice),
  decodePayReq: (key, payReq) => simpleRequest(key, method.decodePayReq, { payReq }),
  // The daemon decodes the request first, so the user confirms the daemon's reading of it and not
  // what the page says. Then come the amount, the estimated fee and the question, and the stream
  // is opened last: until then, any failure leaves nothing to undo.
  sendPayment: async (key, paymentRequest, chosenAtoms) => {
    const decoded = await simpleRequest(key, method.decodePayReq, { payReq: paymentRequest });
    const { numAtoms, paymentHash, description, destination } = decoded;
    // An amount in the request takes precedence. If it names 500 and the page gives 900, 500 is
    // paid; if it names none, 900 is. With neither, `Number(undefined)` is NaN, which the next
    // line refuses along with fractions, negative amounts and those above the maximum.
    const atoms = numAtoms || Number(chosenAtoms);
    if (!Number.isSafeInteger(atoms) || atoms <= 0 || atoms > MAX_TAV_AMOUNT) {
      throw new Error("The payment request names no amount, and none was given");
    }
    // a node without public channels can't be found, and may still be paid
    const routes = await simpleRequest(key, method.queryRoutes, { pubKey: destination, amt: BigInt(atoms) }).catch(
      () => undefined,
    );
    // Undefined if the query failed or found no route. The question is asked all the same, without
    // a fee.
    const fee = routes?.routesList[0]?.totalFees;
    await sendLNPayment({ paymentRequest, atoms, fee, paymentHash, description, destination });

    const stream = startDuplexStream(key, method.sendPayment);
    // The amount is sent only when the request names none. Otherwise `false` is spread, which adds
    // no field.
    const message = { paymentRequest, ...(numAtoms === 0 && { amt: BigInt(atoms) }) };
    // Writes to the stream itself, because `write` of the returned object does nothing.
    const timer = setTimeout(() => stream.write(message), PAYMENT_DELAY_MS);
    // cancelling the stream before the request is sent prevents the payment
    stream.on("error", () => clearTimeout(timer));
    // the daemon would pay each further request that the page wrote, and the user has confirmed only this one
    return { ...shimStreamedResponse(stream), write: () => undefined };
  },
  // The list is turned round, so the daemon's last payment comes first.
  listPayments: async (key, withUnfinished = false) =>
    (await simpleRequest(key, method.listPayments, { includeIncomplete: withUnfinished })).paymentsList.reverse(),

  getNetworkInfo: (key) => simpleRequest(key, method.getNetworkInfo, {}),
  getNodeInfo: (key, pubKey) => simpleRequest(key, method.getNodeInfo, { pubKey, includeChannels: true }),
  getRoutes: (key, pubKey, atoms) => simpleRequest(key, method.queryRoutes, { pubKey, amt: BigInt(atoms) }),
  describeGraph: async (key) => ({ nodeList: (await simpleRequest(key, method.describeGraph, {})).nodesList }),

  getAutopilotStatus: (key) => simpleRequest(key, Autopilot.method.status, {}),
  modifyAutopilotStatus: (key, enable) => simpleRequest(key, Autopilot.method.modifyStatus, { enable }),
  // `async` although nothing is awaited: an error that `nodeKey` throws then rejects the promise,
  // like a failed request. The same holds for `removeTower`, and for reading the file of a backup
  // below.
  addTower: async (key, pubkey, address) =>
    simpleRequest(key, WatchtowerClient.method.addTower, { pubkey: nodeKey(pubkey), address }),
  listWatchtowers: async (key) => {
    const { towersList } = await simpleRequest(key, WatchtowerClient.method.listTowers, {});
    // The key arrives in base64, while `removeTower` takes it in hexadecimal, so both forms are
    // returned.
    return towersList.map((tower) => ({ ...tower, pubkeyHex: base64ToHex(tower.pubkey) }));
  },
  removeTower: async (key, pubkey) =>
    simpleRequest(key, WatchtowerClient.method.removeTower, { pubkey: nodeKey(pubkey) }),

  exportBackup: async (key, path) => {
    // The backup is fetched before the file is opened, so a failed request never touches the file.
    // An answer without a backup gives an empty list of bytes.
    const bytes = await mappedRequest(key, method.exportAllChannelBackups, {}, ({ multiChanBackup }) =>
      Uint8Array.from(multiChanBackup?.multiChanBackup ?? []),
    );
    const file = files.openWritable(path);
    files.writeSync(file, bytes);
    // The bytes are only collected until here; closing puts them in place of the file. Without
    // this call nothing would be written.
    files.closeSync(file);
  },
  verifyBackup: async (key, path) => {
    // The name occurs on two levels: the request's field holds a message whose own field has the
    // same name and contains the bytes. `restoreBackup` passes the bytes directly in the request's
    // field.
    const multiChanBackup = { multiChanBackup: new Uint8Array(files.readFileSync(path)) };
    return simpleRequest(key, method.verifyChanBackup, { multiChanBackup });
  },
  restoreBackup: async (key, path) =>
    simpleRequest(key, method.restoreChannelBackups, { multiChanBackup: new Uint8Array(files.readFileSync(path)) }),
});
