/**
 * Slices as tables: the fields with their types and initial values, and one row for each action type that changes some
 * of them.
 *
 * A row is either the changed fields themselves, or a function that returns them for an action. Fields that a row does
 * not name stay unchanged, and `undefined` stands for "none".
 */
import { errorText } from "#app/helpers/errors.ts";

/** An action without payload. */
export type Bare = Record<never, never>;

/** The payload of every failure. */
export type Failure = { error?: unknown };

/** The payloads of the three actions of each request in `Family`. */
export type Requests<Family extends string, Answer = Bare> = Record<`${Family}_ATTEMPT`, Bare> &
  Record<`${Family}_SUCCESS`, Answer> &
  Record<`${Family}_FAILED`, Failure>;

/**
 * The fields of a slice with their initial values. Those of `wallet` belong to one open wallet: they are all reset when
 * it closes and before the next one loads. Those of `application` are kept as long as the page.
 */
export type Fields = { application: object; wallet: object };
export type StateOf<F extends Fields> = F["application"] & F["wallet"];

/** A field without an initial value. */
export const none = <T>(): T | undefined => undefined;

export type Rule<S, Payload> = Partial<S> | ((action: Payload, state: S) => Partial<S>);
/** An action that changes no slice has no row: its payload is only declared for the commands that dispatch it. */
export type Rules<S, Payloads> = { [Type in keyof Payloads]?: Rule<S, Payloads[Type]> };

/** Checks that a row's function returns no unknown fields, which TypeScript does not do. */
type UnknownField<S, Row> = Row extends (...args: never[]) => infer Changes
  ? Changes extends unknown
    ? Exclude<keyof Changes, keyof S>
    : never
  : never;
type KnownFields<S, R> = {
  [Type in keyof R]: [UnknownField<S, R[Type]>] extends [never] ? R[Type] : { unknownField: UnknownField<S, R[Type]> };
};

export type Slice<S> = { (state: S | undefined, action: { type: string }): S; initial: S };

/** The actions that reset the wallet's fields, however the closing ended. */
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
 * Joins several parts, each with its own fields, into one slice. An action may have a row in any number of parts; a row
 * reads and changes only the fields of its own part.
 */
export const joinSlices = <Parts extends { initial: object }[]>(...parts: Parts): Slice<StateOfParts<Parts>> => {
  type S = StateOfParts<Parts>;
  const reducers = parts as unknown as Slice<S>[];
  const initial = Object.assign({}, ...parts.map((part) => part.initial)) as S;
  const reduce = (state: S = initial, action: { type: string }): S =>
    reducers.reduce((joined, reducer) => reducer(joined, action), state);
  return Object.assign(reduce, { initial });
};

/** Returns the same record when no field differs, so that nothing renders again. */
const changed = <S extends object>(state: S, changes: Partial<S>): S => {
  for (const field in changes) if (!Object.is(state[field], changes[field])) return { ...state, ...changes };
  return state;
};

/**
 * The three rows of a request: `running` is true while it runs, `error` (if given) holds the text of its last failure,
 * and `answer` (if given) the payload field of the same name.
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
