/** A bridge that writes down what it is asked, and answers what the components need. Nothing leaves the gallery. */
const answers: Record<string, (...args: never[]) => unknown> = {
  getNextAddress: async () => ({ address: "TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd", publicKey: "" }),
};

const pretended = (object: string) =>
  new Proxy(
    {},
    {
      get:
        (_, member) =>
        (...args: never[]) => {
          console.info(`${object}.${String(member)}`, ...args);
          return answers[String(member)]?.(...args);
        },
    },
  );

const objects = ["fs", "wallet", "walletCrypto", "dex", "ln", "civara", "trezord"];
Object.assign(globalThis, Object.fromEntries(objects.map((name) => [name, pretended(name)])));
