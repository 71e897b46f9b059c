import { useState } from "react";
import { wallet } from "#app/bridge.ts";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { AdvancedBody } from "./Form/Form.tsx";

type Props = {
  submitRemoteCredentials: (credentials: DaemonRpcCredentials) => void;
  submitAppdata: (appdata: string) => void;
  /** Starts the default node. */
  onStartDaemon: () => void;
};

const noCredentials: DaemonRpcCredentials = { rpc_user: "", rpc_pass: "", rpc_cert: "", rpc_host: "", rpc_port: "" };

/**
 * Asks for the full node's address or data directory, before anything starts. The values are stored for the next start.
 */
export const AdvancedStartupBody = ({ submitRemoteCredentials, submitAppdata, onStartDaemon }: Props) => {
  const [sideActive, setSideActive] = useState(true);
  const [credentials, setCredentials] = useState(() => ({ ...noCredentials, ...wallet.getRemoteCredentials() }));
  const [appdata, setAppdata] = useState(() => wallet.getAppdataPath() ?? "");
  return (
    <AdvancedBody
      {...{ sideActive, credentials, appdata }}
      onFormModeToggle={() => setSideActive(!sideActive)}
      onChangeCredentials={(changed) => setCredentials({ ...credentials, ...changed })}
      onChangeAppdata={setAppdata}
      onSubmitRemoteForm={() => {
        const { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port } = credentials;
        wallet.setRemoteCredentials(rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port);
        submitRemoteCredentials(credentials);
      }}
      onSubmitAppDataForm={() => {
        wallet.setAppdataPath(appdata);
        submitAppdata(appdata);
      }}
      skipAdvancedDaemon={onStartDaemon}
    />
  );
};
