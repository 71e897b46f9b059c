/** Builds once for all the applications that the tests start. */
import { buildAll } from "../../scripts/build.mjs";

export const setup = async (): Promise<void> => {
  await buildAll();
};
