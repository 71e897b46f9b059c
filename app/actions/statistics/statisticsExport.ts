/** Writes a statistic to a CSV file that the user chose, line by line as it is calculated. */

import { fs, wallet } from "#app/bridge.ts";
import { formatLocalISODate } from "#app/helpers/dateFormat.ts";
import { required } from "#app/helpers/required.ts";
import type { StatSeries } from "#app/reducers/statistics.ts";
import { currentBlockHeight, requireWalletService, timezone, tsDate, unitDivisor } from "#app/selectors/index.ts";
import { type Command, ofApplication } from "#app/store/index.ts";
import { eachMinedTransaction } from "../transactions/minedTransactions.ts";
import { stakeTransactionNormalizer } from "../transactions/transactionNormalizing.ts";
import { amounts, type Calculation, calculation } from "./statCalculation.ts";

/** One line for each mined transaction. */
export const transactionStats = calculation(({ startFunction, progressFunction }) => async (dispatch, getState) => {
  // These series have no type, so they are written as plain text and not divided by the unit.
  const plain = [{ name: "hash" }, { name: "type" }, { name: "direction" }];
  startFunction({ series: [...plain, ...amounts("fee", "amount", "credits", "debits")] });
  const toDate = tsDate(getState());
  await dispatch(
    eachMinedTransaction((mined) => {
      for (const { timestamp, txHash, txType, direction, fee, amount, creditsAmount, debitsAmount } of mined) {
        const values = { hash: txHash, type: txType, direction, fee, amount };
        // Values are matched to columns by name, so the keys must be those announced in
        // `startFunction`.
        progressFunction(toDate(timestamp), { ...values, credits: creditsAmount, debits: debitsAmount });
      }
    }),
  );
});

/** One line for each ticket, with its outcome. */
export const ticketStats = calculation(({ startFunction, progressFunction }) => async (dispatch, getState) => {
  startFunction({
    series: [
      { name: "spenderTimestamp", type: "VALUE_TYPE_DATETIME" },
      { name: "status" },
      { name: "ticketHash" },
      { name: "spenderHash" },
      ...amounts("sentAmount", "returnedAmount"),
    ],
  });
  const toDate = tsDate(getState());
  // Loads the tickets of all blocks up to the current height before the first line is written.
  const tickets = await wallet.getTickets(requireWalletService(getState()), 0, currentBlockHeight(getState()));
  for (const { ticket, spender, status = "unknown" } of tickets) {
    // `status` follows the spread, so the default also applies when the ticket's own record has a
    // status.
    const record = dispatch(stakeTransactionNormalizer({ ...ticket, ticket, spender, status }));
    // The line's time is that of the purchase. A ticket that is still unspent has null as the time
    // of its spender.
    progressFunction(toDate(record.enterTimestamp), {
      spenderTimestamp: record.leaveTimestamp === null ? null : toDate(record.leaveTimestamp),
      status: record.status,
      ticketHash: record.ticketHash,
      spenderHash: record.spenderHash,
      sentAmount: record.ticketInvestment,
      returnedAmount: record.ticketReturnAmount,
    });
  }
});

/** Lines are written in batches: the page would otherwise wait for every single write. */
const BLOCK_LENGTH = 64 * 1024;

const openCsv = (path: string) => {
  const handle = fs.openWritable(path);
  let waiting = "";
  // Empties the buffer before writing, so a block whose write fails is not written a second time.
  const flush = () => {
    const block = waiting;
    waiting = "";
    if (block) fs.writeSync(handle, block);
  };
  return {
    write: (fields: readonly string[]) => {
      waiting += `${fields.join(",")}\n`;
      // The limit is checked after adding a line, so a block can be longer than `BLOCK_LENGTH` by
      // part of a line.
      if (waiting.length >= BLOCK_LENGTH) flush();
    },
    finish: () => {
      // If this last write fails, the handle is still open, and `giveUp` can close it.
      flush();
      fs.closeSync(handle);
    },
    /** Keeps the file that existed before. */
    giveUp: () => fs.closeSync(handle, true),
  };
};

/** Formats a value for the file. Numbers have as many decimals as the unit, including those that are no amounts. */
const fieldWriter = (divisor: number, zone: string) => {
  // A divisor of 100000000 gives 8 decimals, so 5 atoms become 0.00000005. A divisor of 1 gives
  // none, and they stay 5.
  const decimals = Math.ceil(Math.log10(divisor));
  const field = (value: unknown): string => {
    if (value === undefined || value === null) return "";
    if (typeof value === "number") return value.toFixed(decimals);
    // Quotation marks inside a text get a backslash: `a "b"` is written as `"a \"b\""`.
    return `"${String(value).replaceAll('"', '\\"')}"`;
  };
  // A missing date becomes a quoted empty string, unlike other missing values, which leave the
  // field empty.
  const date = (value: unknown) => field(value instanceof Date ? formatLocalISODate(value, zone) : "");
  const amount = (value: unknown) => field(typeof value === "number" ? value / divisor : value);
  const ofSeries = ({ type }: StatSeries) =>
    type === "VALUE_TYPE_ATOMAMOUNT" ? amount : type === "VALUE_TYPE_DATETIME" ? date : field;
  return { field, date, ofSeries };
};

export type CsvExportRequest = { calcFunction: Calculation; csvFilename: string };

/** Resolves when the file is complete. */
export const exportStatToCSV =
  (request: CsvExportRequest): Command =>
  async (dispatch) => {
    try {
      await fs.confirmPath(request.csvFilename, "write");
    } catch (error) {
      // A path that isn't confirmed ends the export before it starts. The error goes to the store,
      // and the promise still resolves.
      dispatch({ type: "EXPORT_ERROR", error });
      return;
    }
    await dispatch(writeCsv(request));
  };

/** Keeps running when the wallet closes, to report that the file is incomplete. */
const writeCsv = ({ calcFunction, csvFilename }: CsvExportRequest): Command =>
  ofApplication(async (dispatch, getState) => {
    // Read once, so that a change of the settings during the export can't mix units or time zones
    // in one file.
    const { field, date, ofSeries } = fieldWriter(unitDivisor(getState()), timezone(getState()));
    let file: ReturnType<typeof openCsv> | undefined;
    let writeRow: (time: Date | undefined, values: Record<string, unknown>) => void;
    // Set by the first failure or by completion. Whatever fails later is ignored, so an export has
    // a single outcome.
    let isOver = false;
    const fail = (error: unknown) => {
      if (isOver) return;
      isOver = true;
      try {
        // There is no file yet if the failure came before or while opening it.
        file?.giveUp();
      } catch {
        // the first failure is the one to report
      }
      dispatch({ type: "EXPORT_ERROR", error });
    };
    const exporting = dispatch(
      calcFunction({
        startFunction: ({ series, noTimestamp }) => {
          // Comes before the file is opened, so that a failure to open it also ends an export that
          // the store knows has started.
          dispatch({ type: "EXPORT_STARTED" });
          const columns = series.map((one) => ({ name: one.name, write: ofSeries(one) }));
          file = openCsv(csvFilename);
          const { write } = file;
          write([...(noTimestamp ? [] : ["time"]), ...columns.map(({ name }) => name)].map(field));
          // Exists only from here on, so a calculation must call `startFunction` before its first
          // point.
          writeRow = (time, values) => {
            const fields = columns.map((column) => column.write(values[column.name]));
            write(noTimestamp ? fields : [date(time), ...fields]);
          };
        },
        progressFunction: (time, values) => writeRow(time, values),
        endFunction: () => {
          // Must come before `isOver` is set: if closing fails, the error reaches `fail`, which
          // would otherwise ignore it and report nothing.
          required(file, "file to export to").finish();
          isOver = true;
          dispatch({ type: "EXPORT_COMPLETED", filename: csvFilename });
        },
        errorFunction: fail,
      }),
    );
    // Catches a calculation that rejects instead of calling `errorFunction`, as when the wallet
    // closes. If `fail` has already run, this second call does nothing.
    await exporting.catch(fail);
  });
