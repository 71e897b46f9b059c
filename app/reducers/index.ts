/** All slices of the store under their keys. */

import { control } from "./control.ts";
import { daemon } from "./daemon.ts";
import { dex } from "./dex.ts";
import { governance } from "./governance.ts";
import { grpc } from "./grpc.ts";
import { ledger } from "./ledger.ts";
import { ln } from "./ln.ts";
import { locales } from "./locales.ts";
import { notifications } from "./notifications.ts";
import { router } from "./router.ts";
import { settings } from "./settings.ts";
import { sidebar } from "./sidebar.ts";
import { snackbar } from "./snackbar.ts";
import { statistics } from "./statistics.ts";
import { trezor } from "./trezor.ts";
import { version } from "./version.ts";
import { vsp } from "./vsp.ts";
import { walletLoader } from "./walletLoader.ts";

/**
 * Gathers the slices in one object, from which the store's keys are taken. The shorthand makes
 * each key equal to the imported name, so renaming an import also renames the key that readers of
 * the state use. A new slice needs both an import and an entry here.
 */
export const slices = {
  grpc,
  walletLoader,
  notifications,
  control,
  version,
  settings,
  daemon,
  locales,
  dex,
  sidebar,
  snackbar,
  statistics,
  governance,
  trezor,
  ledger,
  ln,
  vsp,
  router,
};
