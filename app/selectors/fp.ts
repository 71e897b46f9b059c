/**
 * What selectors are built from, and small utilities for lists and records, the data argument last.
 *
 * "Set" is any value but false, 0, NaN, the empty text, null and undefined. No function here caches its result or
 * modifies its arguments: for memoised lists use `./createSelector.ts`.
 */
import { cloneDeep } from "es-toolkit";

export { cloneDeep };

type Reader<Args extends unknown[] = never[], Result = unknown> = (...args: Args) => Result;
type Results<Readers extends readonly Reader[]> = { [At in keyof Readers]: ReturnType<Readers[At]> };
type IfSet<Value> = Exclude<Value, false | 0 | "" | null | undefined>;

export const not =
  <Args extends unknown[]>(selector: Reader<Args>) =>
  (...args: Args): boolean =>
    !selector(...args);

export const bool =
  <Args extends unknown[]>(selector: Reader<Args>) =>
  (...args: Args): boolean =>
    Boolean(selector(...args));

/** Returns the first set result, or false. */
export const or =
  <Args extends unknown[], Readers extends Reader<Args>[]>(...selectors: Readers & Reader<Args>[]) =>
  (...args: Args): IfSet<ReturnType<Readers[number]>> | false => {
    for (const selector of selectors) {
      const result = selector(...args);
      if (result) return result as IfSet<ReturnType<Readers[number]>>;
    }
    return false;
  };

/** Returns the first selector's result if every result is set, or false. */
export const and =
  <Args extends unknown[], First>(first: Reader<Args, First>, ...others: Reader<Args>[]) =>
  (...args: Args): IfSet<First> | false => {
    const result = first(...args);
    return result && others.every((selector) => selector(...args)) ? (result as IfSet<First>) : false;
  };

/** For results that are plain values: recalculates at every call. */
export const createSelectorEager =
  <Readers extends Reader[] | [], Result>(inputs: Readers, rule: (...results: Results<Readers>) => Result) =>
  (...args: Parameters<Readers[number]>): Result =>
    rule(...(inputs.map((input: Reader) => input(...(args as never[]))) as Results<Readers>));

type Key = string | number;
type List<T> = readonly T[] | null | undefined;

/** Keys a list by the value of a field; of two elements with the same value the later one is kept. */
export const keyBy =
  <Field extends string>(field: Field) =>
  <T extends Record<Field, Key | null | undefined>>(list: List<T>): Record<Key, T> =>
    Object.fromEntries((list ?? []).map((element) => [element[field], element]));

export const mapArray = <T, Field extends keyof T & string>(list: List<T>, field: Field): Record<Key, T> =>
  Array.isArray(list) ? Object.fromEntries(list.map((element) => [element[field], element])) : {};

export const get =
  (path: Key | readonly Key[]) =>
  (record: unknown): unknown =>
    [path].flat().reduce((value: unknown, key) => (value as Record<Key, unknown> | null | undefined)?.[key], record);

export const compose =
  <Args extends unknown[], Between, Result>(outer: (value: Between) => Result, inner: Reader<Args, Between>) =>
  (...args: Args): Result =>
    outer(inner(...args));

export const eq =
  <T>(value: T) =>
  (other: unknown): other is T =>
    value === other || (Number.isNaN(value) && Number.isNaN(other));

export const find =
  <T>(test: (element: T) => unknown) =>
  (list: List<T>): T | undefined =>
    list?.find((element) => test(element));

export const map =
  <T, Result>(rule: (element: T) => Result) =>
  (list: List<T>): Result[] =>
    (list ?? []).map((element) => rule(element));

export const reduce =
  <T, Result>(step: (running: Result, element: T) => Result, initial: Result) =>
  (list: List<T>): Result =>
    (list ?? []).reduce((running, element) => step(running, element), initial);

export const some =
  <T>(test: (element: T) => unknown) =>
  (list: List<T>): boolean =>
    Boolean(list?.some((element) => test(element)));

export const uniq = <T>(list: List<T>): T[] => [...new Set(list)];

export const isNumber = (value: unknown): value is number => typeof value === "number";
