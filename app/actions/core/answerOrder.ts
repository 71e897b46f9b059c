import { perSession, type Session } from "#app/store/index.ts";

/**
 * Keeps a late answer from overwriting a newer one. Number each request before sending it: of two answers about the
 * same thing, the one to the later request wins, in whatever order they arrive.
 */
export class AnswerOrder {
  #asked = 0;
  readonly #newest = new Map<string, number>();

  ask(): number {
    this.#asked += 1;
    return this.#asked;
  }

  /** Whether the answer to a later request has already arrived. */
  isOutdated(about: string, question: number): boolean {
    return (this.#newest.get(about) ?? 0) > question;
  }

  /** Returns true if this answer is the newest so far. Answers to earlier requests are then refused. */
  accept(about: string, question: number): boolean {
    if (this.isOutdated(about, question)) return false;
    this.#newest.set(about, question);
    return true;
  }
}

/** The order of all answers about one open wallet. */
export const answerOrderOf = perSession(() => new AnswerOrder());

/** Sends a request, and returns its answer, or undefined if a later request about the same was answered before. */
export const newestAnswer = async <Answer>(
  session: Session,
  about: string,
  request: () => Promise<Answer>,
): Promise<Answer | undefined> => {
  const order = answerOrderOf(session);
  const question = order.ask();
  const answer = await request();
  return order.accept(about, question) ? answer : undefined;
};
