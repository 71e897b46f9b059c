/**
 * What the page may pass to each function of the bridge. The page is not trusted: a list in place of a text, for example,
 * could pass one check as a list and the next one as a text. `checkCalls` in `pageArguments.ts` refuses everything
 * else, and passes on copies, so that nothing changes after its check.
 *
 * The compiler compares this table with the bridge's types: a missing function is an error, and so is a check that would
 * refuse what the types allow.
 */
import * as v from "valibot";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { MAX_GAP_LIMIT } from "#app/constants/config.ts";
import type { BlockDescription, ProposalWalletVote, TransactionDetails } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import type { GlobalConfigView } from "./surface/configuration.ts";
import type { Bridge } from "./surface.ts";

// biome-ignore lint/suspicious/noExplicitAny: stands for every function
type AnyFunction = (...args: any[]) => any;

/**
 * Describes a whole argument list by position. A missing argument is checked as undefined, so it
 * passes only where the schema allows that; surplus arguments are dropped, not refused. With
 * takes(text, optional(flag)), the list ["a"] becomes ["a", undefined] and ["a", true, 5] becomes
 * ["a", true]. The const parameter keeps the type of each position, which the comparison at the
 * end of the file needs.
 */
const takes = <const Schemas extends v.TupleItems>(...schemas: Schemas) => v.tuple(schemas);
/**
 * Arguments given to such a function are dropped, and the call goes ahead without them.
 */
const nothing = takes();

const text = v.string();
/**
 * Also serves as a whole argument list: joinPaths takes however many texts it gets, none included,
 * which a tuple could not express.
 */
const texts = v.array(text);
/**
 * v.number already refuses NaN, and v.finite refuses the infinities. Negative numbers and
 * fractions pass.
 */
const number = v.pipe(v.number(), v.finite());
const flag = v.boolean();
/**
 * The copy has a buffer of its own, so the page's later writes to its array do not reach the call.
 * A subclass such as Buffer comes out as a plain Uint8Array.
 */
const bytes = v.pipe(
  v.instance(Uint8Array) as v.GenericSchema<Uint8Array>,
  v.transform((given) => new Uint8Array(given)),
);
const textOrBytes = v.union([text, bytes]);
/**
 * For ports and output amounts. The value keeps the form it came in: "9109" stays a text and is
 * not converted.
 */
const textOrNumber = v.union([text, number]);
/**
 * A function cannot be copied, so the page's own one is passed on. Only its being a function is
 * checked, not what it takes or returns. The cast by way of unknown gives it a type that fits
 * every listener in the bridge.
 */
const callback = v.function() as v.GenericSchema<unknown> as v.GenericSchema<AnyFunction>;
/**
 * Builds a new object from the listed keys alone; other keys are left out without an error, so a
 * new option reaches its function only once it is listed here.
 */
const record = v.object;
const list = v.array;
/**
 * The next three differ in what may stand for "no value": optional takes undefined, nullable takes
 * null, nullish takes both. In a record, a key with optional or nullish may also be absent,
 * whereas one with nullable must be there.
 */
const optional = v.optional;
const nullable = v.nullable;
const nullish = v.nullish;

/** Data of any form, but without functions: for what is only stored, or only used in a calculation. */
const data = <Form>() =>
  v.pipe(
    v.unknown() as v.GenericSchema<Form>,
    v.rawTransform<Form, Form>(({ dataset, addIssue, NEVER }) => {
      // The clone reads each getter once and stores its result, and it throws on a function at any
      // depth. The form is not compared with the type parameter, which is a claim for the compiler
      // alone.
      try {
        return structuredClone(dataset.value);
      } catch {
        // Turns the exception of the clone into an ordinary issue, so that such an argument is
        // refused like a wrong one anywhere else. NEVER then ends the transformation without a
        // result.
        addIssue({ expected: "data" });
        return NEVER;
      }
    }),
  );

/** The key of a daemon's client. */
const client = text;
const onlyClient = takes(client);
/**
 * Tells the reader the role of a position; the check is that of number. Account 0 is a value like
 * others, not a missing one.
 */
const account = number;
/**
 * Has no lower limit, unlike atoms, which takes whole numbers from 0 up to the largest exact
 * integer and so refuses 1.5 and -1.
 */
const height = number;
/** An amount that the user confirms. */
const atoms = v.pipe(v.number(), v.safeInteger(), v.minValue(0));
/**
 * Bytes are copied, as in bytes above, so a caller that overwrites its own array afterwards does
 * not clear this copy. Certificates and keys in getLoader have the same two forms and use this
 * check too.
 */
const passphrase = textOrBytes;
const testnet = flag;
const walletName = text;
/** Resolving a far longer one would keep the main process busy for minutes. */
const path = v.pipe(text, v.maxLength(4096));

/**
 * All five texts are required, though each may be empty. For startDaemon and connectDaemon the
 * whole record may be missing but no single field; startZerira wraps it in v.partial, where each
 * field may be missing.
 */
const nodeCredentials = record({ rpc_user: text, rpc_pass: text, rpc_cert: text, rpc_host: text, rpc_port: text });
/**
 * Plain entries rather than a record, because purchaseTickets uses them alone and
 * startTicketAutoBuyer merges them with its own. Each may be missing independently; that they
 * belong together is not checked.
 */
const mixing = { mixedAccount: nullish(account), changeAccount: nullish(account), mixedAcctBranch: nullish(number) };
/**
 * The two texts have the same check, and so have the two accounts, so a swapped pair passes here.
 * The order has to be right at the caller.
 */
const ofVSP = takes(client, text, text, account, account);
const listener = takes(callback);

/**
 * Takes the names that Node knows, in upper or lower case, such as utf8 or hex, and refuses an
 * empty text. The typeof test comes first because isEncoding is declared for texts, while the
 * given value may be anything.
 */
const encoding = v.custom<BufferEncoding>((given) => typeof given === "string" && Buffer.isEncoding(given));
/**
 * The options may be omitted. An unknown word in properties refuses the whole call, whereas an
 * unknown key beside properties and filters is just left out. The word openDirectory has a further
 * effect in application.ts: the chosen path is then registered for nodeData instead of read.
 */
const dialog = takes(
  optional(
    record({
      properties: optional(
        list(v.picklist(["openFile", "openDirectory", "multiSelections", "showHiddenFiles", "createDirectory"])),
      ),
      filters: optional(list(record({ name: text, extensions: texts }))),
    }),
  ),
);

/**
 * Three independent switches; an absent one stays absent instead of becoming false.
 */
const logOptions = record({
  noArguments: optional(flag),
  noResponseData: optional(flag),
  noErrorText: optional(flag),
});
/**
 * The callback is the function to be logged, followed by a text and the switches. withLog and its
 * variants share this list.
 */
const loggedCall = takes(callback, text, optional(logOptions));

/**
 * The same kinds of value, in the same order, as getLoader takes by name. A change to one usually
 * concerns the other.
 */
const walletConnection = takes(testnet, walletName, text, textOrNumber, passphrase, passphrase);
/**
 * Takes paths, with their length limit, where walletConnection takes contents. The last one may be
 * null or left out.
 */
const lightningConnection = takes(text, textOrNumber, path, nullish(path));

/**
 * The name is part of the check: records below use it as a shorthand key, so renaming this
 * constant, or token, would rename the property that the page has to pass.
 */
const cvURL = text;
const token = text;
/**
 * One record instead of two arguments; further properties that the page adds to it are left out.
 */
const ofProposal = takes(record({ cvURL, token }));
/**
 * Used twice, as the civara object and spread into wallet, so a change here applies to both. In
 * castBallot every vote needs all four texts, and one bad vote refuses the entire call. The first
 * argument of saveCvVote is data: it is copied, but its form is not checked.
 */
const proposals = {
  getProposalsBatch: takes(record({ cvURL, requests: list(record({ token, filenames: texts })) })),
  getProposalsVoteSummaryBatch: takes(record({ cvURL, tokens: texts })),
  getProposalDetails: ofProposal,
  getProposalVoteDetails: ofProposal,
  getWalletBallot: takes(client, record({ cvURL, token, isVoteActive: flag })),
  getProposalVoteResults: ofProposal,
  getVotesInventory: takes(record({ cvURL })),
  castBallot: takes(record({ cvURL, votes: list(record({ token, ticket: text, votebit: text, signature: text })) })),
  parseProposal: takes(text),
  setCivaraPath: nothing,
  getEligibleTickets: takes(token),
  saveEligibleTickets: takes(token, record({ eligibleTickets: texts })),
  saveCvVote: takes(data<ProposalWalletVote>(), token, testnet, walletName),
  getProposalWalletVote: takes(token, testnet, walletName),
  removeCachedProposals: takes(texts),
};

/**
 * One schema per function, for its whole argument list, grouped as the bridge is. To follow one
 * call: openChannel with a client, a text, 20000 and null passes, since the last amount is
 * nullish; with 0.5 as the first amount it is refused, since atoms wants whole numbers. The table
 * is checked with satisfies instead of a type annotation, because an annotation would widen each
 * schema's input to unknown, and the search for too strict checks could then find nothing.
 */
export const pageArguments = {
  fs: {
    confirmPath: takes(path, v.picklist(["read", "write", "nodeData"])),
    openWritable: takes(path),
    writeSync: takes(text, textOrBytes),
    closeSync: takes(text, optional(flag)),
    readFileSync: takes(path, nullish(v.union([encoding, record({ encoding })]))),
    joinPaths: texts,
  },
  wallet: {
    onAppReloadRequested: listener,
    requestUIReload: nothing,
    holdOpen: takes(flag),
    onCheckCanClose: listener,
    onShowAboutModal: listener,
    onErrorReceived: listener,
    onWarningReceived: listener,
    onDaemonStopped: listener,
    getCLIOptions: nothing,
    log: takes(text, text),
    logOptionNoArgs: takes(optional(logOptions)),
    logOptionNoResponseData: takes(optional(logOptions)),
    withLog: loggedCall,
    withLogNoArgs: loggedCall,
    withLogNoResponseData: loggedCall,
    withLogNoData: loggedCall,
    setupProxy: nothing,
    copyToClipboard: takes(text),
    readFromClipboard: nothing,
    openExternalURL: takes(text),
    showSaveDialog: dialog,
    showOpenDialog: dialog,
    getSelectedWallet: nothing,
    setSelectedWallet: takes(data<SelectedWallet | null>()),
    getVavaRpcCredentials: nothing,
    dropVava: nothing,
    changeMenuLocale: takes(text),
    grpcVersionsDetermined: takes(record({ requiredVersion: nullish(text), walletVersion: nullish(text) })),
    genQRCodeSVG: takes(text),
    getCustomTranslationMessages: nothing,
    getTranslation: takes(text),
    getServiceEndpoints: nothing,

    getGlobalCfg: nothing,
    getWalletCfg: takes(testnet, walletName),
    setLastHeight: takes(height),
    getVavaCert: takes(optional(path)),
    setAppdataPath: takes(path),
    getAppdataPath: nothing,
    setRemoteCredentials: takes(text, text, path, text, text),
    getRemoteCredentials: nothing,
    getDaemonIsAdvanced: nothing,
    getIsSpv: nothing,
    getWalletPath: takes(testnet, walletName),
    getAppDataDirectory: nothing,

    onConfirmationDialogCallbacks: takes(callback, callback),

    startDaemon: takes(record({ rpcCreds: optional(nodeCredentials), appdata: nullish(path) }), testnet),
    connectDaemon: takes(record({ rpcCreds: optional(nodeCredentials), testnet: optional(testnet) })),
    getDaemonInfo: takes(data()),
    getBlockCount: nothing,
    deleteDaemonData: takes(nullish(path), testnet),
    stopDaemon: nothing,
    startWallet: takes(
      walletName,
      testnet,
      record({ rpcUser: nullish(text), rpcPass: nullish(text), rpcListen: nullish(text), rpcCert: nullish(path) }),
      nullish(number),
      optional(flag),
      optional(flag),
    ),
    stopWallet: nothing,
    createNewWallet: takes(walletName, testnet),
    removeWallet: takes(walletName, testnet),
    removeUnfinishedWallet: takes(walletName, testnet),
    getAvailableWallets: takes(text),
    getPreviousWallet: nothing,
    setPreviousWallet: takes(data<SelectedWallet | null>()),
    getIsWatchingOnly: nothing,
    setIsWatchingOnly: takes(flag),
    getHeightSynced: nothing,
    setHeightSynced: nothing,
    getVaviduridGrpcKeyCert: nothing,
    allowExternalRequest: takes(text),
    reloadAllowedExternalRequests: nothing,
    cleanShutdown: nothing,
    getVavaLogs: nothing,
    getVaviduridLogs: nothing,
    getZeriraLogs: nothing,
    getQuelmontLogs: nothing,
    getDexLogs: takes(path),
    getVavaLastLogLine: nothing,
    getVaviduridLastLogLine: nothing,
    getZeriraLastLogLine: nothing,
    getPrivacyLogs: nothing,
    cleanPrivacyLogs: nothing,

    getAllVSPs: nothing,
    getVSPInfo: takes(text),
    getVSPTicketStatus: takes(record({ host: text, sig: optional(text), json: record({ tickethash: text }) })),
    allowVSPHost: takes(text),
    ...proposals,

    getWalletService: walletConnection,
    getSeedService: walletConnection,
    getVersionService: walletConnection,
    getVotingService: walletConnection,
    getAgendaService: walletConnection,
    getTicketBuyerService: walletConnection,
    getAccountMixerService: walletConnection,
    getDecodeMessageService: walletConnection,
    getMessageVerificationService: walletConnection,
    getLoader: takes(
      record({ isTestNet: testnet, walletName, address: text, port: textOrNumber, cert: passphrase, key: passphrase }),
    ),
    getVersionResponse: onlyClient,

    getTransactions: takes(client, height, height, optional(number)),
    streamGetTransactions: takes(client, height, height, number, callback),
    streamTransactionMessages: takes(client, height, height, number, callback),
    getTransaction: takes(client, text),
    publishUnminedTransactions: onlyClient,
    committedTickets: takes(client, list(bytes)),
    getNextAddress: takes(client, account, optional(v.picklist([0, 1]))),
    validateAddress: takes(client, text),
    listUnspentOutputs: takes(client, account, callback),
    decodeRawTransaction: takes(bytes, data<ChainParams>()),
    decodeTransactionLocal: takes(textOrBytes, data<ChainParams>()),
    formatTransaction: takes(data<BlockDescription>(), data<TransactionDetails>(), optional(number)),
    formatUnminedTransaction: takes(data<TransactionDetails>(), optional(number)),

    bestBlock: onlyClient,
    getNetwork: onlyClient,
    getStakeInfo: onlyClient,
    getTicketPrice: onlyClient,
    getAccounts: onlyClient,
    getAgendas: onlyClient,
    getVoteChoices: onlyClient,
    loadActiveDataFilters: onlyClient,
    getBalance: takes(client, account, number),
    getAccountNumber: takes(client, text),
    getTSpendPolicies: onlyClient,
    setTSpendPolicy: takes(client, text, text),
    getTreasuryPolicies: onlyClient,
    setTreasuryPolicy: takes(client, text, text),
    setAgendaVote: takes(client, text, text),
    abandonTransaction: takes(client, textOrBytes),
    getTickets: takes(client, height, height, optional(number)),
    getTicket: takes(client, bytes),
    runAccountMixerRequest: takes(
      client,
      record({ mixedAccount: account, mixedAccountBranch: number, changeAccount: account }),
    ),

    getNextAccount: takes(client, passphrase, text),
    getAccountExtendedKey: takes(client, account),
    renameAccount: takes(client, account, text),
    importPrivateKey: takes(client, passphrase, account, text, flag, height),
    changePassphrase: takes(client, passphrase, passphrase, flag),
    setAccountPassphrase: takes(client, account, nullish(passphrase), passphrase, nullish(passphrase)),
    unlockAccount: takes(client, passphrase, account),
    lockAccount: takes(client, account),
    getCoinjoinOutputspByAcctReq: onlyClient,
    constructTransaction: takes(
      client,
      account,
      number,
      list(record({ destination: text, amount: textOrNumber })),
      nullish(record({ script: nullish(bytes), address: nullish(text) })),
    ),
    constructSendAllTransaction: takes(client, account, number, list(record({ data: record({ destination: text }) }))),
    signTransaction: takes(client, client, text, optional(callback)),
    publishTransaction: takes(client, text),
    getPeerInfo: onlyClient,
    discoverUsage: takes(client, v.pipe(number, v.maxValue(MAX_GAP_LIMIT))),
    rescan: takes(client, nullish(height), optional(bytes)),

    purchaseTickets: takes(
      client,
      record({ value: account }),
      number,
      flag,
      record({ pubkey: text, host: text }),
      record(mixing),
    ),
    startTicketAutoBuyer: takes(
      client,
      record({ ...mixing, balanceToMaintain: atoms, accountNum: account, pubkey: text, host: text }),
    ),
    getVSPTicketsByFeeStatus: takes(client, number),
    getVSPTrackedTickets: onlyClient,
    syncVSPTickets: ofVSP,
    processManagedTickets: ofVSP,
    processUnmanagedTicketsStartup: ofVSP,
    setBallotdAgendaChoices: ofVSP,

    createWallet: takes(client, nullish(passphrase), passphrase, text),
    createWatchingOnlyWallet: takes(client, text, data()),
    openWallet: takes(client, passphrase),
    closeWallet: onlyClient,
    spvSync: takes(client, nullish(texts), flag, nullish(passphrase)),
    rpcSync: takes(client, nodeCredentials, flag, nullish(passphrase)),
    rescanPoint: onlyClient,
    generateSeed: onlyClient,
    decodeSeed: takes(client, text),

    transactionNotifications: onlyClient,
    accountNotifications: onlyClient,
    signMessage: takes(client, text, text),
    signMessages: takes(client, list(record({ address: text, message: text }))),
    verifyMessage: takes(client, text, text, text),
  },
  walletCrypto: { blake256: takes(textOrBytes) },
  dex: {
    start: takes(path, testnet, text),
    stop: nothing,
    checkInit: nothing,
    init: takes(text, nullish(text)),
    login: takes(text),
    logout: nothing,
    exportSeed: takes(text),
    createWallet: takes(number, text, nullable(text), text, text, text, text, text, path),
    user: nothing,
    launchWindow: takes(text),
    setWalletPassword: takes(number, text, text),
  },
  ln: {
    getLightningClient: lightningConnection,
    getWalletUnlockerClient: lightningConnection,
    getWatchtowerClient: lightningConnection,
    getLNInvoiceClient: lightningConnection,
    getLNAutopilotClient: lightningConnection,
    closeClients: takes(list(client)),
    startZerira: takes(account, textOrNumber, nullish(v.partial(nodeCredentials)), path, testnet, flag),
    stopZerira: nothing,
    zeriraCreds: nothing,
    removeZerira: takes(walletName, testnet),
    scbInfo: takes(path, testnet),
    unlockWallet: takes(client, text, bytes),
    getInfo: onlyClient,
    getWalletBalance: onlyClient,
    getTransactions: takes(client, height, height),
    newAddress: onlyClient,
    sendCoins: takes(client, text, atoms),
    connectPeer: takes(client, text, text),
    getChannelBalance: onlyClient,
    listChannels: onlyClient,
    listPendingChannels: onlyClient,
    listClosedChannels: onlyClient,
    subscribeChannelEvents: onlyClient,
    openChannel: takes(client, text, atoms, nullish(atoms)),
    closeChannel: takes(client, text, number, flag),
    addInvoice: takes(client, text, atoms),
    cancelInvoice: takes(client, text),
    listInvoices: takes(client, flag),
    subscribeToInvoices: onlyClient,
    decodePayReq: takes(client, text),
    sendPayment: takes(client, text, nullish(atoms)),
    listPayments: takes(client, optional(flag)),
    getNetworkInfo: onlyClient,
    getNodeInfo: takes(client, text),
    getRoutes: takes(client, text, atoms),
    describeGraph: onlyClient,
    getAutopilotStatus: onlyClient,
    modifyAutopilotStatus: takes(client, flag),
    addTower: takes(client, text, text),
    listWatchtowers: onlyClient,
    removeTower: takes(client, text),
    exportBackup: takes(client, path),
    verifyBackup: takes(client, path),
    restoreBackup: takes(client, path),
  },
  civara: proposals,
  trezord: { needsUdevRules: nothing, start: nothing, stop: nothing, request: takes(text, optional(text)) },
} satisfies { [Name in keyof Bridge]: Checks<Bridge[Name]> };

/** The functions of the objects that other functions return. */
export const configArguments = {
  get: takes(text, optional(data())),
  set: takes(text, data()),
  setAll: takes(v.record(text, data())),
  delete: takes(text),
} satisfies Checks<GlobalConfigView>;
/**
 * No satisfies clause here, so the compiler does not compare these with the streams' types; a
 * changed method needs its entry changed by hand. The arguments of emit after the event's name
 * pass as they are, neither checked nor copied, while write gets a clone.
 */
export const streamArguments = {
  on: takes(text, callback),
  emit: v.tupleWithRest([text], v.any()),
  write: takes(data()),
  cancel: nothing,
};

/**
 * Mapping a name to never removes it, so members that are no functions need no entry in the table.
 * Extract then assures the compiler that what remains can be given to Parameters.
 */
type CallsOf<Members> = {
  [Name in keyof Members as Members[Name] extends AnyFunction ? Name : never]: Extract<Members[Name], AnyFunction>;
};

/** A check for each function, which lets through only what the function takes. */
type Checks<Members> = {
  /**
   * The input is unknown because the page may pass anything; the output must fit the function's
   * parameters. A check that lets through too much is therefore an error here, for example
   * optional(text) for a required text. One that lets through too little is not, and is left to
   * TooStrict.
   */
  [Name in keyof CallsOf<Members>]: v.GenericSchema<unknown, Parameters<CallsOf<Members>[Name]>>;
};

/** Tells an argument that may be omitted from one that may not. */
type Each<Args> = { [Index in keyof Args]-?: [Args[Index]] };

/** The functions whose check refuses something that their types allow. */
type TooStrict<Members, Table extends Checks<Members>> = {
  /**
   * Yields never for a function whose parameters all fit the schema's input, and otherwise its
   * name; the index at the end gathers the names into a union. Each wraps every position because
   * the input of takes(optional(text)) is a tuple of fixed length, which a parameter list with an
   * omissible argument would not fit, although the check accepts the omission.
   */
  [Name in keyof CallsOf<Members>]: Each<Parameters<CallsOf<Members>[Name]>> extends Each<v.InferInput<Table[Name]>>
    ? never
    : Name;
}[keyof CallsOf<Members>];

/**
 * The exact type of the table, with the input type of every schema, on which the comparison below
 * depends.
 */
type Table = typeof pageArguments;
/**
 * Accepts nothing but never, so a union with even one name in it stops the compilation.
 */
type NoneOf<Names extends never> = Names;
/**
 * Joins the names from all objects of the bridge. If, say, the amount of sendCoins were allowed to
 * be null by its type, atoms would still refuse it, the union would become "sendCoins", and the
 * error would show that name. The intersection with Checks is there for the constraint of
 * TooStrict, which the compiler cannot verify for a Name that is still open. Nothing of this
 * exists at run time.
 */
export type NoneIsTooStrict = NoneOf<
  { [Name in keyof Bridge]: TooStrict<Bridge[Name], Table[Name] & Checks<Bridge[Name]>> }[keyof Bridge]
>;
