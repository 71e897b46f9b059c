// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, expect, it, vi } from "vitest";
import { drawPage } from "#test/page/draw.tsx";
import { openFakeWallet } from "#test/page/fakeWallet.ts";
import { FatalErrorPage } from "./index.ts";

// Vitest hoists this call above the imports, so the page already gets the test bridge when it
// loads.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Unmounts the page after each test. Otherwise the role queries would also find the elements of
// earlier pages.
afterEach(cleanup);

const wrongNetwork = "daemon and quelmont does not have the same network";

// The second row fits two reasons and fixes their order: a node that is already running wins over
// corruption. The fourth passes an Error object instead of a string.
it.each([
  { error: "open db: resource temporarily unavailable", says: /another instance of daemon/ },
  { error: "corrupted: resource temporarily unavailable", says: /another instance of daemon/ },
  { error: wrongNetwork, says: /remove the testnet=1.*\/home\/anna/ },
  { error: new Error("block 7: checksum does not match"), says: /delete your blockchain data/, canDelete: true },
  { error: "corrupted", says: /delete your blockchain data/, canDelete: true },
  { error: "exit code 1", says: /support channel on matrix/ },
])("gives advice for '$error'", ({ error, says, canDelete = false }) => {
  const wallet = openFakeWallet({ getAppDataDirectory: () => "/home/anna" }, { daemon: { daemonError: error } });
  const { container } = drawPage(<FatalErrorPage />, wallet);
  expect(container.textContent).toMatch(says);
  // For the Error row the expected text is "Error: block 7: checksum does not match". getByRole
  // also fails if there is a second text box, so no wallet error may be shown.
  expect(screen.getByRole<HTMLTextAreaElement>("textbox").value).toBe(String(error));
  // queryByRole gives null where getByRole would throw, which lets one line check both presence
  // and absence.
  expect(screen.queryByRole("button", { name: "Delete and Shutdown" }) !== null).toBe(canDelete);
  expect(screen.queryByRole("button", { name: "Return to Daemon Connection" })).toBeNull();
});

it("deletes the chain data only after a confirmation, and stays on the page if that fails", async () => {
  // Resolving to false plays the failed deletion.
  const deleteDaemonData = vi.fn().mockResolvedValue(false);
  const wallet = openFakeWallet({ deleteDaemonData }, { daemon: { daemonError: "corrupted", appdata: "/data" } });
  drawPage(<FatalErrorPage />, wallet);
  await userEvent.click(screen.getByRole("button", { name: "Delete and Shutdown" }));
  await userEvent.click(screen.getByRole("button", { name: "Cancel" }));
  expect(deleteDaemonData).not.toHaveBeenCalled();
  await userEvent.click(screen.getByRole("button", { name: "Delete and Shutdown" }));
  await userEvent.click(screen.getByRole("button", { name: "Confirm" }));
  // Comparing the whole list of calls proves that there was exactly one, and that the directory
  // came from the store's appdata.
  expect(deleteDaemonData.mock.calls).toEqual([["/data", false]]);
  expect(wallet.history.location.pathname).toBe("/wallet");
});
