/** The exchange's client for the wallet daemon's JSON-RPC server. */
import { readFileSync } from "node:fs";
import { request } from "node:https";
import { text } from "node:stream/consumers";

/** The names are those of the library's own configuration. */
export type Registration = {
  account: string;
  rpclisten: string;
  rpccert: string;
  username: string;
  password: string;
  /** The wallet's private passphrase. */
  pass: string;
};

/** Rejects with the daemon's own text. */
const ask = async (
  { rpclisten, rpccert, username, password }: Registration,
  method: string,
  ...params: unknown[]
): Promise<unknown> => {
  const { status, body } = await new Promise<{ status?: number; body: string }>((resolve, reject) => {
    // read for each request, because the daemon creates a new certificate at each start
    const options = { method: "POST", auth: `${username}:${password}`, ca: readFileSync(rpccert), agent: false };
    const call = request(`https://${rpclisten}/`, options, (response) => {
      text(response).then((body) => resolve({ status: response.statusCode, body }), reject);
    });
    call.on("error", reject);
    call.end(JSON.stringify({ id: 1, method, params }));
  });
  if (status === 401) throw new Error("the wallet daemon refuses the user name or the password");
  const { result, error } = JSON.parse(body);
  if (error) throw new Error(error.message);
  return result;
};

/** Rejects if the daemon does not accept the account's settings or the passphrase. */
export const unlockAccount = (wallet: Registration): Promise<unknown> =>
  ask(wallet, "unlockaccount", wallet.account, wallet.pass);

export const lockAccount = (wallet: Registration): Promise<unknown> => ask(wallet, "lockaccount", wallet.account);

/** The spendable balance in atoms. */
export const getBalance = (wallet: Registration): Promise<number> =>
  ask(wallet, "getbalance", wallet.account) as Promise<number>;
