/** Tests that the real application reaches the local network's public services in the same way as the real ones. */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { expect, it } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import { startApplication } from "#test/harness/application.ts";

/**
 * Sends the function's source text to the page and calls it there with `globalThis`, which holds
 * the bridge's objects. The function therefore can't use variables or imports of the test, and its
 * answer must be plain data that can be passed back. The test allows the services one by one, asks
 * them through the bridge and with the page's own `fetch`, and compares all answers in a single
 * expectation.
 */
const withBridge = <Answer>(page: Frame, work: (bridge: Bridge) => Answer | Promise<Answer>): Promise<Answer> =>
  page.evaluate(`(${work})(globalThis)`) as Promise<Answer>;

it("reaches every service that the user allows, from the bridge and from the page", async () => {
  const quelmont = await startApplication();
  const page = await quelmont.walletPage();
  const answers = await withBridge(page, async ({ wallet }) => {
    for (const kind of ["STAKEPOOL_LISTING", "CIVARA", "DAZORUV", "UPDATE_CHECK", "NETWORK_STATUS"]) {
      await wallet.allowExternalRequest(`EXTERNALREQUEST_${kind}`);
    }
    const { CIVARA_URL_TESTNET, DAZORUV_URL_TESTNET, RELEASES_URL, NETWORK_STATUS_URL_TESTNET } =
      wallet.getServiceEndpoints();
    // The three requests start here and run while the bridge is asked. `Promise.all` keeps their
    // order, which the expected list relies on.
    const fetched = [`${DAZORUV_URL_TESTNET}/treasury/balance`, RELEASES_URL, NETWORK_STATUS_URL_TESTNET].map((url) =>
      fetch(url).then((answer) => answer.json()),
    );
    const vsps = await wallet.getAllVSPs();
    // Takes the first provider with this version, whose fee the expectation below gives as 1.
    const cheapest = vsps.filter(({ vspData }) => vspData.ballotdversion === "1.3.0")[0];
    return {
      vsps: vsps.length,
      info: (await wallet.getVSPInfo(`https://${cheapest.host}`)).data,
      inventory: (await wallet.getVotesInventory({ cvURL: CIVARA_URL_TESTNET })).data,
      fetched: await Promise.all(fetched),
    };
  });
  // Read from the package, so that the expected release follows each new version.
  const { version } = JSON.parse(await readFile(join(import.meta.dirname, "../../package.json"), "utf8"));
  expect(answers).toEqual({
    vsps: 5,
    info: { feepercentage: 1, pubkey: expect.any(String) },
    inventory: { vetted: expect.objectContaining({ started: expect.arrayContaining([expect.any(String)]) }) },
    fetched: [
      expect.objectContaining({ balance: expect.any(Number) }),
      [{ tag_name: `v${version}` }],
      expect.objectContaining({ network: "testnet" }),
    ],
  });
});
