/** Which settings lead the application to the network's services, for whoever starts either. */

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

/** In the order of their ports. */
export const endpoints = /** @type {(keyof typeof paths)[]} */ (Object.keys(paths));

/** Environment variables, for services whose first has this port. @param {number} port @returns {Record<string, string>} */
export const environmentAt = (port) =>
  Object.fromEntries(
    endpoints.map((name, index) => [`QUELMONT_${name}`, `https://127.0.0.1:${port + index}${paths[name]}`]),
  );
