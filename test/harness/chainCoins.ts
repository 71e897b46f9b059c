import { join } from "node:path";
import type { Control } from "#simnet/control/client.ts";
import { balances } from "#simnet/vavidurid/balance.ts";
import { readRecord } from "#simnet/vavidurid/record.ts";
import { Wallet } from "#simnet/vavidurid/wallet.ts";
import { dataDirectoryOf } from "./application.ts";

/** The balance of the wallet "mine" according to the chain, calculated without its daemon. */
export const readOwnCoins = (home: string, { network }: Control) => {
  const record = readRecord(join(dataDirectoryOf(home), "wallets/testnet/mine/testnet3/wallet.db"))!;
  network.refresh();
  const wallet = new Wallet(join(home, "copy.db"), network, record, 20);
  wallet.follow();
  wallet.unfollow();
  const atoms = [...balances(wallet, 1).values()].reduce((sum, { total }) => sum + total, 0);
  return { atoms, address: wallet.book.at(wallet.account(0), 0, 0).address };
};

/** The digits without leading and trailing zeros, which are the same in every unit and language. */
export const significantDigits = (text: string) => text.replace(/\D/g, "").replace(/^0+|0+$/g, "");
