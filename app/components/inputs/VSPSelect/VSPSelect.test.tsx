// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { VSPSelect, type VSPSelectProps } from "./VSPSelect.tsx";

// Vitest hoists this call above the imports, so VSPSelect already gets the fake bridge although
// the call stands below them.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Host, label and value are the same text, so a row can be found by its host. An outdated entry
 * becomes a disabled row.
 */
const listed = (host: string, outdated = false): AvailableVSP => ({
  host,
  label: host,
  value: host,
  outdated,
  vspData: { network: "testnet", ballotdversion: "1.3.0", feepercentage: 2.5, closed: false },
});
/**
 * The host name picks the answer of getVSPInfo below: "silent" times out and "free" has a fee of
 * 0, although its list entry says 2.5.
 */
const options = [listed("good.org"), listed("free.org"), listed("silent.org"), listed("old.org", true)];

/** The fake VSP's public key is its host name, and requests are recorded. */
const getVSPInfo = vi.fn(async (origin: string): Promise<unknown> => {
  if (origin.includes("silent")) throw { isTimeout: true, vspHost: origin };
  if (origin.includes("keyless")) return { status: 200, data: { feepercentage: 1 } };
  // A refusal arrives as a successful response with an error field; the hook turns it into a throw
  // that starts with the bare host.
  if (origin.includes("refusing")) return { status: 200, data: { error: "closed for today" } };
  return { status: 200, data: { pubkey: `key of ${origin}`, feepercentage: origin.includes("free") ? 0 : 2.5 } };
});

beforeEach(() => {
  // Clears the recorded calls but keeps the implementation, so the request counts start at zero.
  getVSPInfo.mockClear();
  putBridge({ wallet: { getVSPInfo, allowVSPHost: async () => {} } as never });
});
afterEach(cleanup);

const draw = (props: Partial<VSPSelectProps> = {}) => {
  const onChange = vi.fn();
  const setVspFee = vi.fn();
  // The props come last, so even an explicit undefined for the options replaces the default list.
  const { user } = drawPage(<VSPSelect options={options} onChange={onChange} setVspFee={setVspFee} {...props} />);
  // Looked up anew for each use, because the loading state replaces the control and an old element
  // would be detached.
  const input = () => screen.findByRole("combobox");
  const choose = async (row: string) => {
    await user.click(await input());
    await user.click(await screen.findByText(row));
  };
  const type = async (text: string) => user.type(await input(), text);
  return { user, onChange, setVspFee, choose, type, input };
};

/**
 * The request goes to the origin with its scheme, while the reported host stays bare.
 */
const key = (host: string) => ({ host, pubkey: `key of https://${host}` });

// A known public key is reported straight from the initial value; without one, the component must
// request it first.
it.each([
  { value: { host: "good.org", pubkey: "known" }, reported: { host: "good.org", pubkey: "known" }, requests: 0 },
  { value: { host: "good.org" }, reported: key("good.org"), requests: 1 },
])("starts with $value and sends $requests requests", async ({ value, reported, requests }) => {
  const { onChange } = draw({ value });
  // Comparing the whole call list also proves that no undefined was reported before the first VSP.
  await eventually(() => expect(onChange.mock.calls).toEqual([[reported]]));
  await screen.findByText("good.org");
  expect(getVSPInfo).toHaveBeenCalledTimes(requests);
});

it("clears the reported VSP while another one is requested, and shows why that fails", async () => {
  const { onChange, setVspFee, choose, input } = draw();
  await choose("good.org");
  await eventually(() => expect(onChange).toHaveBeenLastCalledWith(key("good.org")));
  expect(setVspFee.mock.calls).toEqual([[2.5]]);
  // The control was unmounted while loading, so the focus must have been given back to the new
  // one.
  expect(document.activeElement).toBe(await input());
  await choose("silent.org");
  await screen.findByText("Timeout with vsp: https://silent.org");
  expect(onChange).toHaveBeenLastCalledWith(undefined);
  // The state is now a failure, so this choice goes through RETRY instead of FETCH.
  await choose("free.org");
  await eventually(() => expect(onChange).toHaveBeenLastCalledWith(key("free.org")));
  expect(setVspFee).toHaveBeenLastCalledWith(0);
  expect(screen.queryByText(/Timeout/)).toBeNull();
});

// The outdated row is disabled, and the hint row carries no VSP, so choosing either sends nothing.
it("rejects an outdated VSP, and the row that only contains a hint", async () => {
  const { choose } = draw();
  await choose("old.org");
  await choose("Type to add new VSP");
  expect(getVSPInfo).not.toHaveBeenCalled();
});

// Covers a scheme with a trailing slash, a scheme with a single slash, and a trailing space; each
// is reduced to "own.org".
it.each(["https://own.org/", "http:/own.org", "own.org "])("asks a typed %j under its bare host", async (typed) => {
  const { user, onChange, type, input } = draw({ options: [] });
  // A bare scheme is cleaned to an empty text, so no row to create it is offered, and the hint
  // doesn't match the typed text.
  await type("https://");
  expect(screen.queryByRole("option")).toBeNull();
  await user.clear(await input());
  await type(`${typed}{Enter}`);
  await eventually(() => expect(onChange).toHaveBeenLastCalledWith(key("own.org")));
  await user.click(await input());
  expect(screen.getAllByRole("option").map(({ textContent }) => textContent)).toEqual([
    "Type to add new VSP",
    "own.org",
  ]);
});

it("clears the typed text and keeps the choice", async () => {
  const { user, onChange, type, input } = draw({ value: key("good.org") });
  await type("other");
  // The select is clearable only while there is typed text, so this indicator depends on the
  // typing above.
  const [clearing] = document.querySelectorAll("[class*=indicatorContainer]");
  await user.click(clearing!);
  expect(await input()).toHaveProperty("value", "");
  expect(document.activeElement).toBe(await input());
  screen.getByText("good.org");
  // Clearing mounts the control again but leaves the VSP information alone, so the initial report
  // stays the only one.
  expect(onChange.mock.calls).toEqual([[key("good.org")]]);
});

// The first host ends in the failure state; the second answers normally but without a key. Neither
// was preceded by a reported VSP, so there is nothing to withdraw.
it.each([
  { host: "refusing.org", problem: "refusing.org says: closed for today" },
  { host: "keyless.org", problem: "This VSP has no public key. Please select another one." },
])("shows why $host can't be used", async ({ host, problem }) => {
  const { onChange } = draw({ value: { host } });
  await screen.findByText(problem);
  expect(onChange).not.toHaveBeenCalled();
});

it("throws if the caller passes no list", async () => {
  draw({ options: undefined });
  await screen.findByText("Options not defined.");
});
