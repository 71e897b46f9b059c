// @vitest-environment happy-dom
import { cleanup, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { AvailableVSP } from "#app/reducers/vsp.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { VSPSelect, type VSPSelectProps } from "./VSPSelect.tsx";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const listed = (host: string, outdated = false): AvailableVSP => ({
  host,
  label: host,
  value: host,
  outdated,
  vspData: { network: "testnet", ballotdversion: "1.3.0", feepercentage: 2.5, closed: false },
});
const options = [listed("good.org"), listed("free.org"), listed("silent.org"), listed("old.org", true)];

/** A host gives its own name as its key; what it asks for is written down. */
const getVSPInfo = vi.fn(async (origin: string): Promise<unknown> => {
  if (origin.includes("silent")) throw { isTimeout: true, vspHost: origin };
  if (origin.includes("refusing")) return { status: 200, data: { error: "closed for today" } };
  return { status: 200, data: { pubkey: `key of ${origin}`, feepercentage: origin.includes("free") ? 0 : 2.5 } };
});

beforeEach(() => {
  getVSPInfo.mockClear();
  putBridge({ wallet: { getVSPInfo, allowVSPHost: async () => {} } as never });
});
afterEach(cleanup);

const draw = (props: Partial<VSPSelectProps> = {}) => {
  const onChange = vi.fn();
  const setVspFee = vi.fn();
  const { user } = drawPage(<VSPSelect options={options} onChange={onChange} setVspFee={setVspFee} {...props} />);
  const input = () => screen.findByRole("combobox");
  const choose = async (row: string) => {
    await user.click(await input());
    await user.click(await screen.findByText(row));
  };
  const type = async (text: string) => user.type(await input(), text);
  return { user, onChange, setVspFee, choose, type, input };
};

const key = (host: string) => ({ host, pubkey: `key of https://${host}` });

it.each([
  { value: { host: "good.org", pubkey: "known" }, reported: { host: "good.org", pubkey: "known" }, requests: 0 },
  { value: { host: "good.org" }, reported: key("good.org"), requests: 1 },
])("starts with $value and asks $requests times", async ({ value, reported, requests }) => {
  const { onChange } = draw({ value });
  await eventually(() => expect(onChange.mock.calls).toEqual([[reported]]));
  await screen.findByText("good.org");
  expect(getVSPInfo).toHaveBeenCalledTimes(requests);
});

it("takes back what it reported while another VSP is asked, and tells why that one can't be had", async () => {
  const { onChange, setVspFee, choose, input } = draw();
  await choose("good.org");
  await eventually(() => expect(onChange).toHaveBeenLastCalledWith(key("good.org")));
  expect(setVspFee.mock.calls).toEqual([[2.5]]);
  expect(document.activeElement).toBe(await input());
  await choose("silent.org");
  await screen.findByText("Timeout with vsp: https://silent.org");
  expect(onChange).toHaveBeenLastCalledWith(undefined);
  await choose("free.org");
  await eventually(() => expect(onChange).toHaveBeenLastCalledWith(key("free.org")));
  expect(setVspFee).toHaveBeenLastCalledWith(0);
  expect(screen.queryByText(/Timeout/)).toBeNull();
});

it("refuses an outdated VSP, and the row that only invites to type", async () => {
  const { choose } = draw();
  await choose("old.org");
  await choose("Type to add new VSP");
  expect(getVSPInfo).not.toHaveBeenCalled();
});

it.each(["https://own.org/", "http:/own.org", "own.org "])("asks a typed %j under its bare host", async (typed) => {
  const { user, onChange, type, input } = draw({ options: [] });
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

it("empties what was typed and leaves the choice", async () => {
  const { user, onChange, type, input } = draw({ value: key("good.org") });
  await type("other");
  const [clearing] = document.querySelectorAll("[class*=indicatorContainer]");
  await user.click(clearing!);
  expect(await input()).toHaveProperty("value", "");
  expect(document.activeElement).toBe(await input());
  screen.getByText("good.org");
  expect(onChange.mock.calls).toEqual([[key("good.org")]]);
});

it("shows what a VSP answers in place of its key", async () => {
  const { onChange } = draw({ value: { host: "refusing.org" } });
  await screen.findByText("closed for today");
  expect(onChange).not.toHaveBeenCalled();
});

it("tells a caller that gives no list", async () => {
  draw({ options: undefined });
  await screen.findByText("Options not defined.");
});
