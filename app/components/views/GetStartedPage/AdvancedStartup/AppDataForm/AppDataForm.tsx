/*
 * Draws the directory field of the startup form. The path itself belongs to the parent; only the
 * decision to show errors is kept here.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { PathBrowseInput } from "#app/components/inputs/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Input, Label, Row } from "../../helpers/index.ts";
import styles from "./AppDataForm.module.css";

type Props = { appdata: string; onChange: (path: string) => void };

/** The data directory of the node that is started here. */
export const AppDataForm = ({ appdata, onChange }: Props) => {
  const { formatMessage } = useIntl();
  // Starts false, so an empty field shows no error before the user has touched it. Nothing sets it
  // back while the form is mounted.
  const [hasFailedAttempt, setHasFailedAttempt] = useState(false);
  return (
    <Row>
      <Label className={styles.label}>
        <label htmlFor="fileInput">
          <T id="login.form.appdata.label" m="Daemon Data Directory" />:
        </label>
      </Label>
      <Input className={styles.input}>
        <PathBrowseInput
          id="fileInput"
          type="directory"
          required
          value={appdata}
          showErrors={hasFailedAttempt}
          placeholder={formatMessage({
            id: "login.form.appdata.placeholder",
            defaultMessage: "Daemon Data Directory",
          })}
          onChange={(path) => {
            // An emptied path is still passed on, because the parent must learn of it to disable
            // the submit button.
            if (!path) setHasFailedAttempt(true);
            onChange(path);
          }}
        />
      </Input>
    </Row>
  );
};
