/*
 * Runs the Ledger client and its transport against a simulated device, which `plugInLedger` sets
 * up in a fresh temporary directory before each test. The tests change the device's state through
 * `ledger` while a transport is open, and look at what the calls return or how they reject. Keys
 * and transaction hashes are calculated a second time here, independently of the client, and
 * compared with its answers.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { HDKey } from "@scure/bip32";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { newAddressPubKeyHash } from "#app/helpers/addresses.ts";
import { hexToBytes } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/decodedTransaction.ts";
import { createPrefix, inputToTx } from "#app/helpers/ledger.ts";
import { selializeNoWitnessEncode, transactionHash } from "#app/helpers/msgTx.ts";
import { draft, input, output, payToKey } from "#simnet/chain/build.ts";
import { hash160 } from "#simnet/chain/keys.ts";
import type { LedgerOwner } from "#simnet/ledger/owner.ts";
import { plugInLedger } from "#test/simnet/ledger.ts";
import { CoinClient, createTransaction } from "./coinClient.ts";
import { openTransport } from "./transport.ts";

let directory: string;
let ledger: LedgerOwner;
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), "quelmont-ledger-"));
  ledger = plugInLedger(directory);
});
afterEach(() => {
  // Globals stubbed through `vi` would otherwise stay in place for the next test.
  vi.unstubAllGlobals();
  rmSync(directory, { recursive: true });
});

it("reads the account's key and its addresses", async () => {
  const transport = await openTransport();
  const client = new CoinClient({ transport, currency: "tavrel" });
  const xpub = await client.getWalletXpub({ path: "44'/42'/0'", xpubVersion: 0x043587d1 });
  // The version has to be the one passed to `getWalletXpub`, because the parser rejects a key
  // whose first four bytes differ from the versions it is given.
  const key = HDKey.fromExtendedKey(xpub, { public: 0x043587d1, private: 0 });
  // The path 44'/42'/0' has three steps, hence depth 3, and its last step is 0 with the hardened
  // bit, hence index 0x80000000.
  expect(key).toMatchObject({ depth: 3, index: 0x80000000 });
  const { bitcoinAddress } = await client.getWalletPublicKey("44'/42'/0'/1/5", { verify: false });
  // The steps 1 and 5 are not hardened, so the account's public key is enough to derive them. The
  // result must match what the device derives from the full path.
  const { publicKey } = key.deriveChild(1).deriveChild(5);
  expect(bitcoinAddress).toBe(newAddressPubKeyHash(hash160(publicKey!), TestNetParams, 0));
  await transport.close();
});

it("rejects with the vendor's error messages when the device can't answer", async () => {
  const transport = await openTransport();
  const client = new CoinClient({ transport, currency: "tavrel" });
  // A function, so that each expectation sends a new request over the same open transport after
  // the state has changed.
  const ask = () => client.getWalletPublicKey("44'/42'/0'/0/0", { verify: false });
  ledger.change({ application: "none" });
  await expect(ask()).rejects.toMatchObject({ statusCode: 0x6511 });
  ledger.change({ application: "another" });
  await expect(ask()).rejects.toMatchObject({ statusCode: 0x6e00 });
  await expect(openTransport()).rejects.toThrow("Unable to claim interface.");
  ledger.change({ isPluggedIn: false });
  await expect(ask()).rejects.toThrow("The device was disconnected.");
  await expect(openTransport()).rejects.toThrow("No device selected.");
  ledger.change({ isPluggedIn: true, application: "tavrel" });
  const again = await openTransport();
  await again.close();
});

it("spends a coin although another output of the same transaction has a newer script version", async () => {
  const script = payToKey(new Uint8Array(20));
  const coin = input({ hash: "11".repeat(32), index: 0, value: 5 });
  // The outputs 3 and 2 use up the coin of 5. Only the second has version 1, so the hash comes out
  // right only if the client passes on each output's own version.
  const received = draft([coin], [output(3, script), { ...output(2, script), version: 1 }]);
  const previous = decodeRawTransaction(selializeNoWitnessEncode(received), TestNetParams);
  const transport = await openTransport();
  // Spends output 0, worth 3, and pays the same amount to the same script by reusing that output,
  // so there is neither change nor a fee.
  const signed = await createTransaction(transport, {
    inputs: [[inputToTx(previous), 0]],
    associatedKeysets: ["44'/42'/0'/0/0"],
    changePath: null,
    outputScriptHex: createPrefix({ outputs: previous.outputs.slice(0, 1) }),
    lockTime: 0,
    sigHashType: 1,
    segwit: false,
    expiryHeight: new Uint8Array(4),
    useTrustedInputForSegwit: false,
    additionals: ["tavrel"],
  });
  const { inputs } = decodeRawTransaction(hexToBytes(signed), TestNetParams);
  // The input must name the hash of `received` calculated here. A previous transaction that was
  // serialized differently for the device would give another hash.
  expect(inputs).toMatchObject([{ prevTxId: transactionHash(received), outputIndex: 0 }]);
  await transport.close();
});
