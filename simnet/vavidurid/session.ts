/** The shared state of the daemon's services: its options, the network, and the open wallet. */
import { status } from "@grpc/grpc-js";
import type { Network } from "#simnet/chain/client.ts";
import type { OrderHandler } from "#simnet/chain/orderHandler.ts";
import { Failure } from "#simnet/daemon/server.ts";
import type { DaemonOptions } from "./options.ts";
import { walletFile } from "./options.ts";
import type { Wallet } from "./wallet.ts";

export class Session {
  readonly options: DaemonOptions;
  readonly network: Network;
  readonly orderHandler: OrderHandler;
  /** Aborted when the wallet closes, which ends its streams. */
  private closing = new AbortController();
  private open?: Wallet;

  constructor(options: DaemonOptions, network: Network, orderHandler: OrderHandler) {
    this.options = options;
    this.network = network;
    this.orderHandler = orderHandler;
  }

  get file(): string {
    return walletFile(this.options);
  }

  get isOpen(): boolean {
    return this.open !== undefined;
  }

  /** The open wallet; throws when there is none. */
  get wallet(): Wallet {
    if (!this.open) throw new Failure("wallet has not been loaded", status.FAILED_PRECONDITION);
    return this.open;
  }

  start(wallet: Wallet): Wallet {
    this.open = wallet;
    this.closing = new AbortController();
    return wallet;
  }

  /** Resolves when the caller has cancelled; rejects when the wallet closes first. */
  staysOpen(signal: AbortSignal): Promise<void> {
    const closing = this.closing.signal;
    return new Promise((resolve, reject) => {
      const end = (): void => {
        signal.removeEventListener("abort", end);
        closing.removeEventListener("abort", end);
        if (signal.aborted) resolve();
        else reject(new Failure("Cancelled", status.CANCELLED));
      };
      signal.addEventListener("abort", end);
      closing.addEventListener("abort", end);
      if (signal.aborted || closing.aborted) end();
    });
  }

  close(): void {
    this.open?.close();
    this.open = undefined;
    this.closing.abort();
  }
}
