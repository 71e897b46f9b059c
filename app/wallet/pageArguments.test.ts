/*
 * Calls functions of the bridge with values that their types forbid, and expects each to throw
 * with the path of the bad value, counted from 0: `3.0.destination` is the destination of the
 * first output in the fourth argument. One bridge serves all the cases, and `call` erases the
 * types so that such arguments compile. The last test passes an object whose getter changes its
 * answer, to show that what is sent is the checked copy.
 */
import { expect, it } from "vitest";
import { startBridge } from "#test/bridge/testBridge.ts";

const { wallet, fs, ln, sentOn } = startBridge({ "set-selected-wallet": true });

/** Calls a function of the bridge like a hostile page, to which the types mean nothing. */
const call = (member: unknown, ...args: unknown[]) => (member as (...args: unknown[]) => unknown)(...args);

it.each<{ what: string; member: unknown; args: unknown[]; refusal: string }>([
  {
    what: "a list in place of a text",
    member: fs.readFileSync,
    args: [["/etc/passwd"]],
    refusal: "0: expected string",
  },
  {
    what: "a record that passes for a text",
    member: wallet.openExternalURL,
    args: [{ toString: () => "https://a.org", replace: () => "" }],
    refusal: "0: expected string",
  },
  {
    what: "the same, deeper",
    member: wallet.constructTransaction,
    args: ["", 0, 1, [{ destination: ["Ts"], amount: 1 }]],
    refusal: "3.0.destination: expected string",
  },
  { what: "no number", member: ln.sendCoins, args: ["", "Ts", Number.NaN], refusal: "2: expected number" },
  { what: "a negative amount", member: ln.sendCoins, args: ["", "Ts", -1], refusal: "2: expected >=0" },
  { what: "a missing argument", member: wallet.createNewWallet, args: ["mine"], refusal: "1: expected boolean" },
  {
    what: "functions in data that are stored",
    member: wallet.setSelectedWallet,
    args: [{ label: "mine", toJSON: () => ({}) }],
    refusal: "0: expected data",
  },
  {
    what: "a list as the key of a setting",
    member: wallet.getGlobalCfg().set,
    args: [["allowed_vsp_hosts"], ["https://a.org"]],
    refusal: "0: expected string",
  },
])("refuses $what", ({ member, args, refusal }) => {
  // `toThrow` looks for this text anywhere in the message, so the function's name in front of it
  // is not compared.
  expect(() => call(member, ...args)).toThrow(`can't take argument ${refusal}`);
});

it("reads a field of the page's data only once", () => {
  let reads = 0;
  const changing = {
    get label() {
      reads += 1;
      return `label ${reads}`;
    },
  };
  // A second read after the check would send `label 2`, which nobody had checked.
  call(wallet.setSelectedWallet, changing);
  expect(sentOn("set-selected-wallet")).toEqual([[{ label: "label 1" }]]);
});
