/**
 * The bridge's connections to the daemons. The page has only a random key for each client. Every daemon call uses one
 * of the request functions here, which look up the client, check that the call belongs to its service, and turn an
 * error into a record that keeps its status on the way to the page.
 */

import type { SecureContextOptions } from "node:tls";
import type { DescMessage, DescMethod, MessageInitShape } from "@bufbuild/protobuf";
import { create, toBinary } from "@bufbuild/protobuf";
import type { ChannelCredentials, Client, ClientDuplexStream, ClientReadableStream } from "@grpc/grpc-js";
import { requireOwnPeer } from "#app/config/ownPeer.ts";
import type { ClientKey, ShimmedError } from "#app/constants/records.ts";
import { errorCode, errorMessage } from "#app/helpers/errors.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import { type PlainRecord, type RawRecord, readPlain, readRaw } from "./plainRecord.ts";

const READY_TIMEOUT_MS = 30_000;

const CLIENT_OPTIONS = {
  // a wallet's history exceeds the default limit of 4 MB
  "grpc.max_receive_message_length": -1,
  // with the default of 64 KB, the daemon would wait for the busy page again and again
  "grpc-node.flow_control_window": 4 * 1024 * 1024,
  // the daemons run on this machine, so a proxy from the environment must not be used
  "grpc.enable_http_proxy": 0,
  // newer versions of Node refuse an IP address as a server name; the certificates are also valid for this name
  "grpc.ssl_target_name_override": "localhost",
};

/** A method of the generated services, with its messages' types. */
export type Method<
  Input extends DescMessage,
  Output extends DescMessage,
  Kind extends DescMethod["methodKind"],
> = DescMethod & {
  input: Input;
  output: Output;
  methodKind: Kind;
};

type Identity = Pick<SecureContextOptions, "ca" | "key" | "cert">;

/**
 * Another user who takes a connection over can't read it, but hold back a payment that has already been reported as failed.
 */
const onlyToOwnPrograms = (credentials: ChannelCredentials): ChannelCredentials => {
  const createConnector = credentials._createSecureConnector.bind(credentials);
  credentials._createSecureConnector = (...args) => {
    const connector = createConnector(...args);
    const secure = connector.connect.bind(connector);
    connector.connect = async (socket) => {
      // without a listener, a daemon that is killed in the meantime would be an uncaught error
      await requireOwnPeer(socket.on("error", () => {}));
      return secure(socket);
    };
    return connector;
  };
  return credentials;
};

/**
 * Opens a client of one service of a daemon on this machine, and waits until it is connected. Only certificates in `ca` are
 * trusted; `metadata` is sent with every call, including streams.
 */
export const connect = async (
  service: string,
  port: string | number,
  identity: Identity,
  metadata?: Record<string, string>,
): Promise<ClientKey> => {
  // loaded lazily: it is slow to load, and the page starts long before it needs a daemon
  const [{ Client, credentials, Metadata }, { createSecureContext }] = await Promise.all([
    import("@grpc/grpc-js"),
    import("node:tls"),
  ]);
  const tls = onlyToOwnPrograms(
    credentials.createFromSecureContext(createSecureContext({ ...identity, ciphers: "HIGH+ECDSA" })),
  );
  const withMetadata = (headers: Record<string, string>) =>
    credentials.combineChannelCredentials(
      tls,
      credentials.createFromMetadataGenerator((_options, done) => done(null, Metadata.fromHttp2Headers(headers))),
    );
  // for a name, a name server would be asked for settings, and could have each call sent five times
  const client = new Client(`127.0.0.1:${port}`, metadata ? withMetadata(metadata) : tls, CLIENT_OPTIONS);
  return new Promise((resolve, reject) => {
    client.waitForReady(Date.now() + READY_TIMEOUT_MS, (error) => {
      if (!error) return resolve(trackClient(client, service, (other) => connect(other, port, identity, metadata)));
      client.close();
      reject(error);
    });
  });
};

type TrackedClient = {
  client: Client;
  service: string;
  /** Opens another service of the same daemon. */
  open?: (service: string) => Promise<ClientKey>;
  opened: Map<string, Promise<ClientKey>>;
};

const clients = new Map<ClientKey, TrackedClient | "closed">();

export const trackClient = (client: Client, service: string, open?: TrackedClient["open"]): ClientKey => {
  const key = makeRandomString(32);
  clients.set(key, { client, service, open, opened: new Map() });
  return key;
};

/**
 * Opens another service of the daemon to which the key's client belongs, where the page must not choose the daemon
 * itself.
 */
export const sameDaemonClient = (key: ClientKey, service: string, other: string): Promise<ClientKey> => {
  getClient(key, service);
  const { open, opened } = clients.get(key) as TrackedClient;
  const known = opened.get(other);
  if (known) return known;
  if (!open) throw new Error(`${other} can't be reached through this connection`);
  const opening = open(other);
  opened.set(other, opening);
  opening.catch(() => opened.delete(other));
  return opening;
};

/** Returns the client for a key; throws if the call belongs to another service. */
export const getClient = (key: ClientKey, service: string): Client => {
  const found = clients.get(key);
  if (!found) throw new Error("No daemon connection is known by this key");
  if (found === "closed") throw new Error("This daemon connection was closed with its wallet");
  if (found.service !== service) throw new Error(`A connection to ${found.service} cannot call ${service}`);
  return found.client;
};

/** Closes one client; its key is invalid from then on. */
export const closeClient = (key: ClientKey) => {
  const tracked = clients.get(key);
  if (!tracked || tracked === "closed") return;
  clients.set(key, "closed");
  tracked.client.close();
};

/** Closes all clients of one daemon, named by the package of its services; their keys are invalid from then on. */
export const closeClients = (daemonPackage: string) => {
  for (const [key, tracked] of clients) {
    if (tracked !== "closed" && tracked.service.startsWith(`${daemonPackage}.`)) closeClient(key);
  }
};

/** Converts an error for the page. Its text stays complete, because callers search it for the daemon's phrases. */
export const shimError = (error: unknown): ShimmedError => {
  const text = errorMessage(error);
  const code = errorCode(error);
  return { ...(typeof code === "number" && { code }), toString: () => text };
};

const path = (method: DescMethod) => `/${method.parent.typeName}/${method.name}`;

const serializer =
  <Input extends DescMessage>(input: Input) =>
  (request: MessageInitShape<Input>) => {
    const bytes = toBinary(input, create(input, request));
    return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  };

const unary = <Input extends DescMessage, Output extends DescMessage, Answer, Result>(
  key: ClientKey,
  method: Method<Input, Output, "unary">,
  request: MessageInitShape<Input>,
  read: (bytes: Buffer) => Answer,
  map: (answer: Answer) => Result,
) =>
  new Promise<Result>((resolve, reject) => {
    const client = getClient(key, method.parent.typeName);
    client.makeUnaryRequest(path(method), serializer(method.input), read, request, (error, answer) => {
      if (error) return reject(shimError(error));
      try {
        resolve(map(answer as Answer));
      } catch (fault) {
        reject(fault);
      }
    });
  });

/** A unary call whose answer is converted by `map`; byte fields are not converted before. */
export const mappedRequest = <Input extends DescMessage, Output extends DescMessage, Result>(
  key: ClientKey,
  method: Method<Input, Output, "unary">,
  request: MessageInitShape<Input>,
  map: (answer: RawRecord<Output>) => Result,
): Promise<Result> => unary(key, method, request, (bytes) => readRaw(method.output, bytes), map);

/** A unary call that returns the answer as a plain record. */
export const simpleRequest = <Input extends DescMessage, Output extends DescMessage>(
  key: ClientKey,
  method: Method<Input, Output, "unary">,
  request: MessageInitShape<Input>,
): Promise<PlainRecord<Output>> =>
  unary(
    key,
    method,
    request,
    (bytes) => readPlain(method.output, bytes),
    (answer) => answer,
  );

/** Starts a server stream, whose messages are decoded by `read`. */
export const startStream = <Input extends DescMessage, Output extends DescMessage, Data>(
  key: ClientKey,
  method: Method<Input, Output, "server_streaming">,
  request: MessageInitShape<Input>,
  read: (schema: Output, bytes: Buffer) => Data,
): ClientReadableStream<Data> =>
  getClient(key, method.parent.typeName).makeServerStreamRequest(
    path(method),
    serializer(method.input),
    (bytes: Buffer) => read(method.output, bytes),
    request,
  );

/** Starts a bidirectional stream. */
export const startDuplexStream = <Input extends DescMessage, Output extends DescMessage>(
  key: ClientKey,
  method: Method<Input, Output, "bidi_streaming">,
): ClientDuplexStream<MessageInitShape<Input>, PlainRecord<Output>> =>
  getClient(key, method.parent.typeName).makeBidiStreamRequest(
    path(method),
    serializer(method.input),
    (bytes: Buffer) => readPlain(method.output, bytes),
  );
