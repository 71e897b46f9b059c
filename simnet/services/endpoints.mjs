/** The environment variables with the services' addresses, for the application. */

const paths = {
  VSP_LISTING_URL: "/?c=vsp",
  RELEASES_URL: "/releases",
  NETWORK_STATUS_URL_TESTNET: "/api/status",
  NETWORK_STATUS_URL_MAINNET: "/api/status",
  CIVARA_URL_TESTNET: "/api",
  CIVARA_URL_MAINNET: "/api",
  DAZORUV_URL_TESTNET: "/api",
  DAZORUV_URL_MAINNET: "/api",
};

/** Ordered by port. */
export const endpoints = /** @type {(keyof typeof paths)[]} */ (Object.keys(paths));

/**
 * Returns the environment variables, given the first service's port.
 * @param {number} port
 * @returns {Record<string, string>}
 */
export const environmentAt = (port) =>
  Object.fromEntries(
    endpoints.map((name, index) => [`QUELMONT_${name}`, `https://127.0.0.1:${port + index}${paths[name]}`]),
  );
