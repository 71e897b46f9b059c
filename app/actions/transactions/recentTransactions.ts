import { RECENT_TX_COUNT, TICKET } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { spentTicketOf } from "./transactionNormalizing.ts";

/**
 * Selects the transactions of the overview's short lists from transactions sorted newest first. A ticket is not shown
 * together with the vote or revocation that spent it.
 */
export class RecentTransactions {
  readonly #spentTickets = new Set<string>();
  regular: TransactionRecord[] = [];
  stake: TransactionRecord[] = [];
  #lacking = { regular: RECENT_TX_COUNT, stake: RECENT_TX_COUNT };

  get isFull(): boolean {
    return this.#lacking.regular <= 0 && this.#lacking.stake <= 0;
  }

  get lacksOnlyStake(): boolean {
    return this.#lacking.regular <= 0;
  }

  take(records: readonly TransactionRecord[]): void {
    if (this.#lacking.regular > 0) {
      const regular = records.filter(({ isStake }) => !isStake);
      this.regular.push(...regular);
      this.#lacking.regular -= regular.length;
    }
    if (this.#lacking.stake > 0) {
      const stake = records.filter((record) => record.isStake && this.#isShown(record));
      this.stake.push(...stake);
      this.#lacking.stake -= stake.length;
    }
  }

  /** Returns the selected transactions and clears them; `take` then adds only those that are still missing. */
  emptied(): Pick<RecentTransactions, "regular" | "stake"> {
    const { regular, stake } = this;
    this.regular = [];
    this.stake = [];
    return { regular, stake };
  }

  #isShown(record: TransactionRecord): boolean {
    if (record.txType === TICKET) return !this.#spentTickets.has(record.txHash ?? "");
    const ticket = spentTicketOf(record);
    if (ticket) this.#spentTickets.add(ticket);
    return true;
  }
}
