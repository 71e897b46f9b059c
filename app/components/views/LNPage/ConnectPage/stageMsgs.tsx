import type { ReactNode } from "react";
import {
  LNWALLET_STARTUPSTAGE_CONNECT,
  LNWALLET_STARTUPSTAGE_SCBRESTORE,
  LNWALLET_STARTUPSTAGE_STARTUPSYNC,
  LNWALLET_STARTUPSTAGE_STARTZERIRA,
  LNWALLET_STARTUPSTAGE_UNLOCK,
} from "#app/actions/LNActions.ts";
import { T } from "#app/i18n/T.tsx";

/** The description of each stage of the node's start, in their order. */
export const stageMsgs: Readonly<Record<string, ReactNode>> = {
  [LNWALLET_STARTUPSTAGE_STARTZERIRA]: <T id="ln.startupStage.startZerira" m="Starting tavlnd" />,
  [LNWALLET_STARTUPSTAGE_UNLOCK]: <T id="ln.startupStage.unlock" m="Unlocking LN wallet" />,
  [LNWALLET_STARTUPSTAGE_CONNECT]: <T id="ln.startupStage.connect" m="Connecting to tavlnd" />,
  [LNWALLET_STARTUPSTAGE_STARTUPSYNC]: <T id="ln.startupStage.startupSync" m="Syncing LN wallet to network" />,
  [LNWALLET_STARTUPSTAGE_SCBRESTORE]: <T id="ln.startupStage.scbRestore" m="Restoring backup" />,
};
