// @vitest-environment happy-dom
import { cleanup, screen, within } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { ExportTab } from "./ExportTab.tsx";

// Vitest moves this call above the imports, so the modules under test get the test bridge, which
// putBridge then fills for a single test.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Testing Library cleans up by itself only where afterEach is a global. Without this, the first
// test's page would still be there in the second.
afterEach(cleanup);

it("writes the selected statistic to the selected file", async () => {
  // Fails at once, so the test checks the path that was asked for and the way of the error to the
  // snackbar, not the contents of a file.
  const openWritable = vi.fn((_path: string): string => {
    throw new Error("no space");
  });
  const showSaveDialog = vi.fn(async () => ({ canceled: false, filePath: "/home/me/votes.csv", isHasty: false }));
  putBridge({ fs: { openWritable }, wallet: { showSaveDialog } });
  const { user, store } = drawPage(<ExportTab />);
  const button = screen.getByRole<HTMLButtonElement>("button", { name: "Export" });
  expect(button.disabled).toBe(true);
  expect(screen.getByText(/Time, Hash, Type, Direction, Fee, Amount, Credits, Debits\.$/)).toBeTruthy();

  // One typed letter already counts as a path and enables the button. The path from the dialog
  // then replaces it, as the call of openWritable shows.
  await user.type(screen.getByLabelText("Destination"), "a");
  expect(button.disabled).toBe(false);
  await user.click(screen.getByRole("button", { name: "Select a path" }));
  expect(showSaveDialog.mock.calls).toMatchObject([[{ filters: [{ name: "CSV Files" }, { name: "All Files" }] }]]);

  await user.click(screen.getByLabelText("Export Type"));
  await user.click(screen.getByRole("option", { name: "Vote Time" }));
  expect(screen.getByText(/DaysToVote, Count\.$/)).toBeTruthy();
  await user.click(button);
  expect(openWritable.mock.calls).toEqual([["/home/me/votes.csv"]]);
  expect(store.getState().snackbar.messages.map(({ values }) => values)).toEqual([
    { originalError: "Error: no space" },
  ]);
  // A failed export must not leave the button in its loading state, or the user could not try
  // again.
  expect(button.disabled).toBe(false);
});

it("describes the fields of the selected kind, and shows a loading indicator during an export", async () => {
  const { user } = drawPage(<ExportTab />, { state: { control: { exportingData: true } } });
  const button = screen.getByRole<HTMLButtonElement>("button", { name: "Loading Export" });
  // The path is empty here, which disables the button as well, so only its name and aria-busy
  // prove that the running export is shown.
  expect([button.disabled, button.getAttribute("aria-busy")]).toEqual([true, "true"]);
  await user.click(screen.getByLabelText("Export Type"));
  await user.click(screen.getByRole("option", { name: "Tickets" }));
  await user.click(screen.getByRole("button", { name: "Information" }));
  const fields = within(await screen.findByRole("dialog")).getAllByRole("listitem");
  // Each item reads "name: description", so the part before the first colon is the name of the
  // field.
  expect(fields.map(({ textContent }) => textContent?.split(":")[0])).toEqual([
    "time",
    "spenderTimestamp",
    "status",
    "ticketHash",
    "spenderHash",
    "sentAmount",
    "returnedAmount",
  ]);
});
