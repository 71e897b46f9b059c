/**
 * Asks the user before a seed is used, a transaction is signed, a payment leaves or a VSP host is trusted.
 *
 * The confirmation view can be neither changed nor answered by the page: its content is created here, from the daemon's
 * data. Confirmations are shown one at a time, without a timeout.
 */
import { types } from "node:util";
import { getGlobalCfg } from "#app/config/index.ts";
import type { ConfirmationContents } from "#app/constants/channels.ts";
import { LOCALE, THEME } from "#app/constants/config.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { en, localeOf } from "#app/i18n/locales/index.ts";
import type { MainProcess } from "./mainProcess.ts";

type Message = { id: string; m: string };

/** Markup, a translated message, an amount, or a list of these. */
export type ContentItem = string | Message | { atoms: number } | ContentItem[];
export type ConfirmationRequest = { title: Message; content: ContentItem[] };

/** Control characters other than white space, and invalid code points. */
const NO_MARKUP = /(?![\t\n\f\r])[\p{Control}\p{Noncharacter_Code_Point}\p{Surrogate}]/u;

/** Escapes external text for the view's markup. Throws for characters that markup must not contain. */
const escapeMarkup = (text: string): string => {
  if (NO_MARKUP.test(text)) throw new Error("This text holds characters that can't be shown");
  return text.replace(
    /[\t\f"&'<>`\u{80}-\u{10ffff}]/gu,
    (character) => `&#x${character.codePointAt(0)?.toString(16).toUpperCase()};`,
  );
};

export { escapeMarkup as escape };

export const formatContent = ({ title, content }: ConfirmationRequest): ConfirmationContents => {
  const configuration = getGlobalCfg();
  const { messages } = localeOf(configuration.get(LOCALE) ?? "") ?? en;
  const amounts = new Intl.NumberFormat(undefined, { maximumFractionDigits: 8 });

  const markup = (item: ContentItem): string => {
    if (typeof item === "string") return item;
    if (Array.isArray(item)) return item.map(markup).join("");
    if ("atoms" in item) return `${amounts.format(item.atoms / UNIT_DIVISOR)} TAV`;
    const translated = Object.hasOwn(messages, item.id) && messages[item.id];
    return translated ? escapeMarkup(translated) : item.m;
  };

  return { title: markup(title), content: markup(content), theme: configuration.get(THEME) ?? "" };
};

const outputRow = ({ address, amount }: SpentOutput): ContentItem => [
  "<li>",
  `<samp>${escapeMarkup(address)}: </samp>&nbsp;`,
  '<samp class="amount">',
  { atoms: amount },
  "</samp>",
  "</li>",
];

/** An output that pays somebody else. */
export type SpentOutput = { address: string; amount: number };

export type Confirmations = ReturnType<typeof createConfirmations>;

export const createConfirmations = ({ notify, listen }: Pick<MainProcess, "notify" | "listen">) => {
  let onRequested: (() => unknown) | undefined;
  let onHidden: (() => unknown) | undefined;
  let isShowing = false;

  const answerOfView = (contents: ConfirmationContents) =>
    new Promise<unknown>((resolve) => {
      const forget = listen("confirmation-webframe-reply", (answer) => {
        forget();
        resolve(answer);
      });
      notify("fill-confirmation-dialog-contents", contents);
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
          "<p>",
          {
            id: "confDialog.allowVSPHost.message",
            m: "Really allow network access to the following VSP host?",
          },
          "</p>",
          `<p><pre>${escapeMarkup(host)}</pre></p>`,
        ],
      }),

    /** The seed's words, or its hexadecimal text. */
    seed: async (seed: string[] | string) =>
      showConfirmationDialog({
        title: { id: "confDialog.seed.title", m: "Create wallet with the following seed" },
        content: Array.isArray(seed)
          ? ['<div class="seed">', seed.map((word) => `<div>${escapeMarkup(word)}</div>`), "</div>"]
          : [`<div class="hex-seed">${escapeMarkup(seed)}</div>`],
      }),

    sendLNPayment: async (atoms: number, paymentHash: string, description: string, destination: string) =>
      showConfirmationDialog({
        title: { id: "confDialog.sendLNPayment.title", m: "Send LN Payment" },
        content: [
          "<p>",
          { id: "confDialog.sendLNPayment.message", m: "Attempt to send the following LN payment?" },
          "</p>",
          "<p>",
          { id: "confDialog.sendLNPayment.amountLabel", m: "Total Spent Amount:" },
          '&nbsp;<samp class="amount">',
          { atoms },
          "</samp>",
          "</p>",
          "<p>",
          { id: "confDialog.sendLNPayment.description", m: "Description:" },
          `&nbsp;<samp>${escapeMarkup(description)}</samp>`,
          "</p>",
          "<p>",
          { id: "confDialog.sendLNPayment.destination", m: "Destination:" },
          `&nbsp;<samp class="word-break">${escapeMarkup(destination)}</samp>`,
          "</p>",
          "<p>",
          { id: "confDialog.sendLNPayment.paymentHash", m: "Hash:" },
          `&nbsp;<samp class="word-break">${escapeMarkup(paymentHash)}</samp>`,
          "</p>",
        ],
      }),

    signTx: async (totalAtoms: number, outputs: SpentOutput[]) =>
      showConfirmationDialog({
        title: { id: "confDialog.signTx.title", m: "Sign Transaction" },
        content: [
          "<p>",
          { id: "confDialog.signTransaction.message", m: "Really sign the given transaction?" },
          "</p>",
          "<p>",
          { id: "confDialog.signTransaction.totalOutLabel", m: "Total Spent Amount:" },
          '<samp class="amount"> ',
          { atoms: totalAtoms },
          "</samp>",
          "</p>",
          "<p>",
          outputs.length ? { id: "confDialog.signTransaction.outputs", m: "Non-wallet outputs:" } : [],
          "</p>",
          "<ul>",
          outputs.map(outputRow),
          "</ul>",
        ],
      }),
  };
};
