/** Checks what the page passes to the bridge, with the table in `argumentTable.ts`. */
import { type GenericSchema, getDotPath, safeParse } from "valibot";

type Call = (...args: unknown[]) => unknown;

const checked = (name: string, schema: GenericSchema, args: unknown[]): unknown[] => {
  const { success, output, issues } = safeParse(schema, args, { abortEarly: true });
  // an argument that was omitted stays so
  if (success) return (output as unknown[]).slice(0, args.length);
  // the value is not repeated, because it may be a secret
  throw new TypeError(`${name} can't take argument ${getDotPath(issues[0])}: expected ${issues[0].expected}`);
};

/**
 * Returns the same object, whose functions throw unless the page passes what they take. They get copies of the arguments.
 */
export const checkCalls = <Members extends object>(
  owner: string,
  members: Members,
  checks: Readonly<Record<string, GenericSchema>>,
): Members =>
  Object.fromEntries(
    Object.entries(members).map(([name, member]) => [
      name,
      typeof member === "function"
        ? (...args: unknown[]) => (member as Call)(...checked(`${owner}.${name}`, checks[name], args))
        : member,
    ]),
  ) as Members;
