/**
 * Stands in for the library of the generated schemas when programs are bundled. Reading the schemas takes longer than all
 * the rest of the bridge's start, and the first screen needs no daemon, so they are read at the first call.
 */
import defer * as library from "@bufbuild/protobuf/codegenv2";

type Library = typeof library;

/** An object with the properties of the object that `read` returns; the `known` ones need no reading. */
const lazily = <T extends object>(read: () => T, known: Partial<T> = {}): T => {
  let found: T | undefined;
  const get = (_target: T, name: string | symbol) => {
    if (Object.hasOwn(known, name)) return Reflect.get(known, name);
    found ??= read();
    return Reflect.get(found, name);
  };
  return new Proxy(known as T, { get });
};

export const fileDesc: Library["fileDesc"] = (...encoded) => lazily(() => library.fileDesc(...encoded));

export const serviceDesc = ((...place) => {
  const read = () => library.serviceDesc(...place);
  // the bridge's modules read this property when they load
  return lazily(read, { method: lazily(() => read().method) });
}) as Library["serviceDesc"];

// messages are decoded with the real schemas: these objects would be slower
export const messageDesc = ((...place) => library.messageDesc(...place)) as Library["messageDesc"];
export const enumDesc: Library["enumDesc"] = (...place) => library.enumDesc(...place);
