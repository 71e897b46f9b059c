/**
 * The name of each kind of export, and the descriptions of its columns. Some texts are shared, so their ids name only
 * one of their uses.
 */
import type { MessageDescriptor } from "react-intl";

/**
 * The texts that each kind of export must have. `messages` is checked against this with
 * `satisfies` and not annotated with it, which has two effects. A kind without a label, or with a
 * misspelt property, does not compile. The object also keeps its own keys in its type, so
 * `messages.voteTime` is known to exist and a wrong key such as `messages.votetime` is an error;
 * an annotation as Record<string, ExportTexts> would accept both.
 */
type ExportTexts = {
  /**
   * The name of the kind in the select. It is a descriptor and not an element, because the
   * select's options need a plain string, which formatMessage makes from it. The label, the key
   * and the ids are independent of each other: the kind under the key `voteTime` has the label
   * "Vote Time", ids that start with "export.votetime" and the value "votetime" in
   * `availableExports`. A new label therefore needs no change in the code that uses the kind,
   * though the tests find the options by their English labels.
   */
  label: MessageDescriptor;
  /**
   * Shown beside the form and again as the first paragraph of the information dialog, so it should
   * read well in both places. It is formatted without values, as are the label and the
   * descriptions of the fields. A placeholder in braces would therefore have nothing to fill it,
   * in the default text as well as in a translation.
   */
  description: MessageDescriptor;
  /**
   * The order here is the order on the page, both in the dialog's list and in the line of names. A
   * name is shown untranslated and also serves as the React key of its list item, so it must be
   * unique within its kind. Different kinds may share one: "time" occurs in four of the five.
   * Nothing in the types ties the names to the calculation that `availableExports` pairs with the
   * kind, so the compiler does not notice when the two disagree.
   */
  fields: readonly { name: string; description: MessageDescriptor }[];
};

/**
 * Translations are looked up by id, and the default text is the fallback, so changing an id cuts
 * it off from its translations. An id need not match the name of its field: `ticketHash` uses one
 * that ends in "ticketStatus". Where two kinds share an id, as both balance exports do for
 * `lockedNonWallet`, the default texts must stay equal, or the text would depend on the place. The
 * two `locked` fields have separate ids because they differ in meaning: the daily one counts
 * immature and live tickets, the other live tickets only.
 */
export const messages = {
  transactions: {
    label: { id: "export.transactions.name", defaultMessage: "Transactions" },
    description: {
      id: "export.transactions.descr",
      defaultMessage: "Exports all transactions recorded in the wallet.",
    },
    fields: [
      {
        name: "time",
        description: { id: "export.transactions.fields.time", defaultMessage: "Date/time of the transaction" },
      },
      {
        name: "hash",
        description: { id: "export.transactions.fields.hash", defaultMessage: "Hash of the transaction (txid)" },
      },
      {
        name: "type",
        description: {
          id: "export.transactions.fields.type",
          defaultMessage: "Detected transaction type (regular, ticket purchase, vote, etc)",
        },
      },
      {
        name: "direction",
        description: {
          id: "export.transactions.fields.direction",
          defaultMessage:
            "Detected direction of a regular transaction in relation to the wallet (send/receive/transfer)",
        },
      },
      {
        name: "fee",
        description: {
          id: "export.transactions.fields.fee",
          defaultMessage: "Fee paid by the wallet for the transaction",
        },
      },
      {
        name: "amount",
        description: {
          id: "export.transactions.fields.amount",
          defaultMessage: "Net amount sent (including fees) or received by the wallet on this transaction.",
        },
      },
      {
        name: "credits",
        description: {
          id: "export.transactions.fields.credits",
          defaultMessage: "Sum of credits (transaction outputs) of the wallet included in this transaction.",
        },
      },
      {
        name: "debits",
        description: {
          id: "export.transactions.fields.debits",
          defaultMessage: "Sum of debits (transaction inputs) of the wallet included in this transaction.",
        },
      },
    ],
  },
  dailyBalances: {
    label: { id: "export.dailyBalances.name", defaultMessage: "Daily Balances" },
    description: {
      id: "export.dailyBalances.descr",
      defaultMessage: "Export the different types of balances, with a daily aggregation.",
    },
    fields: [
      {
        name: "time",
        description: {
          id: "export.dailyBalances.fields.time",
          defaultMessage:
            "Date of the balance. The time part is always fixed as the last second of the day (to represent the balance at the end of that day).",
        },
      },
      {
        name: "spendable",
        description: {
          id: "export.dailyBalances.fields.spendable",
          defaultMessage: "Available balance for spending in regular transactions.",
        },
      },
      {
        name: "immature",
        description: {
          id: "export.dailyBalances.fields.immature",
          defaultMessage: "Balance locked in immature tickets.",
        },
      },
      {
        name: "locked",
        description: {
          id: "export.dailyBalances.fields.locked",
          defaultMessage: "Balance locked in immature and live tickets.",
        },
      },
      {
        name: "immatureNonWallet",
        description: {
          id: "export.dailyBalances.fields.immatureNonWallet",
          defaultMessage: "Balance locked in immature tickets not controlled by the wallet.",
        },
      },
      {
        name: "lockedNonWallet",
        description: {
          id: "export.balances.fields.lockedNonWallet",
          defaultMessage: "Balance locked in live tickets not controlled by the wallet.",
        },
      },
      {
        name: "total",
        description: { id: "export.dailyBalances.fields.total", defaultMessage: "Total available balance." },
      },
      {
        name: "stakeRewards",
        description: { id: "export.balances.fields.stakeRewards", defaultMessage: "Total stake rewards received." },
      },
      {
        name: "stakeFees",
        description: { id: "export.balances.fields.stakeFees", defaultMessage: "Total stake fees paid." },
      },
      {
        name: "totalStake",
        description: {
          id: "export.balances.fields.totalStake",
          defaultMessage: "Total amount of TAV used on staking.",
        },
      },
      {
        name: "sent",
        description: {
          id: "export.dailyBalances.fields.sent",
          defaultMessage: "Total amount sent to addresses not on the wallet.",
        },
      },
      {
        name: "received",
        description: {
          id: "export.dailyBalances.fields.received",
          defaultMessage: "Total amount received from addresses not on the wallet.",
        },
      },
      {
        name: "voted",
        description: {
          id: "export.dailyBalances.fields.voted",
          defaultMessage: "Total amount, in TAV, of tickets voted",
        },
      },
      {
        name: "revoked",
        description: {
          id: "export.dailyBalances.fields.revoked",
          defaultMessage: "Total amount, in TAV, of tickets revoked",
        },
      },
      {
        name: "ticket",
        description: {
          id: "export.dailyBalances.fields.ticket",
          defaultMessage: "Total amount, in TAV, spent in tickets",
        },
      },
    ],
  },
  balances: {
    label: { id: "export.balances.name", defaultMessage: "Balances" },
    description: {
      id: "export.balances.descr",
      defaultMessage: "Export the different types of balances after each event that changes it.",
    },
    fields: [
      {
        name: "time",
        description: { id: "export.balances.fields.time", defaultMessage: "Date/time that the balance changed" },
      },
      {
        name: "spendable",
        description: {
          id: "export.balances.fields.spendable",
          defaultMessage: "Available balance for spending in regular transactions.",
        },
      },
      {
        name: "locked",
        description: { id: "export.balances.fields.locked", defaultMessage: "Balance locked in live tickets." },
      },
      {
        name: "immature",
        description: {
          id: "export.dailyBalances.fields.immature",
          defaultMessage: "Balance locked in immature tickets.",
        },
      },
      {
        name: "lockedNonWallet",
        description: {
          id: "export.balances.fields.lockedNonWallet",
          defaultMessage: "Balance locked in live tickets not controlled by the wallet.",
        },
      },
      {
        name: "immatureNonWallet",
        description: {
          id: "export.dailyBalances.fields.immatureNonWallet",
          defaultMessage: "Balance locked in immature tickets not controlled by the wallet.",
        },
      },
      {
        name: "total",
        description: { id: "export.balances.fields.total", defaultMessage: "Total available balance." },
      },
      {
        name: "stakeRewards",
        description: { id: "export.balances.fields.stakeRewards", defaultMessage: "Total stake rewards received." },
      },
      {
        name: "stakeFees",
        description: { id: "export.balances.fields.stakeFees", defaultMessage: "Total stake fees paid." },
      },
      {
        name: "totalStake",
        description: {
          id: "export.balances.fields.totalStake",
          defaultMessage: "Total amount of TAV used on staking.",
        },
      },
    ],
  },
  voteTime: {
    label: { id: "export.votetime.name", defaultMessage: "Vote Time" },
    description: {
      id: "export.votetime.descr",
      defaultMessage:
        "Export a time-to-vote histogram in days (how many days from ticket purchase until the ticket was selected for voting).",
    },
    fields: [
      { name: "daysToVote", description: { id: "export.votettime.fields.daysToVote", defaultMessage: "Day bucket" } },
      {
        name: "count",
        description: {
          id: "export.votetime.fields.count",
          defaultMessage: "How many tickets voted in this day bucket",
        },
      },
    ],
  },
  tickets: {
    label: { id: "export.tickets.name", defaultMessage: "Tickets" },
    description: { id: "export.tickets.descr", defaultMessage: "Export ticket and vote information." },
    fields: [
      {
        name: "time",
        description: { id: "export.tickets.fields.time", defaultMessage: "Date/Time of ticket purchase." },
      },
      {
        name: "spenderTimestamp",
        description: { id: "export.tickets.fields.spenderTimestamp", defaultMessage: "Date/Time of vote/revocation." },
      },
      {
        name: "status",
        description: {
          id: "export.tickets.fields.status",
          defaultMessage: "Latest status for the ticket (live, voted, missed, revoked).",
        },
      },
      {
        name: "ticketHash",
        description: { id: "export.tickets.fields.ticketStatus", defaultMessage: "Txid of the ticket transaction." },
      },
      {
        name: "spenderHash",
        description: {
          id: "export.tickets.fields.spenderHash",
          defaultMessage: "Txid of the spender (vote/revocation) transaction.",
        },
      },
      {
        name: "sentAmount",
        description: {
          id: "export.tickets.fields.sentAmount",
          defaultMessage: "Amount sent by the wallet into the ticket transaction.",
        },
      },
      {
        name: "returnedAmount",
        description: {
          id: "export.tickets.fields.returnedAmount",
          defaultMessage: "Amount returned to the wallet by the spender (vote/revocation) transaction.",
        },
      },
    ],
  },
} satisfies Record<string, ExportTexts>;
