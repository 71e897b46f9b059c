/*
 * Checks the decoder of the daemons' messages on real schemas. Most inputs are encoded by the
 * protobuf library through `wire`; those that the library would not write itself, such as an empty
 * map pair or unpacked numbers, are given as single bytes. Strict equality is used where a missing
 * key must be told apart from one that is undefined.
 */
import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { ChannelSchema, GetInfoResponseSchema, WalletBalanceResponseSchema } from "#proto/gen/lnrpc_pb.ts";
import {
  AccountsResponseSchema,
  GetTransactionsResponseSchema,
  RescanPointResponseSchema,
  SignTransactionResponseSchema,
  SpvSyncResponseSchema,
  ValidateAddressResponseSchema,
} from "#proto/gen/walletrpc_pb.ts";
import { readPlain, readRaw } from "./plainRecord.ts";

const wire = <D extends DescMessage>(schema: D, message: MessageInitShape<D>) =>
  toBinary(schema, create(schema, message));

it("returns every field of a message, with bytes as text and enumerations and 64-bit integers as numbers", () => {
  // 4294967295 is the largest unsigned 32-bit number and would become -1 if read as signed. 2.1 ×
  // 10^15 is below 2^53, so it stays exact as a number. The bytes 251 and 255 give "+/8=", which
  // shows the standard base64 alphabet, not the one for URLs.
  const bytes = wire(AccountsResponseSchema, {
    accounts: [
      {
        accountNumber: 4294967295,
        accountName: "Čeština",
        totalBalance: 2_100_000_000_000_000n,
        accountUnlocked: true,
      },
      { totalBalance: -1n },
    ],
    currentBlockHash: new Uint8Array([251, 255]),
    currentBlockHeight: -1,
  });
  // `totalBalance` is left out because both accounts set it.
  const zeros = {
    accountNumber: 0,
    accountName: "",
    externalKeyCount: 0,
    internalKeyCount: 0,
    importedKeyCount: 0,
    accountEncrypted: false,
    accountUnlocked: false,
  };
  expect(readPlain(AccountsResponseSchema, bytes)).toStrictEqual({
    accountsList: [
      {
        ...zeros,
        accountNumber: 4294967295,
        accountName: "Čeština",
        totalBalance: 2_100_000_000_000_000,
        accountUnlocked: true,
      },
      { ...zeros, totalBalance: -1 },
    ],
    currentBlockHash: "+/8=",
    currentBlockHeight: -1,
  });
});

it("returns zero values for absent scalars and lists, and no key for an absent message", () => {
  const nothing = new Uint8Array(0);
  expect(readPlain(SpvSyncResponseSchema, nothing)).toStrictEqual({ synced: false, notificationType: 0 });
  expect(readPlain(RescanPointResponseSchema, nothing)).toStrictEqual({ rescanPointHash: "" });
  expect(readPlain(GetTransactionsResponseSchema, nothing)).toStrictEqual({ unminedTransactionsList: [] });
});

it("returns maps as lists of pairs, 64-bit ids as text, and the field `private` under another name", () => {
  // Objects list integer keys in ascending order, so 0 is encoded before 9, and the decoder keeps
  // the order of the message.
  const { featuresMap } = readPlain(GetInfoResponseSchema, wire(GetInfoResponseSchema, { features: { 9: {}, 0: {} } }));
  expect(featuresMap).toStrictEqual([
    [0, {}],
    [9, {}],
  ]);
  // a pair with zero as key and value may be encoded as an empty message
  const { accountBalanceMap } = readPlain(WalletBalanceResponseSchema, Uint8Array.of(0x2a, 0));
  // 0x2a is field 5 with a length, and the length is 0. No part of the pair is read, so the key
  // stays at its zero value and the value is decoded from an empty message.
  expect(accountBalanceMap).toStrictEqual([["", {}]]);

  // The id is 2^64 - 1, which a number would round to 2^64.
  const channel = wire(ChannelSchema, { chanId: "18446744073709551615", private: true, capacity: 5n });
  expect(readPlain(ChannelSchema, channel)).toMatchObject({
    chanId: "18446744073709551615",
    pb_private: true,
    capacity: 5,
  });
  // The zero value of an id is text as well.
  expect(readPlain(ChannelSchema, new Uint8Array(0))).toMatchObject({ chanId: "0", pb_private: false });
});

it("creates separate lists for each record", () => {
  // Both records come from the same cached layout, so a list kept there would be shared and the
  // push would show up in the second.
  const [first, second] = [0, 1].map(() => readPlain(ValidateAddressResponseSchema, new Uint8Array(0)));
  first.pkScriptAddrsList.push("x");
  expect(second.pkScriptAddrsList).toEqual([]);
});

// 0x12 is field 2 with a length, here 3 bytes for both numbers; 0x10 is field 2 with one number,
// so it is repeated. 0xac, 2 is 44 + 2 × 128 = 300.
it.each([
  { form: "packed", bytes: [0x12, 3, 1, 0xac, 2] },
  { form: "single", bytes: [0x10, 1, 0x10, 0xac, 2] },
])("decodes numbers in $form form", ({ bytes }) => {
  const { unsignedInputIndexesList } = readRaw(SignTransactionResponseSchema, Uint8Array.from(bytes));
  expect(unsignedInputIndexesList).toEqual([1, 300]);
});

it("skips unknown fields, and rejects a truncated message", () => {
  const known = wire(RescanPointResponseSchema, { rescanPointHash: new Uint8Array([1, 2, 3]) });
  // 0x7a is field 15 with a length, followed by 2 and two bytes of content. The decoder must step
  // over all four to find the known field.
  const withUnknown = Uint8Array.from([0x7a, 2, 9, 9, ...known]);
  expect(readPlain(RescanPointResponseSchema, withUnknown)).toEqual({ rescanPointHash: "AQID" });
  // The field still announces 3 bytes, but fewer are left after the cut.
  expect(() => readPlain(RescanPointResponseSchema, known.subarray(0, 3))).toThrow(RangeError);
});
