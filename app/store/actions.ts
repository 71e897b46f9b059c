/**
 * Every action there is, with what it carries.
 *
 * A slice declares what it reads beside its rules; an action that several slices read carries all of it. What no slice
 * reads stands here, so that a mistyped action is an error where it is announced.
 */
import type { UsedVSP } from "#app/constants/config.ts";
import type { Network } from "#app/constants/quelmont.ts";
import type { UnspentOutput } from "#app/constants/records.ts";
import type { ControlPayloads } from "#app/reducers/control.ts";
import type { DaemonPayloads } from "#app/reducers/daemon.ts";
import type { DexPayloads } from "#app/reducers/dex.ts";
import type { GovernancePayloads } from "#app/reducers/governance.ts";
import type { GrpcPayloads } from "#app/reducers/grpc.ts";
import type { LedgerPayloads } from "#app/reducers/ledger.ts";
import type { LnPayloads } from "#app/reducers/ln.ts";
import type { NotificationsPayloads } from "#app/reducers/notifications.ts";
import type { SettingsPayloads } from "#app/reducers/settings.ts";
import type { SidebarPayloads } from "#app/reducers/sidebar.ts";
import type { SnackbarPayloads } from "#app/reducers/snackbar.ts";
import type { StatisticsPayloads } from "#app/reducers/statistics.ts";
import type { TrezorPayloads } from "#app/reducers/trezor.ts";
import type { VersionPayloads } from "#app/reducers/version.ts";
import type { VspPayloads } from "#app/reducers/vsp.ts";
import type { WalletLoaderPayloads } from "#app/reducers/walletLoader.ts";
import type { RouterPayloads } from "./router.ts";
import type { Bare, Failure, Requests } from "./slice.ts";

/** Request families of which no slice reads every action. */
type RequestFamily =
  | "ABANDONTRANSACTION"
  | "CLOSEDAEMON"
  | "CLOSEWALLET"
  | "COMPARE_INVENTORY"
  | "CREATEWALLET"
  | "CREATEWATCHONLYWALLET"
  | "DECODESEED"
  | "DELETE_VAVA"
  | "DEX_LAUNCH_WINDOW"
  | "DEX_SETWALLET_PASSWORD"
  | "DEX_STARTUP"
  | "DISCOVERAVAILABLEVSPS"
  | "GENERATESEED"
  | "GETACCOUNTMIXERSERVICE"
  | "GETACCOUNTNUMBER"
  | "GETACCOUNTS"
  | "GETAGENDASERVICE"
  | "GETAGENDAS"
  | "GETALLAGENDAS"
  | "GETBALANCE"
  | "GETBESTBLOCK"
  | "GETDECODEMSGSERVICE"
  | "GETMESSAGEVERIFICATIONSERVICE"
  | "GETNEXTCHANGEADDRESS"
  | "GETPEERINFO"
  | "GETSTAKEINFO"
  | "GETSTARTUPTRANSACTIONS"
  | "GETSTARTUPWALLETINFO"
  | "GETTICKETBUYERSERVICE"
  | "GETTICKETPRICE"
  | "GETTICKETSHEATMAPSTATS"
  | "GETTREASURY_BALANCE"
  | "GETTREASURY_POLICIES"
  | "GETTSPEND_POLICIES"
  | "GETUNSPENTUNEXPIREDVSPTICKETS"
  | "GETVOTECHOICES"
  | "GETVOTINGSERVICE"
  | "GETVSPTICKETSTATUS"
  | "GETVSPTRACKEDTICKETS"
  | "GETWALLETSEEDSVC"
  | "GETWALLETSERVICE"
  | "LDG_CONNECT"
  | "LNWALLET_ADDWATCHTOWER"
  | "LNWALLET_CLOSECHANNEL"
  | "LNWALLET_CONNECT"
  | "LNWALLET_CREATEACCOUNT"
  | "LNWALLET_EXPORTBACKUP"
  | "LNWALLET_FUNDWALLET"
  | "LNWALLET_GETNETWORKINFO"
  | "LNWALLET_GETTRANSACTIONS"
  | "LNWALLET_GET_AUTOPILOT_STATUS"
  | "LNWALLET_LISTWATCHTOWERS"
  | "LNWALLET_MODIFY_AUTOPILOT_STATUS"
  | "LNWALLET_OPENCHANNEL"
  | "LNWALLET_REMOVEWATCHTOWER"
  | "LNWALLET_SCBRESTORE"
  | "LNWALLET_SCBRESTOREUNPACK"
  | "LNWALLET_STARTUPSYNC"
  | "LNWALLET_STARTZERIRA"
  | "LNWALLET_UNLOCK"
  | "LNWALLET_VERIFYBACKUP"
  | "LNWALLET_WITHDRAWWALLET"
  | "LOADER"
  | "LOCKACCOUNT"
  | "OPENWALLET"
  | "PUBLISHUNMINEDTRANSACTIONS"
  | "RELOCKACCOUNTS"
  | "SETACCOUNTPASSPHRASE"
  | "STOPMIXER"
  | "STOPTICKETBUYER"
  | "SYNC_DAEMON"
  | "UNLOCKACCOUNT"
  | "UPDATEVOTECHOICE"
  | "VALIDATEMASTERPUBKEY"
  | "WALLETREMOVED";

type Others = {
  CLOSEWALLET_ATTEMPT: Bare;
  CREATEWALLET_ATTEMPT: { existing?: boolean };
  CREATEWALLET_GOBACK: Bare;
  CREATE_WALLET_ATTEMPT: Bare;
  CREATE_WALLET_ERROR: Failure;
  DECODERAWTXS_SUCCESS: { decodedTx: unknown; hash: string };
  /** comes before `GETVSPSPUBKEYS_SUCCESS` or `_FAILED`, in place of an attempt of that name */
  GETAVAILABLEVSP_ATTEMPT: Bare;
  LISTUNSPENTOUTPUTS_ATTEMPT: Bare;
  LISTUNSPENTOUTPUTS_COMPLETE: { outputs: UnspentOutput[] };
  LISTUNSPENTOUTPUTS_FAILED: Failure;
  LNWALLET_PAYSTREAM_CREATED: { payStream?: unknown };
  OPENWALLET_INPUT: Failure;
  OPENWALLET_FAILED_INPUT: Failure;
  STARTRPC_FAILED: Failure;
  STOP_UNFINISHED_WALLET_FAILED: Failure;
  TRZ_CANCELOPERATION_FAILED: Failure;
  TRZ_WORD_CANCELED: Failure;
  UPDATE_USED_VSPS: { usedVSPs: UsedVSP[] };
  WALLETCREATED: { createNewWallet?: boolean; isTrezor?: boolean; isLedger?: boolean };
  WALLETREADY: { network?: Network };
  WALLETREMOVED: Bare;
  WALLET_WARNING: { warning?: string };
  /** a wallet starts to open: whatever the last one left is dropped */
  SESSION_OPENED: Bare;
  /** the open wallet closes: its commands, timers and streams end here, its state at `CLOSEWALLET_…` */
  SESSION_ENDED: Bare;
};

export type Payloads = Requests<RequestFamily> &
  Others &
  ControlPayloads &
  DaemonPayloads &
  DexPayloads &
  GovernancePayloads &
  GrpcPayloads &
  LedgerPayloads &
  LnPayloads &
  NotificationsPayloads &
  RouterPayloads &
  SettingsPayloads &
  SidebarPayloads &
  SnackbarPayloads &
  StatisticsPayloads &
  TrezorPayloads &
  VersionPayloads &
  VspPayloads &
  WalletLoaderPayloads;

export type ActionType = keyof Payloads;
export type Action = { [Type in ActionType]: { type: Type } & Payloads[Type] }[ActionType];
