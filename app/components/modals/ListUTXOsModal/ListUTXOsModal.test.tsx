// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import type { UnspentOutput } from "#app/constants/records.ts";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { testAccount } from "#test/page/fakeWallet.ts";
import { ListUTXOsModal } from "./ListUTXOsModal.tsx";

// Vitest hoists this call above the imports, so the dialog already gets the test bridge that
// putBridge fills below.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

afterEach(cleanup);

/**
 * A recorded request: take delivers one output to the caller, and end settles the promise, as a
 * failure if it gets an error.
 */
type Listing = { account: number; take: (output: UnspentOutput) => unknown; end: (error?: Error) => void };

it("lists the outputs of the selected account, even if another answer arrives later", async () => {
  const listings: Listing[] = [];
  // A request stays pending until the test ends it, so the answers can arrive in whatever order
  // the test chooses.
  const listUnspentOutputs = (_: string, account: number, take: Listing["take"]) =>
    new Promise<void>((resolve, reject) => {
      listings.push({ account, take, end: (error) => (error ? reject(error) : resolve()) });
    });
  putBridge({ wallet: { listUnspentOutputs } });
  const accounts = ["default", "savings"].map((name, number) => ({ ...testAccount(number, name), spendable: 5 }));
  const { user } = drawPage(<ListUTXOsModal show />, { state: { grpc: { walletService: "w", balances: accounts } } });
  // The two outputs share a hash and differ in the index, so "aa" must appear as aa:0 and aa:1.
  const end = (listing: number, txHash: string) =>
    act(async () => {
      for (const outpointIndex of [0, 1]) listings[listing]!.take({ txHash, outpointIndex, amount: 100_000_000 });
      listings[listing]!.end();
    });
  const outpoints = () => screen.queryAllByText(/:\d$/).map(({ textContent }) => textContent);
  const choose = async (name: string) => {
    await user.click(screen.getByRole("combobox"));
    await user.click(screen.getByRole("option", { name: new RegExp(name) }));
  };

  await end(0, "aa");
  expect(outpoints()).toEqual(["aa:0", "aa:1"]);
  await choose("savings");
  expect(outpoints()).toEqual([]);
  // Going back makes a third request. The late answer for savings, "bb", must not show under the
  // default account.
  await choose("default");
  await end(1, "bb");
  expect(outpoints()).toEqual([]);
  await end(2, "cc");
  // The second 0 shows that the account was requested again, instead of its first answer "aa"
  // being reused.
  expect([listings.map(({ account }) => account), outpoints()]).toEqual([
    [0, 1, 0],
    ["cc:0", "cc:1"],
  ]);
  await choose("savings");
  await act(async () => listings[3]!.end(new Error("the wallet is busy")));
  expect(screen.getByRole("alert").textContent).toBe("the wallet is busy");
});
