/** An empty field contains an empty text. */
export type TicketCount = number | "";

/** The new number after a click on a button or an edit of the field. */
export const countAfter = (count: TicketCount, edit: "more" | "less" | { typed: string }): TicketCount => {
  if (edit === "more") return Number(count) + 1;
  if (edit === "less") return Math.max(1, Number(count) - 1);
  if (edit.typed === "") return "";
  return Number.parseInt(edit.typed, 10) || count;
};
