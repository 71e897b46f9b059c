/** Whether the wallet daemon gave this reason. The name of its error always stands before it. */
export const givesReason = (error: unknown, phrase: string): boolean => String(error).indexOf(phrase) > 0;

export const INSUFFICIENT_BALANCE = "insufficient balance";
