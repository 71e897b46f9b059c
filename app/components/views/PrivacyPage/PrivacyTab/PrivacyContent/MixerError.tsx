/*
 * Turns the unknown error of a mixer into text: a translatable message is translated, a wrong
 * passphrase gets its own wording, and the rest is shown as a plain message.
 */
import type { ComponentProps } from "react";
import { FormattedMessage } from "react-intl";
import { hasReason, plainMessage } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";

/**
 * The check for null is needed because its typeof is also "object", and "in" would throw on it.
 */
const isMessage = (error: unknown): error is ComponentProps<typeof FormattedMessage> =>
  typeof error === "object" && error !== null && "defaultMessage" in error;

/** The error of a mix, or a translated text. */
export const MixerError = ({ error }: { error: unknown }) => {
  if (isMessage(error)) return <FormattedMessage {...error} />;
  if (hasReason(error, "WRONG_PASSPHRASE")) {
    return <T id="errors.wrongPassphrase" m="Wrong private passphrase entered." />;
  }
  return plainMessage(error);
};
