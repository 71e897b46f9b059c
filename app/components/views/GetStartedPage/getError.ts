import { isValidElement, type ReactNode } from "react";

/** A failure as it can be shown: the words of an error, the whole of any other record. */
export const getError = (error: unknown): ReactNode => {
  if (!error) return undefined;
  if (isValidElement(error)) return error;
  if (error instanceof Error) return error.message;
  return typeof error === "object" ? JSON.stringify(error) : String(error);
};
