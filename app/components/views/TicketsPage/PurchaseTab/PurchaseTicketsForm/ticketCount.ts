/** A blank field holds an empty text. */
export type TicketCount = number | "";

/** The count after a press of a button or an edit of its field. */
export const countAfter = (count: TicketCount, edit: "more" | "less" | { typed: string }): TicketCount => {
  if (edit === "more") return Number(count) + 1;
  if (edit === "less") return Math.max(1, Number(count) - 1);
  if (edit.typed === "") return "";
  return Number.parseInt(edit.typed, 10) || count;
};
