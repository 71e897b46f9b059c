/**
 * The interface of the bridge: the seven objects that are exposed to the page.
 *
 * The page imports these types (through `#app/bridge.ts`), and every module of the bridge is checked against them. A
 * member returns a value, a promise, or a stream; unless its comment says otherwise, a promise rejects with a
 * `ShimmedError`. Every daemon call takes the `ClientKey` of its service first, and fails without reaching the daemon
 * when the key belongs to another service or its wallet was closed.
 *
 * To add a call, declare it in its feature's module in `surface/`, add what it takes to `argumentTable.ts`, and
 * implement it in the module of the same name beside this one. A new feature gets both modules; add it to
 * `WalletBridge` or `Bridge` below and to `createBridge` in `index.ts`.
 */
import type { ApplicationCalls } from "./surface/application.ts";
import type { ProposalCalls } from "./surface/civara.ts";
import type { ConfigurationCalls } from "./surface/configuration.ts";
import type { ConfirmationCalls } from "./surface/confirmation.ts";
import type { ControlCalls } from "./surface/control.ts";
import type { WalletCryptoBridge } from "./surface/crypto.ts";
import type { DaemonControlCalls } from "./surface/daemons.ts";
import type { DexBridge } from "./surface/dex.ts";
import type { FsBridge } from "./surface/files.ts";
import type { LnBridge } from "./surface/ln.ts";
import type { LoaderCalls } from "./surface/loader.ts";
import type { NotificationCalls } from "./surface/notifications.ts";
import type { QueryCalls } from "./surface/queries.ts";
import type { ServiceCalls } from "./surface/services.ts";
import type { TicketCalls } from "./surface/tickets.ts";
import type { TransactionCalls } from "./surface/transactions.ts";
import type { TrezordBridge } from "./surface/trezord.ts";
import type { VSPCalls } from "./surface/vsp.ts";

export type WalletBridge = ApplicationCalls &
  ConfigurationCalls &
  ConfirmationCalls &
  DaemonControlCalls &
  VSPCalls &
  ProposalCalls &
  ServiceCalls &
  TransactionCalls &
  QueryCalls &
  ControlCalls &
  TicketCalls &
  LoaderCalls &
  NotificationCalls & {
    /** The daemon's transaction types by name. */
    TransactionType: { REGULAR: 0; TICKET_PURCHASE: 1; VOTE: 2; REVOCATION: 3; COINBASE: 4 };
  };

export type Bridge = {
  fs: FsBridge;
  wallet: WalletBridge;
  walletCrypto: WalletCryptoBridge;
  dex: DexBridge;
  ln: LnBridge;
  civara: ProposalCalls;
  trezord: TrezordBridge;
};
