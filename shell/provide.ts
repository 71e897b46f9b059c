import Module from "node:module";

type Loader = { _load: (name: string, ...rest: unknown[]) => unknown };

/** Makes `require("electron")` return this module in every script of this thread. */
export const provideElectron = (electron: object): void => {
  const loader = Module as unknown as Loader;
  const load = loader._load;
  loader._load = (name, ...rest) => (name === "electron" ? electron : load.call(loader, name, ...rest));
};
