/**
 * Checks data from outside where they enter, so that nothing behind that place has to. A list loses its malformed
 * records, each of which would otherwise hide the good ones; anything else of a wrong form is an error.
 */
import * as v from "valibot";
import { shortRemark } from "./strings.ts";

const reasonOf = ([issue]: [v.BaseIssue<unknown>, ...unknown[]]): string => {
  const path = v.getDotPath(issue);
  // contains the wrong value
  const message = shortRemark(issue.message);
  return path ? `${path}: ${message}` : message;
};

/** Returns the value in the schema's form. The error names the source, and the first wrong field. */
export const checked = <Schema extends v.GenericSchema>(
  schema: Schema,
  value: unknown,
  source: string,
): v.InferOutput<Schema> => {
  const result = v.safeParse(schema, value);
  if (!result.success) throw new Error(`Unexpected answer from ${source}: ${reasonOf(result.issues)}`);
  return result.output;
};

/** The well-formed values, with their keys. One line in the log says how many were left out, and why the first was. */
const wellFormed = <Schema extends v.GenericSchema>(
  schema: Schema,
  values: object,
): [string, v.InferOutput<Schema>][] => {
  const reasons: string[] = [];
  const kept = Object.entries(values).flatMap(([key, value]): [string, v.InferOutput<Schema>][] => {
    const result = v.safeParse(schema, value);
    if (result.success) return [[key, result.output]];
    reasons.push(`${key}: ${reasonOf(result.issues)}`);
    return [];
  });
  if (reasons.length > 0) console.error(`Left out ${reasons.length} malformed records, the first is ${reasons[0]}`);
  return kept;
};

/** Twice the tickets that can vote. The page would hang while it looked at millions of records. */
const MAX_RECORDS = 100_000;

/** A list without its malformed records. */
export const listOf = <Schema extends v.GenericSchema>(record: Schema) =>
  v.pipe(
    v.custom<unknown[]>(Array.isArray, "Invalid type: Expected Array"),
    v.maxLength(MAX_RECORDS),
    v.transform((values) => wellFormed(record, values).map(([, value]) => value)),
  );

/** `v.object` accepts a list too, if all fields are optional. */
export const plainObject = v.custom<object>(
  (value) => typeof value === "object" && value !== null && !Array.isArray(value),
  "Invalid type: Expected Object",
);

/** Records by key, without the malformed ones. Any text can be a key, also "constructor". */
export const recordsOf = <Schema extends v.GenericSchema>(record: Schema) =>
  v.pipe(
    plainObject,
    v.check((values) => Object.keys(values).length <= MAX_RECORDS, "Too many records"),
    v.transform((values): Record<string, v.InferOutput<Schema>> => Object.fromEntries(wellFormed(record, values))),
  );

/** A count, a height or a time in Unix seconds. Larger numbers are no dates that JavaScript can show. */
export const uint32 = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(0xffff_ffff));
