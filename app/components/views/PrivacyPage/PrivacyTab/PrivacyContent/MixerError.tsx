import type { ComponentProps } from "react";
import { FormattedMessage } from "react-intl";
import { errorContent } from "#app/helpers/errors.ts";

const isMessage = (error: unknown): error is ComponentProps<typeof FormattedMessage> =>
  typeof error === "object" && error !== null && "defaultMessage" in error;

/** What a mix failed with, or a text of the interface. */
export const MixerError = ({ error }: { error: unknown }) =>
  isMessage(error) ? <FormattedMessage {...error} /> : errorContent(error);
