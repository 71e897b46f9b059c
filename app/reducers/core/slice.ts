/**
 * Slices as tables: the fields with their types and first values, and one row per action type that changes some.
 *
 * A row is the changed fields themselves, or a function of the action that gives them. A field that a row does not name
 * stays as it is, and `undefined` stands for "none".
 */
import { errorText } from "#app/helpers/errors.ts";

/** An action without payload. */
export type Bare = Record<never, never>;

/** What every failure carries. */
export type Failure = { error?: unknown };

/** What the three actions of the request families `Family` carry. */
export type Requests<Family extends string, Answer = Bare> = Record<`${Family}_ATTEMPT`, Bare> &
  Record<`${Family}_SUCCESS`, Answer> &
  Record<`${Family}_FAILED`, Failure>;

/**
 * The fields of a slice with their first values. Those of `wallet` belong to one open wallet: they are replaced together
 * when it closes and before the next one loads. Those of `application` live as long as the page.
 */
export type Fields = { application: object; wallet: object };
export type StateOf<F extends Fields> = F["application"] & F["wallet"];

/** A field that starts without a value. */
export const none = <T>(): T | undefined => undefined;

export type Rule<S, Payload> = Partial<S> | ((action: Payload, state: S) => Partial<S>);
/** An action that no slice reads has no row: it is declared for the commands that dispatch it. */
export type Rules<S, Payloads> = { [Type in keyof Payloads]?: Rule<S, Payloads[Type]> };

/** The changes of a function are not checked for unknown fields by the language itself. */
type UnknownField<S, Row> = Row extends (...args: never[]) => infer Changes
  ? Changes extends unknown
    ? Exclude<keyof Changes, keyof S>
    : never
  : never;
type KnownFields<S, R> = {
  [Type in keyof R]: [UnknownField<S, R[Type]>] extends [never] ? R[Type] : { unknownField: UnknownField<S, R[Type]> };
};

export type Slice<S> = { (state: S | undefined, action: { type: string }): S; initial: S };

/** However a wallet's end went, these leave nothing of it behind. */
const WALLET_ENDS = ["CLOSEWALLET_SUCCESS", "CLOSEWALLET_FAILED", "SESSION_OPENED"];

export const slice = <F extends Fields, R extends object>(
  fields: F,
  rules: R & KnownFields<StateOf<F>, R>,
): Slice<StateOf<F>> => {
  type S = StateOf<F>;
  const initial: S = { ...fields.application, ...fields.wallet };
  const table = new Map(Object.entries(rules)) as Map<string, Rule<S, { type: string }>>;
  const reduce = (state: S = initial, action: { type: string }): S => {
    const cleared = WALLET_ENDS.includes(action.type) ? changed<S>(state, fields.wallet) : state;
    const rule = table.get(action.type);
    return rule ? changed(cleared, typeof rule === "function" ? rule(action, cleared) : rule) : cleared;
  };
  return Object.assign(reduce, { initial });
};

type StateOfParts<Parts> = Parts extends [{ initial: infer Part }, ...infer Others]
  ? Part & StateOfParts<Others>
  : unknown;

/**
 * One slice of several that each have their own fields. An action may have a row in any number of them; a row sees and
 * changes the fields of its own part only.
 */
export const joinSlices = <Parts extends { initial: object }[]>(...parts: Parts): Slice<StateOfParts<Parts>> => {
  type S = StateOfParts<Parts>;
  const reducers = parts as unknown as Slice<S>[];
  const initial = Object.assign({}, ...parts.map((part) => part.initial)) as S;
  const reduce = (state: S = initial, action: { type: string }): S =>
    reducers.reduce((joined, reducer) => reducer(joined, action), state);
  return Object.assign(reduce, { initial });
};

/** The same record when no field differs, so that nothing is drawn again. */
const changed = <S extends object>(state: S, changes: Partial<S>): S => {
  for (const field in changes) if (!Object.is(state[field], changes[field])) return { ...state, ...changes };
  return state;
};

/**
 * The three rows of a request: `running` is set while it runs, `error` (when given) keeps the text of its last failure
 * and `answer` (when given) the payload field of the same name.
 */
export const request = <
  Family extends string,
  Running extends string,
  Error extends string = never,
  Answer extends string = never,
>(
  family: Family,
  running: Running,
  { error, answer }: { error?: Error; answer?: Answer } = {},
) => {
  type Row = <
    S extends Record<Running, boolean | undefined> & Record<Error, string | undefined> & Record<Answer, unknown>,
  >(
    action: object,
    state: S,
  ) => Partial<S>;
  const row =
    (isRunning: boolean, extra: (action: Failure & Record<string, unknown>) => object): Row =>
    (action) =>
      ({ [running]: isRunning, ...extra(action as Failure & Record<string, unknown>) }) as object;
  return {
    [`${family}_ATTEMPT`]: row(true, () => (error ? { [error]: undefined } : {})),
    [`${family}_SUCCESS`]: row(false, (action) => ({
      ...(error && { [error]: undefined }),
      ...(answer && { [answer]: action[answer] }),
    })),
    [`${family}_FAILED`]: row(false, (action) => (error ? { [error]: errorText(action.error) } : {})),
  } as Record<`${Family}_${"ATTEMPT" | "SUCCESS" | "FAILED"}`, Row>;
};
