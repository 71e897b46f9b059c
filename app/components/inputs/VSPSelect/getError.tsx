/*
 * Turns the error of a failed VSP request into the shown message: a translated timeout text naming
 * the host, or else the error's own message.
 */
import type { ReactNode } from "react";
import { isVSPTimeout } from "#app/actions/VSPActions.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";

/** The reason why a VSP can't be chosen. */
export const getError = (error: unknown): ReactNode => {
  if (isVSPTimeout(error)) {
    return <T id="vsp.select.error" m="Timeout with vsp: {vsp}" values={{ vsp: error.vspHost }} />;
  }
  return errorMessage(error);
};
