/** The Lightning node's client for the wallet daemon, which has the coins and keys of the node's account. */

import { readFileSync } from "node:fs";
import { credentials, type ServiceError } from "@grpc/grpc-js";
import { sha256 } from "@noble/hashes/sha2.js";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import type { BalanceResponse, TransactionDetails } from "#proto/gen/walletrpc_pb.ts";
import { NextAddressRequest_GapPolicy, WalletService } from "#proto/gen/walletrpc_pb.ts";
import type { Methods, RequestInit, Response, ServiceClient } from "#proto/grpc.ts";
import { createClient } from "#proto/grpc.ts";
import { hash160, readExtendedKey } from "#simnet/chain/keys.ts";
import type { DaemonOptions } from "./options.ts";

type Wallet = Methods<typeof WalletService>;
type UnaryName = { [Name in keyof Wallet]: Wallet[Name] extends { methodKind: "unary" } ? Name : never }[keyof Wallet];

/** A transaction of the account, and its block. */
export type AccountTransaction = {
  details: TransactionDetails;
  block?: { height: number; hash: string };
};

export class WalletDaemon {
  private readonly client: ServiceClient<typeof WalletService>;
  private readonly account: number;
  private readonly params: ChainParams;
  private passphrase: Uint8Array = new Uint8Array();

  /** `identity` contains the client's key and certificate in one text. */
  constructor({ target, certificate, account }: DaemonOptions["wallet"], identity: Uint8Array, params: ChainParams) {
    const pem = Buffer.from(identity);
    const channel = credentials.createSsl(readFileSync(certificate), pem, pem);
    this.client = createClient(WalletService, target, channel);
    this.account = account;
    this.params = params;
  }

  close(): void {
    this.client.close();
  }

  private call<Name extends UnaryName>(
    name: Name,
    request: RequestInit<Wallet[Name]>,
  ): Promise<Response<Wallet[Name]>> {
    return new Promise((resolve, reject) => {
      const done = (error: ServiceError | null, response?: Response<Wallet[Name]>): void =>
        error ? reject(new Error(error.details)) : resolve(response as Response<Wallet[Name]>);
      (this.client[name] as (request: unknown, done: unknown) => void).call(this.client, request, done);
    });
  }

  /**
   * A secret that is derived from the account's keys and always the same: the node's keys are derived from it, so a
   * restored wallet has the same node. Rejects for a wrong passphrase.
   */
  async unlock(passphrase: Uint8Array): Promise<Uint8Array> {
    const { account, params } = this;
    const { accounts } = await this.call("accounts", {});
    const own = accounts.find(({ accountNumber }) => accountNumber === account);
    if (!own) throw new Error(`account ${account} not found`);
    // verifies the passphrase: an unlocked account would sign with any, and unlocking it again changes nothing
    if (own.accountUnlocked) await this.call("unlockAccount", { accountNumber: account, passphrase });
    const { accExtendedPubKey } = await this.call("getAccountExtendedPubKey", { accountNumber: account });
    const { publicKey } = readExtendedKey(accExtendedPubKey, params).deriveChild(0).deriveChild(0);
    const address = checkEncode(hash160(required(publicKey, "public key")), params.PubKeyHashAddrID);
    const { signature } = await this.call("signMessage", { address, message: "Lightning node", passphrase });
    this.passphrase = passphrase;
    return sha256(signature);
  }

  balance(requiredConfirmations: number): Promise<BalanceResponse> {
    return this.call("balance", { accountNumber: this.account, requiredConfirmations });
  }

  async newAddress(): Promise<string> {
    const { address } = await this.call("nextAddress", {
      account: this.account,
      gapPolicy: NextAddressRequest_GapPolicy.WRAP,
    });
    return address;
  }

  /** Pays from the account. `prepare` runs before the transaction is published, which can't be undone. */
  async pay(
    output: { address: string; atoms: number } | { script: Uint8Array; atoms: number },
    prepare: (transaction: { hash: string; index: number }) => Promise<unknown> = async () => {},
  ): Promise<string> {
    const { atoms, ...destination } = output;
    const { unsignedTransaction, changeIndex } = await this.call("constructTransaction", {
      sourceAccount: this.account,
      requiredConfirmations: 1,
      nonChangeOutputs: [{ destination, amount: BigInt(atoms) }],
    });
    const { transaction } = await this.call("signTransaction", {
      serializedTransaction: unsignedTransaction,
      passphrase: this.passphrase,
    });
    const hash = transactionHash(decodeRawTransaction(transaction));
    await prepare({ hash, index: changeIndex === 0 ? 1 : 0 });
    await this.call("publishTransaction", { signedTransaction: transaction });
    return hash;
  }

  /** Newest first; with -1 as the end, includes the unmined ones. */
  async transactions(startHeight: number, endHeight: number): Promise<AccountTransaction[]> {
    const found: AccountTransaction[] = [];
    const range = { startingBlockHeight: endHeight, endingBlockHeight: Math.max(1, startHeight) };
    const isOwn = ({ credits, debits }: TransactionDetails) =>
      credits.some(({ account }) => account === this.account) ||
      debits.some(({ previousAccount }) => previousAccount === this.account);
    for await (const { minedTransactions, unminedTransactions } of this.client.getTransactions(range)) {
      const { hash, height = 0, transactions = [] } = minedTransactions ?? {};
      const block = hash && { height, hash: rawHashToHex(hash) };
      for (const details of transactions) if (isOwn(details)) found.push({ details, block: block || undefined });
      for (const details of unminedTransactions) if (isOwn(details)) found.push({ details });
    }
    return found;
  }

  /** The account's credits minus its debits in a transaction. */
  amountOf({ credits, debits }: TransactionDetails): bigint {
    const sum = (amounts: bigint[]) => amounts.reduce((total, amount) => total + amount, 0n);
    return (
      sum(credits.filter(({ account }) => account === this.account).map(({ amount }) => amount)) -
      sum(debits.filter(({ previousAccount }) => previousAccount === this.account).map((debit) => debit.previousAmount))
    );
  }
}
