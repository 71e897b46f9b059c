/** A bridge that only writes down what it is asked: nothing leaves the gallery. */
const silent = (object: string) =>
  new Proxy(
    {},
    {
      get:
        (_, member) =>
        (...args: unknown[]) =>
          console.info(`${object}.${String(member)}`, ...args),
    },
  );

const objects = ["fs", "wallet", "walletCrypto", "dex", "ln", "civara", "trezord"];
Object.assign(globalThis, Object.fromEntries(objects.map((name) => [name, silent(name)])));
