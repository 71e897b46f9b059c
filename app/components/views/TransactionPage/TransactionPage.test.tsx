// @vitest-environment happy-dom
import { act, cleanup, screen } from "@testing-library/react";
import { Route, Routes } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { TestNetParams } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type {
  NormalizedRegularTransaction,
  NormalizedStakeTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";
import { draft, output, payToKey, serialize } from "#simnet/chain/build.ts";
import { eventually } from "#test/eventually.ts";
import { sampleTicket, sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { putBridge } from "#test/page/bridge.ts";
import { drawPage } from "#test/page/draw.tsx";
import { putHistory } from "#test/page/fakeHistory.ts";
import { testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";
import { TransactionPage } from "./index.ts";

// Vitest moves these mocks above the imports, so the page already gets the fakes when it is first
// loaded.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
vi.mock("#app/middleware/walletHistory.ts", () => import("#test/page/fakeHistory.ts"));

// Removes the drawn page, so that the next test can't find its texts on the screen.
afterEach(cleanup);

/**
 * 64 hex digits, the length of a 32-byte hash.
 */
const HASH = "ab".repeat(32);
/**
 * The default answer of the wallet to a lookup. A test sees a transaction only if it puts it into
 * the state or replaces this.
 */
const stranger = async () => {
  throw new Error("5 NOT_FOUND: item does not exist");
};

type Listed = { regular?: NormalizedRegularTransaction; stake?: NormalizedStakeTransaction };

/**
 * Draws the page for HASH with at most one transaction of each kind in the state. Methods in the
 * wallet argument override the defaults, as they are spread last. Tests rely on the height of 100
 * for confirmations, and on the wallet's "no" for the treasury agenda.
 */
const draw = ({ regular, stake }: Listed = {}, wallet: Partial<WalletBridge> = {}) => {
  putBridge({ wallet: { getTransaction: stranger, getServiceEndpoints: () => ({}) as never, ...wallet } });
  const { currentSettings } = testState().settings;
  return drawPage(
    <Routes>
      <Route path="/transactions/history/:txHash" element={<TransactionPage />} />
    </Routes>,
    {
      path: `/transactions/history/${HASH}`,
      state: {
        settings: { currentSettings: { ...currentSettings, network: "testnet" } },
        grpc: {
          walletService: "wallet",
          currentBlockHeight: 100,
          balances: [testAccount(0, "default")],
          getVoteChoicesResponse: [
            { agendaId: "treasury", agendaDescription: "", choiceId: "no", choiceDescription: "" },
          ],
          regularTransactions: TransactionIndex.empty<NormalizedRegularTransaction>().with(regular ? [regular] : []),
          stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>().with(stake ? [stake] : []),
        },
      },
    },
  );
};

const key = (byte: number) => new Uint8Array(20).fill(byte);
const addressOf = (byte: number) => checkEncode(key(byte), TestNetParams.PubKeyHashAddrID);
/**
 * Builds a raw transaction without inputs, in which output i pays i + 1 to key(i + 1). The last of
 * n outputs therefore pays addressOf(n), and no two share an address while n stays below 256.
 */
const paying = (outputs: number) =>
  serialize(
    draft(
      [],
      Array.from({ length: outputs }, (_, i) => output(i + 1, payToKey(key(i + 1)))),
    ),
  ).toString("hex");

// The two cases lie on either side of the limit: 10 outputs are still listed, 11 are not.
it.each([
  { others: 10, isListed: true },
  { others: 11, isListed: false },
])("lists $others outputs to others: $isListed", async ({ others, isListed }) => {
  draw({ regular: sampleTransaction(1, { txHash: HASH, rawTx: paying(others), txDirection: "sent", height: 99 }) });
  await screen.findByText("1 confirmation");
  // The full address is expected once, from the summary, because the list of outputs shortens it.
  expect(screen.queryAllByText(addressOf(others))).toHaveLength(isListed ? 1 : 0);
  // The notice appears twice, in the summary and in the list of outputs. The two texts end
  // differently, so only their common beginning is matched.
  expect(screen.queryAllByText(/^Please use the txid link above/)).toHaveLength(isListed ? 0 : 2);
});

it("shows no confirmations of a payment that was taken back", async () => {
  const { store } = draw({ regular: sampleTransaction(1, { txHash: HASH, rawTx: paying(1), height: 99 }) });
  await screen.findByText("1 confirmation");
  const nothing = { regularTransactions: [], stakeTransactions: [] };
  // Takes the transaction out of the state while its page is open. The wallet's default answer is
  // that it does not exist, so the page has nothing left to show.
  act(() => void store.dispatch({ type: "TRANSACTIONS_REVISED", gone: [HASH], ...nothing }));
  await screen.findByText("Transaction not found");
});

it("shows the choices in a vote, and where the wallet's current choice differs", async () => {
  // The vote says "yes" while the wallet is set to "no", which has to bring up the alert.
  const voteScript = { voteChoices: { treasury: "yes" }, version: 9, bits: "0x0005", isLastBlockValid: 1 };
  // The height equals the current one, so there are 0 confirmations and the block still awaits
  // approval.
  const vote = sampleTicket(1, "voted", { txHash: HASH, txType: "vote", ticketHash: "cd", voteScript, height: 100 });
  const { history, user } = draw({ stake: vote });
  await screen.findByText("Mined, block awaiting approval");
  expect(screen.getByText(/^This doesn't align .* \(no\)$/)).toBeTruthy();
  await user.click(screen.getByRole("link", { name: "cd" }));
  expect(history.location.pathname).toBe("/transactions/history/cd");
});

// Covers both labels for leaving, and which fee is used. The spender's fee is 700 in each case,
// but only the revocation may show it, and the tickets have to show their own.
it.each([
  { txType: "ticket", status: "voted", left: "Voted On", fee: "0.0000298 TAV" },
  { txType: "ticket", status: "revoked", left: "Missed On", fee: "0.0000298 TAV" },
  { txType: "revocation", status: "revoked", left: "Missed On", fee: "0.000007 TAV" },
] as const)("a $txType of a ticket that is $status shows when it $left, and its own fee", async (row) => {
  const { txType, status, left, fee } = row;
  draw({ stake: sampleTicket(1, status, { txHash: HASH, txType, spenderTxFee: 700 }) });
  await screen.findByText(left);
  // The value stands beside its label, so the text is read from the element around both.
  expect((await screen.findByText("Transaction fee:")).parentElement?.textContent).toContain(fee);
});

const VSP = "https://vsp.example";
/**
 * An unmined ticket with three outputs in its raw form. An empty host stands for a ticket without
 * a VSP.
 */
const ticketOf = (vspHost: string) =>
  sampleTicket(1, "unmined", {
    txHash: HASH,
    isPending: true,
    rawTx: paying(3),
    ticketTx: { vspHost } as NormalizedStakeTransaction["ticketTx"],
  });

it("requests a ticket's status from its VSP, signed by the ticket's owner", async () => {
  // The signature is given in hex, but the VSP expects base64: the bytes 51 60 become "UWA=".
  const signMessage = vi.fn(async () => ({ signature: "5160" }));
  const { user, history } = draw(
    { stake: ticketOf(VSP) },
    {
      validateAddress: async () => ({ accountNumber: 0 }) as never,
      unlockAccount: async () => true,
      lockAccount: async () => true,
      signMessage,
      allowVSPHost: async () => undefined as never,
      // Answers with a status only if both the host and the converted signature are right, so a
      // wrong request would leave the rows missing. The answer has an empty choice and no treasury
      // policy, for the checks below.
      getVSPTicketStatus: async ({ host, sig }) => {
        const known = { feetxhash: "fee", feetxstatus: "broadcast", tspendpolicy: { spend: "", other: "no" } };
        return { data: host === VSP && sig === "UWA=" ? known : { code: 5, message: "bad signature" } } as never;
      },
    },
  );
  await user.click(await screen.findByRole("button", { name: "Fetch VSP Ticket Status" }));
  await user.type(await screen.findByLabelText("Private Passphrase"), "secret{Enter}");
  expect((await screen.findByText("spend")).parentElement?.textContent).toBe("spend abstain");
  // The signing address is the one that the ticket's second output pays, and the message is this
  // exact JSON text.
  expect(signMessage).toHaveBeenCalledWith("wallet", addressOf(2), `{"tickethash":"${HASH}"}`);
  expect(screen.queryByText("Treasury Policy")).toBeNull();
  await user.click(screen.getByRole("link", { name: "fee" }));
  expect(history.location.pathname).toBe("/transactions/history/fee");
});

// The button is missing for two different reasons: the ticket has no host, and the vote has one
// but is not a ticket.
it.each([
  { of: "a ticket without a VSP", stake: ticketOf("") },
  { of: "a vote", stake: { ...ticketOf(VSP), txType: "vote" as const } },
])("sends no request to a VSP for $of", async ({ stake }) => {
  draw({ stake });
  // Waits until the page is drawn, since the check for a missing button would also pass on an
  // empty page.
  await screen.findByText("I/O Details");
  expect(screen.queryByRole("button", { name: "Fetch VSP Ticket Status" })).toBeNull();
});

// An unknown transaction gets a text of its own, while any other failure is shown as the wallet
// worded it.
it.each([
  { refusal: "5 NOT_FOUND: item does not exist", said: "Transaction not found" },
  { refusal: "14 UNAVAILABLE: no connection", said: "14 UNAVAILABLE: no connection" },
])("requests the transaction once, and shows $said", async ({ refusal, said }) => {
  const getTransaction = vi.fn(async () => {
    throw new Error(refusal);
  });
  draw({}, { getTransaction });
  expect(await screen.findByText(said)).toBeTruthy();
  // A failed lookup must not be repeated when the page is drawn again.
  expect(getTransaction).toHaveBeenCalledTimes(1);
});

/**
 * A mined transaction as the lookup gives it: it has a block hash, but -1 in place of its height.
 */
const known = testTransaction(HASH, -1, { blockHash: new Uint8Array(32), rawTx: paying(1) });

// The history supplies the missing height: 42 at a current height of 100 gives 58 confirmations.
// If the history is empty, the page shows "Confirmed" without a number.
it.each([
  {
    history: [testTransaction(HASH, 42, { blockHash: new Uint8Array(32), rawTx: paying(1) })],
    confirmations: "58 confirmations",
  },
  { history: [], confirmations: undefined },
])("shows the available data of an old transaction: $confirmations", async ({ history, confirmations }) => {
  // Has to be filled before the page is drawn, so the page finds it at its first request.
  putHistory(history);
  draw({}, { getTransaction: async (_, txHash) => (txHash === HASH ? known : stranger()) });
  expect(await screen.findByText("Confirmed")).toBeTruthy();
  // The number can arrive after the first drawing, so the check is repeated. The pattern does not
  // match "Confirmed", so without a height there is no element and the text is undefined.
  await eventually(() => expect(screen.queryByText(/confirmation/)?.textContent).toBe(confirmations));
  expect(screen.queryByRole("button", { name: "Abandon Transaction" })).toBeNull();
});
