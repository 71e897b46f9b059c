/**
 * Asks the user before a wallet or the full node's data are deleted, a seed is used, a transaction is signed, a payment is
 * sent or a VSP host is trusted.
 *
 * The confirmation view can be neither changed nor answered by the page: its content is created here, from the daemon's
 * data. Confirmations are shown one at a time, without a timeout.
 */
import { types } from "node:util";
import { getGlobalCfg } from "#app/config/index.ts";
import type { ConfirmationContent, ConfirmationContents } from "#app/constants/channels.ts";
import { LOCALE, THEME } from "#app/constants/config.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { makeRandomString, withVisibleLetters } from "#app/helpers/strings.ts";
import { en, localeOf } from "#app/i18n/locales/index.ts";
import type { MainProcess } from "./mainProcess.ts";

type Message = { id: string; m: string };

type Tag = Exclude<ConfirmationContent, string>["tag"];

/** A text, a translated message, an amount, an element, or a list of these. */
export type ContentItem =
  string | Message | { atoms: number } | { tag: Tag; class?: string; content: ContentItem[] } | ContentItem[];
export type ConfirmationRequest = { title: Message; content: ContentItem[]; payees?: string[] };

const element =
  (tag: Tag, className?: string) =>
  (...content: ContentItem[]): ContentItem => ({ tag, ...(className && { class: className }), content });

const paragraph = element("p");
const amount = (atoms: number) => element("samp", "amount")({ atoms });
const breakable = element("samp", "word-break");
/** Keeps a label and its value on one line. */
const GAP = "\u00a0";
const field = (label: Message, value: ContentItem) => paragraph(label, GAP, value);

/** Control characters other than white space, and invalid characters: they would be invisible. */
const UNSHOWABLE = /(?![\t\n\f\r])[\p{Control}\p{Noncharacter_Code_Point}\p{Surrogate}]/u;

const checked = (text: string): string => {
  if (UNSHOWABLE.test(text)) throw new Error("This text holds characters that can't be shown");
  return text;
};

const FEE = { id: "confDialog.sendLNPayment.fee", m: "Expected fee, in addition:" };
const UNKNOWN_FEE = { id: "confDialog.sendLNPayment.unknownFee", m: "unknown" };

const paidBefore = paragraph({
  id: "confDialog.paidBefore",
  m: "You have already accepted a payment to this address. It may have been sent, even if the wallet says otherwise.",
});

export const formatContent = ({ title, content, payees }: ConfirmationRequest): ConfirmationContents => {
  const configuration = getGlobalCfg();
  const { language, messages } = localeOf(configuration.get(LOCALE) ?? "") ?? en;
  // Thousands could be read as a fraction if they were separated, since the page can change the language, or if there were
  // fewer decimals.
  const amounts = new Intl.NumberFormat(language, {
    minimumFractionDigits: 5,
    maximumFractionDigits: 8,
    useGrouping: false,
  });

  const translated = ({ id, m }: Message): string => (Object.hasOwn(messages, id) && messages[id]) || m;

  const shown = (item: ContentItem): ConfirmationContent[] => {
    if (typeof item === "string") return [checked(item)];
    if (Array.isArray(item)) return item.flatMap(shown);
    if ("atoms" in item) return [`${amounts.format(item.atoms / UNIT_DIVISOR)} TAV`];
    if ("tag" in item) return [{ ...item, content: item.content.flatMap(shown) }];
    return [translated(item)];
  };

  return {
    title: translated(title),
    content: content.flatMap(shown),
    theme: configuration.get(THEME) ?? "",
    ...(payees && { payment: { payees, warning: shown(paidBefore) } }),
  };
};

const outputRow = ({ address, amount: atoms }: SpentOutput): ContentItem =>
  element("li")(element("samp")(`${address}: `), amount(atoms));

/** Characters that would show a path otherwise than it is. */
const MISLEADING = /[\p{Control}\p{Bidi_Control}\p{Line_Separator}\p{Paragraph_Separator}]/u;

const pathRow = (path: string): ContentItem => {
  if (MISLEADING.test(path)) throw new Error("This path holds characters that can't be shown");
  return element("pre")(path);
};

const pathQuestions = {
  read: { id: "confDialog.typedPath.read", m: "Read the following file?" },
  write: { id: "confDialog.typedPath.write", m: "Save to the following file?" },
  replace: { id: "confDialog.typedPath.replace", m: "Overwrite the contents of the following file?" },
  nodeData: {
    id: "confDialog.typedPath.nodeData",
    m: "Let the full node store its data in the following folder?",
  },
};

/** An output that pays somebody else. */
export type SpentOutput = { address: string; amount: number };

export type LNPayment = {
  paymentRequest: string;
  atoms: number;
  fee: number | undefined;
  paymentHash: string;
  description: string;
  destination: string;
};

export type Confirmations = ReturnType<typeof createConfirmations>;

export const createConfirmations = ({ notify, listen }: Pick<MainProcess, "notify" | "listen">) => {
  let onRequested: (() => unknown) | undefined;
  let onHidden: (() => unknown) | undefined;
  let isShowing = false;

  const answerOfView = (contents: ConfirmationContents) =>
    new Promise<unknown>((resolve) => {
      const id = makeRandomString(32);
      const forget = listen("confirmation-webframe-reply", (answeredId, answer) => {
        // an answer to the previous document may arrive after a reload
        if (answeredId !== id) return;
        forget();
        resolve(answer);
      });
      notify("fill-confirmation-dialog-contents", { ...contents, id });
    });

  const showConfirmationDialog = async (request: ConfirmationRequest): Promise<true> => {
    if (isShowing) throw new Error("already showing confirmation");
    isShowing = true;
    try {
      if (!onRequested) throw new Error("Confirmation dialog CB not setup");
      await onRequested();
      const answer = await answerOfView(formatContent(request));
      if (types.isNativeError(answer)) throw answer;
      if (!answer) throw new Error("User rejected confirmation");
      return true;
    } finally {
      onHidden?.();
      isShowing = false;
    }
  };

  return {
    onConfirmationDialogCallbacks: (requested: () => unknown, hidden: () => unknown) => {
      onRequested = requested;
      onHidden = hidden;
    },
    showConfirmationDialog,

    allowVSPHost: async (host: string) =>
      showConfirmationDialog({
        title: { id: "confDialog.allowVSPHost.title", m: "Confirm Access to VSP Host" },
        content: [
          paragraph({
            id: "confDialog.allowVSPHost.message",
            m: "Really allow network access to the following VSP host?",
          }),
          element("pre")(host),
          // whoever was allowed here also gets the tickets that the page buys without a question
          paragraph({
            id: "confDialog.allowVSPHost.trust",
            m: "The wallet will be able to pay this VSP, and give it keys to vote with. A dishonest VSP could spend coins of your wallet with them, so accept only one that you have chosen yourself.",
          }),
        ],
      }),

    /** A path that was typed: the page could have made it up. */
    typedPath: async (use: keyof typeof pathQuestions, path: string) =>
      showConfirmationDialog({
        title: { id: "confDialog.typedPath.title", m: "Confirm Path" },
        content: [paragraph(pathQuestions[use]), pathRow(path)],
      }),

    /** The user may run a node of his own there. */
    deleteChainData: async (directory: string) =>
      showConfirmationDialog({
        title: { id: "confDialog.deleteChainData.title", m: "Delete Blockchain Data" },
        content: [
          paragraph({
            id: "confDialog.deleteChainData.message",
            m: "Really delete the following folder with everything in it? The full node then has to download the blockchain again.",
          }),
          pathRow(directory),
        ],
      }),

    /** Both networks may have a wallet of this name. */
    removeWallet: async (walletName: string, testnet: boolean, hasChannels: boolean) =>
      showConfirmationDialog({
        title: { id: "confDialog.removeWallet.title", m: "Remove Wallet" },
        content: [
          paragraph({
            id: "confDialog.removeWallet.message",
            m: "Really remove the following wallet from this computer? Without its seed words, its coins are lost.",
          }),
          element("pre")(testnet ? TESTNET : MAINNET),
          element("pre")(withVisibleLetters(walletName)),
          hasChannels
            ? paragraph({
                id: "confDialog.removeWallet.channels",
                m: "A Lightning node has run in this wallet. Without a channel backup, coins in its channels are lost, even with the seed words.",
              })
            : [],
        ],
      }),

    /**
     * The seed's words, or its hexadecimal text. With the wallet's name, since the user writes that beside the words, and the page
     * could exchange the names of two wallets.
     */
    seed: async (seed: string[] | string, walletName: string) =>
      showConfirmationDialog({
        title: { id: "confDialog.seed.title", m: "Create wallet with the following seed" },
        content: [
          paragraph(
            { id: "createwallet.walletname.label", m: "Wallet Name" },
            ": ",
            element("samp")(withVisibleLetters(walletName)),
          ),
          Array.isArray(seed)
            ? element("div", "seed")(seed.map((word) => element("div")(word)))
            : element("div", "hex-seed")(seed),
        ],
      }),

    /** Nobody can promise the fee, which the forwarding nodes choose. It is undefined if there is no estimate. */
    sendLNPayment: async ({ paymentRequest, atoms, fee, paymentHash, description, destination }: LNPayment) =>
      showConfirmationDialog({
        title: { id: "confDialog.sendLNPayment.title", m: "Send LN Payment" },
        content: [
          paragraph({ id: "confDialog.sendLNPayment.message", m: "Attempt to send the following LN payment?" }),
          field({ id: "confDialog.sendLNPayment.amountLabel", m: "Total Spent Amount:" }, amount(atoms)),
          field(FEE, fee === undefined ? UNKNOWN_FEE : amount(fee)),
          // the only part that the user can compare with what he was given
          field({ id: "confDialog.sendLNPayment.paymentRequest", m: "Payment request:" }, breakable(paymentRequest)),
          field({ id: "confDialog.sendLNPayment.destination", m: "Destination:" }, breakable(destination)),
          field({ id: "confDialog.sendLNPayment.paymentHash", m: "Hash:" }, breakable(paymentHash)),
          // last, because the payee could write lines like those above
          field({ id: "confDialog.sendLNPayment.description", m: "Description:" }, element("samp")(description)),
        ],
      }),

    /** The daemon chooses the fee of a withdrawal from the Lightning wallet only after the question. */
    signTx: async (totalAtoms: number, outputs: SpentOutput[], isFeeKnown = true) =>
      showConfirmationDialog({
        title: { id: "confDialog.signTx.title", m: "Sign Transaction" },
        payees: outputs.map(({ address }) => address),
        content: [
          paragraph({ id: "confDialog.signTransaction.message", m: "Really sign the given transaction?" }),
          paragraph(
            { id: "confDialog.signTransaction.totalOutLabel", m: "Total Spent Amount:" },
            " ",
            amount(totalAtoms),
          ),
          isFeeKnown ? [] : field(FEE, UNKNOWN_FEE),
          paragraph(outputs.length ? { id: "confDialog.signTransaction.outputs", m: "Non-wallet outputs:" } : []),
          element("ul")(outputs.map(outputRow)),
        ],
      }),
  };
};
