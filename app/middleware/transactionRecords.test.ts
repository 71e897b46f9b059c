/*
 * Checks how the daemon's transaction and ticket messages become the page's records: direction,
 * type, block data, both forms of the hash, and the copying of bytes. `details` builds a message
 * from a few given fields, and `rawTransaction` serializes a transaction just far enough to be
 * decoded. The expected values follow from these inputs, so a change to a helper's defaults also
 * changes what the tests expect.
 */
import { describe, expect, it } from "vitest";
import type { TransactionDetails } from "#app/constants/records.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { formatTicket, formatTransaction, formatUnminedTransaction, TransactionType } from "./transactionRecords.ts";

const { REGULAR, TICKET_PURCHASE, VOTE, REVOCATION, COINBASE } = TransactionType;

/**
 * `spent` becomes one debit and `received` one credit; zero or nothing leaves the list empty.
 * `given` is spread last, so that a field named by a test replaces the default.
 */
const details = (given: Partial<TransactionDetails> & { spent?: number; received?: number }): TransactionDetails => ({
  hash: Uint8Array.from({ length: 32 }, (_, i) => i),
  transaction: new Uint8Array(0),
  debitsList: given.spent ? [{ index: 0, previousAccount: 3, previousAmount: given.spent }] : [],
  creditsList: given.received
    ? [{ index: 1, account: 0, internal: false, amount: given.received, address: "Ds1", outputScript: "dqk=" }]
    : [],
  fee: 0,
  timestamp: 1_700_000_000,
  transactionType: REGULAR,
  ...given,
});

/** A transaction with `inputs` inputs and one output for each value, without witness. */
const rawTransaction = (inputs: number, values: number[], script = [0x6a]) => {
  // Eight bytes for each value, in the machine's byte order: on a little-endian one, 5 becomes 5,
  // 0, 0, 0, 0, 0, 0, 0.
  const value = (atoms: number) => [...new Uint8Array(new BigUint64Array([BigInt(atoms)]).buffer)];
  // The number of inputs is the fifth byte, at offset 4, where `isMixing` looks for it. Both
  // counts take a single byte here, so this suits small numbers only.
  return Uint8Array.from([
    ...[1, 0, 1, 0, inputs],
    ...Array<number[]>(inputs).fill(Array(41).fill(7)).flat(),
    values.length,
    ...values.flatMap((atoms) => [...value(atoms), 0, 0, script.length, ...script]),
    ...Array(8).fill(0),
  ]);
};

describe("a transaction's record", () => {
  // 60 - 100 is -40, exactly the fee, which makes a ticket fee; 50 - 100 is -50 and pays somebody.
  // The third case needs the check for a negative amount: `0 === -0` is true, so the comparison
  // with the fee alone would call it a ticket fee.
  it.each([
    { spent: 100, received: 60, fee: 40, direction: "ticketfee", amount: -40 },
    { spent: 100, received: 50, fee: 40, direction: "sent", amount: -50 },
    { spent: 100, received: 100, fee: 0, direction: "sent", amount: 0 },
    { spent: 0, received: 5, fee: 0, direction: "received", amount: 5 },
  ])(
    "that spends $spent, receives $received and pays $fee has the direction $direction",
    ({ direction, amount, ...given }) => {
      expect(formatUnminedTransaction(details(given))).toMatchObject({ direction, amount });
    },
  );

  // Stake transactions get no direction, although 5 was received. Type 9 is not in the table: its
  // record has no `txType`, but still a direction.
  it.each([
    { transactionType: TICKET_PURCHASE, txType: "ticket", isStake: true, direction: undefined },
    { transactionType: VOTE, txType: "vote", isStake: true, direction: undefined },
    { transactionType: REVOCATION, txType: "revocation", isStake: true, direction: undefined },
    { transactionType: COINBASE, txType: "coinbase", isStake: false, direction: "received" },
    { transactionType: 9, txType: undefined, isStake: false, direction: "received" },
  ])("of the daemon's type $transactionType has the type $txType", ({ transactionType, ...expected }) => {
    const record = formatUnminedTransaction(details({ transactionType, received: 5 }));
    expect({ txType: record.txType, isStake: record.isStake, direction: record.direction }).toEqual(expected);
  });

  it("takes height, hash and time from its block, and its own time when the block has none", () => {
    const hash = new Uint8Array(32).fill(1);
    const mined = formatTransaction({ hash, height: 5, timestamp: 1_600_000_000 }, details({}), 2);
    expect(mined).toMatchObject({ blockHash: hash, height: 5, timestamp: 1_600_000_000, index: 2 });
    // A block time of 0 counts as none.
    expect(formatTransaction({ hash, height: 5, timestamp: 0 }, details({})).timestamp).toBe(1_700_000_000);
    expect(formatUnminedTransaction(details({}))).toMatchObject({ blockHash: null, height: -1 });
  });

  it("contains its hash in wire order as bytes and in display form as text", () => {
    const { hash, txHash } = formatUnminedTransaction(details({}));
    expect(txHash).toBe("1f1e1d1c1b1a191817161514131211100f0e0d0c0b0a09080706050403020100");
    expect(rawHashToHex(hash as Uint8Array)).toBe(txHash);
    // An empty hash gives null, not an empty text.
    expect(formatUnminedTransaction(details({ hash: new Uint8Array(0) })).txHash).toBeNull();
  });

  it("recognises a mixing transaction, and tolerates one that cannot be decoded", () => {
    const denomination = 2 ** 20;
    const mix = rawTransaction(3, [denomination, denomination, denomination, 5]);
    expect(formatUnminedTransaction(details({ transaction: mix })).isMix).toBe(true);
    expect(formatUnminedTransaction(details({ transaction: rawTransaction(3, [1, 2, 3]) })).isMix).toBe(false);
    // The first 20 bytes still contain the input count of 3, so the quick check passes and the
    // decoder fails within the first input. The record is created all the same, with its bytes as
    // hex.
    expect(formatUnminedTransaction(details({ transaction: mix.subarray(0, 20) }))).toMatchObject({
      isMix: false,
      rawTx: Buffer.from(mix.subarray(0, 20)).toString("hex"),
    });
    expect(formatUnminedTransaction(details({}))).toMatchObject({ isMix: false, rawTx: null });
  });

  it("copies its bytes, so that no view keeps the daemon's message in memory", () => {
    const message = new Uint8Array(10_000);
    const record = formatUnminedTransaction(details({ hash: message.subarray(50, 82) }));
    // The given hash is a view of a buffer of 10,000 bytes; the copy has a buffer of its own.
    expect((record.hash as Uint8Array).buffer.byteLength).toBe(32);
  });
});

describe("a ticket's record", () => {
  // The bytes run from 31 down to 0, so the display form, which reverses them, starts with
  // 00010203.
  const block = { hash: Uint8Array.from({ length: 32 }, (_, i) => 31 - i), height: 5, timestamp: 1_600_000_000 };
  const answer = {
    ticket: { ticket: details({ transactionType: TICKET_PURCHASE }), ticketStatus: 3 },
    vspHost: "https://v",
  };

  it("of a mined, unspent ticket names its block and has a spender without hash", () => {
    const { status, block: minedIn, ticket, spender } = formatTicket({ ...answer, block } as never);
    expect(status).toBe("live");
    expect(minedIn).toEqual({ ...block, hash: expect.stringMatching(/^0001020304/) });
    expect(ticket).toMatchObject({ height: 5, hash: ticket.txHash, vspHost: "https://v" });
    // An unmined ticket gets index 0, a mined one none.
    expect(ticket.index).toBeUndefined();
    expect(spender).toMatchObject({ txHash: null, rawTx: null, amount: 0, txType: "regular", direction: "sent" });
    // Without a hash to display, the spender keeps its empty bytes instead of a text.
    expect(spender.hash).toHaveLength(0);
  });

  it("of an unmined ticket that was spent has no block, and both hashes in display form", () => {
    const spent = { ...answer.ticket, spender: details({ transactionType: VOTE }), ticketStatus: 8 };
    const { status, block: minedIn, ticket, spender } = formatTicket({ ...answer, ticket: spent } as never);
    // Status 8 has no name in `TicketTypes`, which gives undefined and raises nothing.
    expect({ status, minedIn }).toEqual({ status: undefined, minedIn: null });
    expect(ticket).toMatchObject({ height: -1, index: 0 });
    expect(spender).toMatchObject({ height: -1, index: 0, hash: spender.txHash });
  });
});
