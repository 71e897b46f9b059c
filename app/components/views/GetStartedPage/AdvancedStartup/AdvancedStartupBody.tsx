/*
 * Keeps the values of both startup forms and submits the chosen one. Each submission confirms the
 * path, stores the values and only then hands them to the parent; skipping calls onStartDaemon and
 * stores nothing.
 */
import { useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { fs, wallet } from "#app/bridge.ts";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { AdvancedBody } from "./Form/Form.tsx";

type Props = {
  submitRemoteCredentials: (credentials: DaemonRpcCredentials) => void;
  submitAppdata: (appdata: string) => void;
  /** Starts the default node. */
  onStartDaemon: () => void;
};

/**
 * Gives each field an empty string, so the inputs have a value and the form can tell which ones
 * are unfilled.
 */
const noCredentials: DaemonRpcCredentials = { rpc_user: "", rpc_pass: "", rpc_cert: "", rpc_host: "", rpc_port: "" };

/**
 * Asks for the full node's address or data directory, before anything starts. The values are stored for the next start.
 */
export const AdvancedStartupBody = ({ submitRemoteCredentials, submitAppdata, onStartDaemon }: Props) => {
  const [sideActive, setSideActive] = useState(true);
  // Stored values are spread last and replace the blanks. The function form reads them on the
  // first render only.
  const [credentials, setCredentials] = useState(() => ({ ...noCredentials, ...wallet.getRemoteCredentials() }));
  const [appdata, setAppdata] = useState(() => wallet.getAppdataPath() ?? "");

  const submitRemoteForm = async () => {
    const { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port } = credentials;
    // Must come before the store is written: if it rejects, nothing is saved or submitted. The
    // certificate is the only credential that is a path.
    await fs.confirmPath(rpc_cert, "read");
    wallet.setRemoteCredentials(rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port);
    submitRemoteCredentials(credentials);
  };
  const submitAppDataForm = async () => {
    // The same order as above, but the directory is confirmed as node data.
    await fs.confirmPath(appdata, "nodeData");
    wallet.setAppdataPath(appdata);
    submitAppdata(appdata);
  };
  return (
    <AdvancedBody
      {...{ sideActive, credentials, appdata }}
      onFormModeToggle={() => setSideActive(!sideActive)}
      onChangeCredentials={(changed) => setCredentials({ ...credentials, ...changed })}
      onChangeAppdata={setAppdata}
      onSubmitRemoteForm={() => runInBackground(submitRemoteForm())}
      onSubmitAppDataForm={() => runInBackground(submitAppDataForm())}
      skipAdvancedDaemon={onStartDaemon}
    />
  );
};
