/** What the daemon's services share: its options, the network, and the wallet that is open. */
import { status } from "@grpc/grpc-js";
import type { Network } from "#simnet/chain/client.ts";
import type { Player } from "#simnet/chain/player.ts";
import type { DaemonOptions } from "./options.ts";
import { walletFile } from "./options.ts";
import { Failure } from "./server.ts";
import type { Wallet } from "./wallet.ts";

export class Session {
  readonly options: DaemonOptions;
  readonly network: Network;
  readonly player: Player;
  /** Aborted when the open wallet closes: its streams end with it. */
  private closing = new AbortController();
  private open?: Wallet;

  constructor(options: DaemonOptions, network: Network, player: Player) {
    this.options = options;
    this.network = network;
    this.player = player;
  }

  get file(): string {
    return walletFile(this.options);
  }

  get isOpen(): boolean {
    return this.open !== undefined;
  }

  /** The open wallet; a call that needs one fails without. */
  get wallet(): Wallet {
    if (!this.open) throw new Failure("wallet has not been loaded", status.FAILED_PRECONDITION);
    return this.open;
  }

  start(wallet: Wallet): Wallet {
    this.open = wallet;
    this.closing = new AbortController();
    return wallet;
  }

  /** Resolves when the caller has gone; fails when the wallet closes first. */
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
