/** Assembles the bridge's seven objects from their groups of calls; each group has a module of its own. */

import { TransactionType } from "#app/middleware/transactionRecords.ts";
import { applicationCalls, type Desktop } from "./application.ts";
import { pageArguments } from "./argumentTable.ts";
import { createCallLog } from "./callLog.ts";
import { createChosenPaths } from "./chosenPaths.ts";
import { proposalCalls } from "./civara.ts";
import { configurationCalls } from "./configuration.ts";
import { createConfirmations } from "./confirmation.ts";
import { controlCalls } from "./control.ts";
import { createCredentials } from "./credentials.ts";
import { walletCrypto } from "./crypto.ts";
import { daemonCalls } from "./daemons.ts";
import { dexCalls } from "./dex.ts";
import { fileCalls, pageFiles } from "./files.ts";
import { lnCalls } from "./ln.ts";
import { loaderCalls } from "./loader.ts";
import type { MainProcess } from "./mainProcess.ts";
import { notificationCalls } from "./notifications.ts";
import { checkCalls } from "./pageArguments.ts";
import { queryCalls } from "./queries.ts";
import { serviceCalls } from "./services.ts";
import type { Bridge } from "./surface.ts";
import { ticketCalls } from "./tickets.ts";
import { transactionCalls } from "./transactions.ts";
import { trezordCalls } from "./trezord.ts";
import { vspCalls } from "./vsp.ts";

/**
 * The confirmations, chosen paths and credentials are made once for each bridge, and the same
 * instances go to several groups. A path that is chosen through one group therefore counts in the
 * others that received `paths`; separate instances would break that.
 */
export const createBridge = (main: MainProcess, desktop: Desktop): Bridge => {
  const callLog = createCallLog(main);
  const confirmations = createConfirmations(main);
  const paths = createChosenPaths(main);
  const credentials = createCredentials();
  const configuration = configurationCalls(paths, credentials);
  const daemons = daemonCalls(main, callLog, confirmations, paths, credentials);
  const transactions = transactionCalls(callLog);
  const vsps = vspCalls(main, callLog, confirmations, daemons);
  // These calls appear twice in the bridge: as the object `civara`, and spread into `wallet`.
  const civara = { ...proposalCalls(callLog, transactions), parseProposal: main.invocable("parse-proposal") };
  // The unrestricted calls stay inside: `lnCalls` gets them for channel backups, which need
  // neither a name ending with .csv nor the first bytes of a firmware. The page gets the narrower
  // calls that `pageFiles` makes of them.
  const files = fileCalls(main, paths, confirmations);
  // Where two spread groups have a member of the same name, the later one wins, so the order
  // matters as soon as names collide.
  const bridge: Bridge = {
    fs: pageFiles(files),
    wallet: {
      ...applicationCalls(main, callLog, desktop, paths, credentials),
      ...configuration,
      onConfirmationDialogCallbacks: confirmations.onConfirmationDialogCallbacks,
      ...daemons,
      ...vsps,
      ...civara,
      ...serviceCalls(callLog, credentials),
      ...transactions,
      ...queryCalls(callLog),
      ...controlCalls(confirmations),
      ...ticketCalls(vsps),
      ...loaderCalls(callLog, confirmations, configuration, credentials),
      ...notificationCalls(callLog),
      TransactionType,
    },
    walletCrypto,
    dex: dexCalls(main, credentials),
    ln: lnCalls(main, confirmations, files, credentials),
    civara,
    trezord: trezordCalls(main),
  };
  // The groups were handed each other's functions before this step, so their calls among
  // themselves don't pass through `checkCalls`; calls made through the returned objects do. The
  // result of `Object.fromEntries` has lost the names' types, hence the cast.
  return Object.fromEntries(
    Object.entries(bridge).map(([name, members]) => [
      name,
      checkCalls(name, members, pageArguments[name as keyof Bridge]),
    ]),
  ) as Bridge;
};
