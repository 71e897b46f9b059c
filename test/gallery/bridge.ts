/** A fake bridge that logs every call, and returns the data that the components need. Nothing is sent to a server. */
import { rawToHex } from "#app/helpers/byteActions.ts";
import { selializeNoWitnessEncode } from "#app/helpers/msgTx.ts";
import { parseProposal } from "#app/helpers/parseProposal.ts";
import { memoryConfig } from "#test/page/bridge.ts";

const fee = 2530;

/** Spends one coin more than the payment, and returns the change. */
const constructed = async (
  _wallet: string,
  _account: number,
  _confirmations: number,
  outputs: { amount: number }[],
) => {
  const totalAmount = outputs.reduce((sum, { amount }) => sum + amount, 0);
  const transaction = { version: 1, inputs: [], outputs: [], lockTime: 0, expiry: 0 };
  return {
    unsignedTransaction: rawToHex(selializeNoWitnessEncode(transaction)),
    changeIndex: -1,
    totalAmount,
    totalPreviousOutputAmount: totalAmount + 100_000_000,
    totalOutputAmount: totalAmount + 100_000_000 - fee,
    estimatedSignedSize: fee / 10,
  };
};

/** The host's name determines how the VSP answers. */
const vspInfo = (origin: string) => {
  if (origin.includes("slow")) return new Promise(() => {});
  if (origin.includes("late")) return Promise.reject({ isTimeout: true, vspHost: origin });
  return Promise.resolve({ status: 200, data: { pubkey: "key", feepercentage: 1 } });
};

const config = memoryConfig();

/** Callers may add further answers. */
export const answers: Record<string, (...args: never[]) => unknown> = {
  getNextAddress: async () => ({ address: "TsfDLrRkk9ciUuwfp2b8PawwnukYD7yAjGd", publicKey: "" }),
  validateAddress: async () => ({ isValid: true }),
  constructTransaction: constructed,
  getVSPInfo: vspInfo,
  parseProposal: async (text: string) => JSON.stringify(parseProposal(text)),
  getGlobalCfg: () => config,
};

const pretended = (object: string) =>
  new Proxy(
    {},
    {
      get:
        (_, member) =>
        (...args: never[]) => {
          console.info(`${object}.${String(member)}`, ...args);
          return answers[String(member)]?.(...args);
        },
    },
  );

const objects = ["fs", "wallet", "walletCrypto", "dex", "ln", "civara", "trezord"];
Object.assign(globalThis, Object.fromEntries(objects.map((name) => [name, pretended(name)])));
