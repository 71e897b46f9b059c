/*
 * Runs several members of one network inside the test process and checks what they share through
 * the log: the same chain after the leader leaves or a write breaks off, changes in order, orders
 * used once, refused transactions and notes that change together. Each test has a new directory,
 * so one of its members must take the lead itself. The others send it their requests over a local
 * socket and have read the resulting log entries before an answer resolves. All members leave
 * before the directory is deleted.
 */
import { appendFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { newAddressPubKeyHash } from "#app/helpers/addresses.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { Control } from "#simnet/control/client.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import { type Draft, draft, input, output, payToKey, serialize } from "./build.ts";
import type { Change } from "./chain.ts";
import { hash160, publicKeyOf, signatureHashes, signInput } from "./keys.ts";
import { createOrderHandler } from "./orderHandler.ts";

const privateKey = new Uint8Array(32).fill(1);
const keyHash = hash160(publicKeyOf(privateKey));
const address = newAddressPubKeyHash(keyHash, TestNetParams, 0) as string;

let directory: string;
const members: Control[] = [];
const enter = async (): Promise<Control> => {
  const member = await controlNetwork({ directory });
  members.push(member);
  return member;
};

beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), "simnet-"));
});

afterEach(() => {
  // splice(0) also empties the list for the next test. All members leave in one go, so none reacts
  // to a lost leader by taking the lead in a deleted directory.
  for (const member of members.splice(0)) member.leave();
  rmSync(directory, { recursive: true });
});

it("shows the same chain to all programs, also after the leader has left", async () => {
  const [first, second, third] = [await enter(), await enter(), await enter()];
  const hash = await second.pay(address, 500);
  expect(first.network.chain.unmined.has(hash)).toBe(true);
  const height = await third.mine();

  first.leave();
  // Both requests stay pending while the leader is gone and are sent again once there is a new
  // one, so either member may get the lower height.
  const heights = await Promise.all([second.mine(), third.mine()]);
  expect(heights.sort()).toEqual([height + 1, height + 2]);
  const late = await enter();
  for (const { network } of [second, third, late]) {
    expect(network.chain.tip).toEqual(late.network.chain.tip);
    const paid = network.chain.transactions.get(hash)!;
    expect(paid.height).toBe(height);
    expect(decodeRawTransaction(paid.raw).outputs[0].value).toBe(500);
  }
});

it("continues after a program was killed while it wrote to the log", async () => {
  const first = await enter();
  const height = await first.mine();
  first.leave();
  // Without its line break, this is what a write leaves when it is cut off. The next leader reads
  // the log and mends it before its miner writes.
  appendFileSync(join(directory, "testnet", "chain.log"), '{"type":"block","ha');
  expect(await (await enter()).mine()).toBe(height + 1);
  // With nobody left in the network, the next member must rebuild the chain from the log alone.
  members.pop()!.leave();
  expect((await enter()).network.chain.tip.height).toBe(height + 1);
});

it("reports each change in order, including a removed block", async () => {
  // Three members race for the lead, so the observed one may be the leader or a follower.
  const [control, { network }] = await Promise.all([enter(), enter(), enter()]);
  const changes: Change["type"][] = [];
  network.follow(({ type }) => changes.push(type));
  const hash = await control.pay(address, 500);
  await control.mine();
  await control.detach();
  // A follower reads the log before it settles an answer, so the listener has seen all three
  // changes by then.
  await network.ask("finishOrder", 0);
  // Detaching makes the payment unmined again within the same change, so no second "unmined" is
  // reported.
  expect(changes).toEqual(["unmined", "attached", "detached"]);
  expect([...network.chain.unmined.keys()]).toEqual([hash]);
});

it("applies an order to only one of several simultaneous calls", async () => {
  const { refuseNext } = await enter();
  const { network } = await enter();
  const { applyOrders } = createOrderHandler(network, "vava", "");
  await refuseNext({ program: "vava", call: "getinfo" }, "busy");
  const calls = await Promise.allSettled([1, 2, 3].map(() => applyOrders("getinfo", () => ({}))));
  expect(calls.map(({ status }) => status)).toEqual(["rejected", "fulfilled", "fulfilled"]);
});

it("rejects what a real network would reject", async () => {
  const { pay, mine, network } = await enter();
  const hash = await pay(address, 100_000);
  const coin = { hash, index: 0, value: 100_000 };
  const make = (atoms: number, spent = coin) => draft([input(spent)], [output(atoms, payToKey(keyHash))]);
  // The defaults are evaluated on every call, so each call signs a new draft and changing one
  // result leaves the others intact.
  const signed = (made = make(90_000), key = privateKey, script = payToKey(keyHash)) => {
    made.inputs[0].sigScript = signInput(signatureHashes(made)(0, script), key);
    return made;
  };
  const publish = (transaction: Draft): Promise<string> =>
    network.ask("publish", serialize(transaction).toString("hex"));

  await expect(publish(make(90_000, { ...coin, index: 5 }))).rejects.toThrow(`output ${hash}:5 is unknown`);
  const { sigScript } = signed().inputs[0];
  const later = signed();
  later.outputs[0].value -= 1;
  const badlySigned = {
    "no signature": make(90_000),
    "another key": signed(make(90_000), new Uint8Array(32).fill(2)),
    "another spent script": signed(make(90_000), privateKey, payToKey(new Uint8Array(20))),
    "an output changed later": later,
    "a broken signature": draft([input(coin, sigScript.with(10, sigScript[10] ^ 1))], make(90_000).outputs),
  };
  for (const [fault, transaction] of Object.entries(badlySigned)) {
    await expect(publish(transaction), fault).rejects.toThrow("is not signed by its key");
  }
  await expect(publish(signed(make(100_001)))).rejects.toThrow("spends more than its inputs hold");
  await expect(publish(signed(make(99_999)))).rejects.toThrow("fee of 1 atoms is under the required");
  // Counted twice, the coin would give 200,000 atoms, enough for the output of 190,000, so only
  // the repetition is at fault. Each input needs its own signature because its index enters the
  // hash.
  const twice = draft([input(coin), input(coin)], make(190_000).outputs);
  twice.inputs.forEach((one, index) => {
    one.sigScript = signInput(signatureHashes(twice)(index, payToKey(keyHash)), privateKey);
  });
  await expect(publish(twice)).rejects.toThrow(`spends output ${hash}:0 twice`);
  const first = await publish(signed());
  // Publishing a known transaction again returns its hash; only a different one that spends the
  // same coin is refused.
  expect(await publish(signed())).toBe(first);
  await expect(publish(signed(make(80_000)))).rejects.toThrow(`already spent by transaction ${first}`);
  await mine();
  expect(network.chain.transactions.get(first)!.height).toBe(network.chain.tip.height);
});

it("changes several notes together, and none when another program has changed one of them first", async () => {
  const [first, second] = [await enter(), await enter()];
  const change = (member: Control, before: string | undefined, after: string) =>
    member.network.ask("changeNotes", [
      { key: "a", before, after },
      { key: "b", after: `${after} too` },
    ]);
  expect(await change(first, undefined, "1")).toBe(true);
  // The second member still expects "a" to be absent, but it is "1" by now, so "b" must not become
  // "2 too" either.
  expect(await change(second, undefined, "2")).toBe(false);
  expect([...second.network.chain.notes]).toEqual([
    ["a", "1"],
    ["b", "1 too"],
  ]);
});
