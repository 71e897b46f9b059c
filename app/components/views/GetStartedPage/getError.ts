import { isValidElement, type ReactNode } from "react";

/** A failure as it can be shown: the words of an error or of a failed daemon call, the whole of any other record. */
export const getError = (error: unknown): ReactNode => {
  if (!error) return undefined;
  if (isValidElement(error)) return error;
  if (error instanceof Error) return error.message;
  return typeof error === "object" && !Object.hasOwn(error, "toString") ? JSON.stringify(error) : String(error);
};
