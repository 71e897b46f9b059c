/*
 * Draws the startup choice between a remote node and another local data directory, with the
 * matching submit button and a way to skip both. It keeps no form state: values come in as props
 * and edits go back through callbacks. One flag, sideActive, selects both the form and its button,
 * so the two can't disagree.
 */
import { useId } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { Toggle } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { ButtonsBar, ContentContainer, FormContainer } from "../../helpers/index.ts";
import { LoaderTitleMsg } from "../../messages/index.ts";
import { AppDataForm } from "../AppDataForm/AppDataForm.tsx";
import { RemoteDaemonForm } from "../RemoteDaemonForm/RemoteDaemonForm.tsx";
import styles from "./Form.module.css";

type Props = {
  /** The form for a remote node, or for the directory of a local one. */
  sideActive: boolean;
  /**
   * The parent flips sideActive. It also holds the values of both forms, so switching back and
   * forth loses nothing.
   */
  onFormModeToggle: () => void;
  credentials: DaemonRpcCredentials;
  /**
   * Gets only the changed fields, which the parent merges into the rest.
   */
  onChangeCredentials: (changed: Partial<DaemonRpcCredentials>) => void;
  appdata: string;
  onChangeAppdata: (path: string) => void;
  /**
   * Called only when all the credentials are non-empty. With four fields filled and rpc_port still
   * "", every(Boolean) is false and the button stays disabled.
   */
  onSubmitRemoteForm: () => void;
  onSubmitAppDataForm: () => void;
  /**
   * Available at any time, whatever the forms contain.
   */
  skipAdvancedDaemon: () => void;
};

/**
 * The rest pattern collects the callbacks in on. The toggle shows the opposite of sideActive: it
 * is off for the remote form and on for the local directory.
 */
export const AdvancedBody = ({ sideActive, credentials, appdata, ...on }: Props) => {
  // Ties the label to the toggle, with an id that is unique even if the form is drawn twice.
  const toggleId = useId();
  return (
    <>
      <ContentContainer>
        <h1 className={styles.title}>
          <LoaderTitleMsg />
        </h1>
      </ContentContainer>
      <FormContainer>
        <p className={styles.advancedDesc}>
          <T
            id="login.form.advanced.desc"
            m="Complete one of the following forms to start Quelmont according to your local setup."
          />
        </p>
        <div className={styles.toggleWrapper}>
          <Toggle id={toggleId} toggled={!sideActive} onToggle={on.onFormModeToggle} />
          <label htmlFor={toggleId} className={styles.toggleLabel}>
            Different Local Daemon Location
          </label>
        </div>
        <div className={styles.togglable}>
          {sideActive ? (
            <RemoteDaemonForm credentials={credentials} onChange={on.onChangeCredentials} />
          ) : (
            <AppDataForm appdata={appdata} onChange={on.onChangeAppdata} />
          )}
        </div>
        <ButtonsBar>
          <InvisibleButton onClick={on.skipAdvancedDaemon}>
            <T id="advancedStartup.skip" m="Skip" />
          </InvisibleButton>
          {sideActive ? (
            <KeyBlueButton disabled={!Object.values(credentials).every(Boolean)} onClick={on.onSubmitRemoteForm}>
              <T id="login.form.connect.button" m="Use Remote Daemon" />
            </KeyBlueButton>
          ) : (
            <KeyBlueButton disabled={!appdata} onClick={on.onSubmitAppDataForm}>
              <T id="login.form.appdata.button" m="Start AppData Daemon" />
            </KeyBlueButton>
          )}
        </ButtonsBar>
      </FormContainer>
    </>
  );
};
