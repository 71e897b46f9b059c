/**
 * The union of all actions with their payloads.
 *
 * Each slice declares the actions of its feature, also those that change no state: so a misspelt action is a type error
 * where it is dispatched. If several slices declare the same action, its payload has the fields of all of them.
 */
import type { ControlPayloads } from "#app/reducers/control.ts";
import type { DaemonPayloads } from "#app/reducers/daemon.ts";
import type { DexPayloads } from "#app/reducers/dex.ts";
import type { GovernancePayloads } from "#app/reducers/governance.ts";
import type { GrpcPayloads } from "#app/reducers/grpc.ts";
import type { LedgerPayloads } from "#app/reducers/ledger.ts";
import type { LnPayloads } from "#app/reducers/ln.ts";
import type { NotificationsPayloads } from "#app/reducers/notifications.ts";
import type { RouterPayloads } from "#app/reducers/router.ts";
import type { SettingsPayloads } from "#app/reducers/settings.ts";
import type { SidebarPayloads } from "#app/reducers/sidebar.ts";
import type { SnackbarPayloads } from "#app/reducers/snackbar.ts";
import type { StatisticsPayloads } from "#app/reducers/statistics.ts";
import type { TrezorPayloads } from "#app/reducers/trezor.ts";
import type { VersionPayloads } from "#app/reducers/version.ts";
import type { VspPayloads } from "#app/reducers/vsp.ts";
import type { WalletLoaderPayloads } from "#app/reducers/walletLoader.ts";

export type Payloads = ControlPayloads &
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
