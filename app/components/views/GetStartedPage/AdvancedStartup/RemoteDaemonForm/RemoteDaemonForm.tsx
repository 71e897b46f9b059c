/*
 * Renders one labelled input for each connection setting and keeps no copy of the values: they
 * come in through `credentials`, and each edit goes out through `onChange`. The only local state
 * is the set of fields that were emptied at some time, which decides where errors may show.
 * `change` is the single path for edits, whether they come from a text event or from the path
 * picker.
 */
import { type ReactNode, useState } from "react";
import { useIntl } from "react-intl";
import { PasswordInput, PathBrowseInput, TextInput } from "#app/components/inputs/index.ts";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { T } from "#app/i18n/T.tsx";
import { Input, Label, Row } from "../../helpers/index.ts";

type Field = keyof DaemonRpcCredentials;

type Props = { credentials: DaemonRpcCredentials; onChange: (changed: Partial<DaemonRpcCredentials>) => void };

/** Address and credentials of a remote full node. */
export const RemoteDaemonForm = ({ credentials, onChange }: Props) => {
  const { formatMessage } = useIntl();
  // A field enters this set when it is first emptied and stays in it, so an untouched form shows
  // no errors even though its inputs are required.
  const [emptied, setEmptied] = useState<ReadonlySet<Field>>(new Set());

  const change = (field: Field, typed: string) => {
    // A new set is built because React skips the render when the state is the same object.
    if (!typed) setEmptied(new Set([...emptied, field]));
    // Sends only the edited field, for example `{ rpc_port: "9110" }`, so the receiver has to
    // merge it into the other credentials.
    onChange({ [field]: typed });
  };
  const propsOf = (field: Field, id: string) => ({
    id,
    required: true,
    value: credentials[field],
    showErrors: emptied.has(field),
  });
  // Text inputs pass a DOM event, while the path input passes the path itself and so uses
  // `propsOf` directly.
  const textProps = (field: Field, id: string) => ({
    ...propsOf(field, id),
    onChange: ({ target }: { target: HTMLInputElement }) => change(field, target.value),
  });
  // `id` must equal the id given to the input, or the label is not tied to it.
  const row = (id: string, label: ReactNode, input: ReactNode) => (
    <Row>
      <Label>
        <label htmlFor={id}>{label}</label>
      </Label>
      <Input>{input}</Input>
    </Row>
  );

  return (
    <>
      {row(
        "rpc-user",
        <T id="advanced.remote.rpcuser" m="RPC User" />,
        <TextInput
          {...textProps("rpc_user", "rpc-user")}
          placeholder={formatMessage({ id: "login.form.rpcuser.placeholder", defaultMessage: "RPC Username" })}
        />,
      )}
      {row(
        "rpc-pass",
        <T id="advanced.remote.rpcpass" m="RPC Password" />,
        <PasswordInput
          {...textProps("rpc_pass", "rpc-pass")}
          placeholder={formatMessage({ id: "login.form.rpcpassword.placeholder", defaultMessage: "RPC Password" })}
        />,
      )}
      {row(
        "rpc-cert",
        <T id="advanced.remote.rpccert" m="RPC Cert Path" />,
        <PathBrowseInput
          {...propsOf("rpc_cert", "rpc-cert")}
          type="file"
          onChange={(path) => change("rpc_cert", path)}
          placeholder={formatMessage({ id: "login.form.rpccert.placeholder.", defaultMessage: "RPC Certificate path" })}
        />,
      )}
      {row(
        "rpc-host",
        <T id="advanced.remote.rpchost" m="RPC Host" />,
        <TextInput
          {...textProps("rpc_host", "rpc-host")}
          placeholder={formatMessage({ id: "login.form.rpchost.placeholder.", defaultMessage: "RPC Host" })}
        />,
      )}
      {row(
        "rpc-port",
        <T id="advanced.remote.rpcport" m="RPC Port" />,
        <TextInput
          {...textProps("rpc_port", "rpc-port")}
          placeholder={formatMessage({ id: "login.form.rpcport.placeholder.", defaultMessage: "RPC Port" })}
        />,
      )}
    </>
  );
};
