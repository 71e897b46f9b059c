/**
 * What the page hands to the bridge is data, and functions to call back. An object with functions in it could pass for
 * a text until it is used (`{ toString, replace }`), and put something else into a question than it showed before.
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
  // getters could answer differently each time
  const fields = Object.values(Object.getOwnPropertyDescriptors(value));
  return isPlain(value) && fields.every((field) => "value" in field && isData(field.value, depth + 1));
};

type Calls = Readonly<Record<string, unknown>>;

/** The same object; each of its functions refuses arguments that are neither data nor functions to call back. */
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
