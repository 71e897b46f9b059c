/**
 * One user of the simulated exchange: a seed, a passphrase, the connected wallet, and orders. There are no other
 * traders, so an order stays open until it is cancelled.
 */

import { createHash, randomBytes, randomUUID } from "node:crypto";
import { openConfigStore } from "#app/config/store.ts";
import { required } from "#app/helpers/required.ts";
import { type Sealed, seal, unseal } from "#simnet/daemon/secrets.ts";
import { getBalance, lockAccount, type Registration, unlockAccount } from "./walletDaemon.ts";

/** An order to sell `atoms` of the coin at this price in bitcoin. */
export type Order = { id: string; atoms: number; rate: number };

/** The stored data. Secrets are encrypted with the user's passphrase. */
type Stored = { seed: Sealed; wallet: Sealed; orders: Order[] };

type User = { seed: Buffer; wallet?: Registration; isConnected: boolean };

const SEED_BYTES = 32;

export class Trader {
  private readonly stored;
  /** Undefined while nobody is logged in. */
  private user?: User;

  constructor(file: string) {
    this.stored = openConfigStore<Stored>(file);
  }

  get isInitialized(): boolean {
    return this.stored.has("seed");
  }

  get isLoggedIn(): boolean {
    return this.user !== undefined;
  }

  get isConnected(): boolean {
    return this.user?.isConnected === true;
  }

  get orders(): Order[] {
    return this.stored.get("orders", []);
  }

  /** `seed` is the user's own seed in hexadecimal digits. */
  initialize(pass: string, restored?: string | null): void {
    if (this.isInitialized) throw new Error("already initialized, login instead");
    const digits = restored?.trim();
    if (digits && !/^[\da-f]{64}$/i.test(digits)) throw new Error("invalid seed: 64 hexadecimal digits are expected");
    const seed = digits ? Buffer.from(digits, "hex") : randomBytes(SEED_BYTES);
    this.stored.set("seed", seal(seed, Buffer.from(pass)));
    this.user = { seed, isConnected: false };
  }

  private open(sealed: Sealed | undefined, pass: string): Buffer {
    const secret = sealed && unseal(sealed, Buffer.from(pass));
    if (!secret) throw new Error("incorrect password");
    return secret;
  }

  /** A login succeeds even if the wallet can't be reached. */
  async login(pass: string): Promise<void> {
    const { seed, wallet } = this.stored.values;
    this.user = { seed: this.open(seed, pass), isConnected: false };
    if (wallet) this.user.wallet = JSON.parse(this.open(wallet, pass).toString());
    await this.connect().catch(() => {});
  }

  private async connect(): Promise<Registration> {
    const { user } = this;
    if (!user) throw new Error("not logged in");
    if (!user.wallet) throw new Error("no wallet is connected");
    user.isConnected = false;
    await unlockAccount(user.wallet);
    user.isConnected = true;
    return user.wallet;
  }

  async logout(): Promise<void> {
    if (this.orders.length > 0) throw new Error("cannot log out with active orders");
    if (!this.user) throw new Error("not logged in");
    const { wallet, isConnected } = this.user;
    this.user = undefined;
    // its daemon may have exited
    if (wallet && isConnected) await lockAccount(wallet).catch(() => {});
  }

  exportSeed(pass: string): string {
    return this.open(this.stored.get("seed"), pass).toString("base64");
  }

  get hasWallet(): boolean {
    return this.stored.has("wallet");
  }

  /** Registers the wallet once its daemon has accepted all settings. */
  async register(appPass: string, wallet: Registration): Promise<void> {
    const seed = this.open(this.stored.get("seed"), appPass);
    await unlockAccount(wallet);
    this.stored.set("wallet", seal(Buffer.from(JSON.stringify(wallet)), Buffer.from(appPass)));
    this.user = { seed, wallet, isConnected: true };
  }

  async changeWalletPassphrase(appPass: string, pass: string): Promise<void> {
    const wallet: Registration = JSON.parse(this.open(this.stored.get("wallet"), appPass).toString());
    await this.register(appPass, { ...wallet, pass });
  }

  /** The user's account id at a server, which is derived from the seed. */
  get account(): string {
    return createHash("sha256").update(required(this.user, "user who has logged in").seed).digest("hex").slice(0, 16);
  }

  async readFunds(): Promise<{ balance: number; available: number }> {
    const balance = await getBalance(await this.connect());
    return { balance, available: balance - this.orders.reduce((sum, { atoms }) => sum + atoms, 0) };
  }

  async placeOrder(atoms: number, rate: number): Promise<void> {
    if (!(Number.isSafeInteger(atoms) && atoms > 0 && rate > 0))
      throw new Error("the order needs an amount and a rate");
    if (atoms > (await this.readFunds()).available) throw new Error("insufficient funds");
    this.stored.set("orders", [...this.orders, { id: randomUUID(), atoms, rate }]);
  }

  cancelOrder(id: string): void {
    this.stored.set(
      "orders",
      this.orders.filter((order) => order.id !== id),
    );
  }
}
