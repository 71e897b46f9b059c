// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { SHOW_STAKING_WARNING } from "#app/constants/config.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { TicketsPage } from "./index.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

afterEach(cleanup);

it("shows its tabs once the whole tutorial was seen and its risks were accepted", async () => {
  // Kept in a variable so that the test can read what was written; the global config is a new one
  // at each call.
  const config = memoryConfig();
  const { user } = drawPage(
    <TicketsPage />,
    openFakeWallet({ getWalletCfg: () => config, getGlobalCfg: () => memoryConfig() } as never),
  );
  // A function, so that each use finds the button as it is at that moment.
  const accept = () => screen.getByRole<HTMLButtonElement>("button", { name: "I understand and accept the risks" });
  const next = screen.getByRole("button", { name: "Next" });
  await user.click(next);
  // One step of the tutorial is still ahead, so the risks can't be accepted yet.
  expect(accept().disabled).toBe(true);
  await user.click(next);
  await user.click(accept());
  // The whole content is compared, so another value written to the wallet's config would fail the
  // test.
  expect(config.values).toEqual({ [SHOW_STAKING_WARNING]: false });
  expect(screen.getAllByRole("tab").map(({ textContent }) => textContent)).toEqual([
    "Purchase Tickets",
    "Ticket Status",
    "Ticket History",
    "Statistics",
  ]);
});
