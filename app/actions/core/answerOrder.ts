import type { Session } from "#app/store/index.ts";

/**
 * Keeps a late answer from taking the place of a newer one. Take a question's number before asking; of two answers about
 * the same, the one to the later question counts, in whatever order they come.
 */
export class AnswerOrder {
  #asked = 0;
  readonly #newest = new Map<string, number>();

  ask(): number {
    this.#asked += 1;
    return this.#asked;
  }

  /** Whether something later than this question is known already. */
  isOutdated(about: string, question: number): boolean {
    return (this.#newest.get(about) ?? 0) > question;
  }

  /** Whether this answer counts; from then on, earlier ones do not. */
  takes(about: string, question: number): boolean {
    if (this.isOutdated(about, question)) return false;
    this.#newest.set(about, question);
    return true;
  }
}

const orders = new WeakMap<Session, AnswerOrder>();

/** The order of all answers about one open wallet. */
export const answerOrderOf = (session: Session): AnswerOrder => {
  const order = orders.get(session) ?? new AnswerOrder();
  orders.set(session, order);
  return order;
};
