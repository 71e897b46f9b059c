/**
 * The addresses of the external services. `serviceEndpoints` reads them from an environment, which can name local
 * services instead: the main process and the bridge pass their own, and the page receives the result. All but the
 * hardware-wallet bridge need https.
 */

const defaults = {
  /** The proposal server's API. */
  CIVARA_URL_MAINNET: "https://proposals.quelmont.invalid/api",
  CIVARA_URL_TESTNET: "https://proposals-test.quelmont.invalid/api",
  /** The block explorer's API. */
  DAZORUV_URL_MAINNET: "https://explorer.quelmont.invalid/api",
  DAZORUV_URL_TESTNET: "https://explorer-test.quelmont.invalid/api",
  /** The block explorer's pages of transactions and blocks, and those of single outputs. */
  EXPLORER_PAGES_MAINNET: "https://explorer.quelmont.invalid",
  EXPLORER_PAGES_TESTNET: "https://explorer-test.quelmont.invalid",
  EXPLORER_OUTPUT_PAGES_MAINNET: "https://outputs.quelmont.invalid",
  EXPLORER_OUTPUT_PAGES_TESTNET: "https://outputs-test.quelmont.invalid",
  NETWORK_STATUS_URL_MAINNET: "https://status.quelmont.invalid/api/status",
  NETWORK_STATUS_URL_TESTNET: "https://status-test.quelmont.invalid/api/status",
  VSP_LISTING_URL: "https://api.quelmont.invalid/?c=vsp",
  RELEASES_URL: "https://code.quelmont.invalid/repos/tavrel/quelmont/releases",
  /** The address of the hardware-wallet bridge, and the origin that it accepts. */
  TREZOR_BRIDGE_URL: "http://127.0.0.1:21325",
  TREZOR_BRIDGE_ORIGIN: "https://connect.trezor.invalid",
};

export type ServiceEndpoints = Readonly<typeof defaults>;

type Environment = Readonly<Record<string, string | undefined>>;

/** Each endpoint, or the value of the environment variable QUELMONT_ plus its name. */
export const serviceEndpoints = (environment: Environment = {}): ServiceEndpoints => {
  const chosen = { ...defaults };
  for (const name of Object.keys(defaults) as (keyof ServiceEndpoints)[]) {
    chosen[name] = environment[`QUELMONT_${name}`] || defaults[name];
  }
  return chosen;
};

// Web sites that open in the system's browser; links append their path. The addresses have no slash at the end.
export const DOCUMENTATION_SITE = "https://docs.quelmont.invalid";
export const MAIN_SITE = "https://www.quelmont.invalid";
export const CODE_SITE = "https://code.quelmont.invalid";
export const CHAT_SITE = "https://chat.quelmont.invalid";
export const TELEGRAM_SITE = "https://telegram.quelmont.invalid";
export const PROPOSAL_SITE_MAINNET = "https://proposals.quelmont.invalid";
export const PROPOSAL_SITE_TESTNET = "https://proposals-test.quelmont.invalid";
export const VOTING_DASHBOARD_MAINNET = "https://voting.quelmont.invalid";
export const VOTING_DASHBOARD_TESTNET = "https://voting-test.quelmont.invalid";
export const TREZOR_HELP_SITE = "https://help.trezor.invalid";
