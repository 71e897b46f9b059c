/**
 * Checks the arguments that the page passes to the bridge: only data and callbacks are accepted. An object with
 * functions could imitate a text (`{ toString, replace }`), and show another content in a confirmation than the one
 * that is used later.
 */

const isPlain = (value: object): boolean => {
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
};

const isData = (value: unknown, depth = 0): boolean => {
  if (typeof value === "function" || depth > 20) return false;
  if (typeof value !== "object" || value === null) return true;
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer || value instanceof Date) return true;
  if (Array.isArray(value)) return value.every((entry) => isData(entry, depth + 1));
  // getters are rejected, because they could return something else each time
  const fields = Object.values(Object.getOwnPropertyDescriptors(value));
  return isPlain(value) && fields.every((field) => "value" in field && isData(field.value, depth + 1));
};

type Calls = Readonly<Record<string, unknown>>;

/** Wraps all functions of an object, so that they reject arguments that are neither data nor callbacks. */
export const withCheckedArguments = <Members extends object>(members: Members): Members =>
  Object.fromEntries(
    Object.entries(members as Calls).map(([name, member]) => [
      name,
      typeof member !== "function"
        ? member
        : (...args: unknown[]) => {
            if (args.every((arg) => typeof arg === "function" || isData(arg))) return member(...args);
            throw new TypeError(`${name} takes plain data only`);
          },
    ]),
  ) as Members;
