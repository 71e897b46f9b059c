// Converts a generated service description into the method table that `@grpc/grpc-js`
// needs for clients and servers. Like in the generated code, method names begin with a
// lower-case letter (`bestBlock`).
import type { DescMessage, DescMethod, DescService, MessageInitShape, MessageShape } from "@bufbuild/protobuf";
import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import type { GenService } from "@bufbuild/protobuf/codegenv2";
import type {
  CallOptions,
  ChannelCredentials,
  Client,
  ClientDuplexStream,
  ClientReadableStream,
  ClientUnaryCall,
  handleServerStreamingCall,
  handleUnaryCall,
  Metadata,
  MethodDefinition,
  ServiceDefinition,
  ServiceError,
} from "@grpc/grpc-js";
import { makeGenericClientConstructor } from "@grpc/grpc-js";

/** The methods of service `S` by name, with their request and response types. */
export type Methods<S> = S extends GenService<infer M> ? M : never;
export type RequestInit<M> = M extends { input: infer I extends DescMessage } ? MessageInitShape<I> : never;
export type Request<M> = M extends { input: infer I extends DescMessage } ? MessageShape<I> : never;
export type ResponseInit<M> = M extends { output: infer O extends DescMessage } ? MessageInitShape<O> : never;
export type Response<M> = M extends { output: infer O extends DescMessage } ? MessageShape<O> : never;

type Done<T> = (error: ServiceError | null, response?: T) => void;

/** A client of service `S`: requests may be plain objects, responses are generated messages. */
export type ServiceClient<S> = Client & {
  [K in keyof Methods<S>]: Methods<S>[K] extends { methodKind: "server_streaming" }
    ? (
        request: RequestInit<Methods<S>[K]>,
        metadata?: Metadata | Partial<CallOptions>,
        options?: Partial<CallOptions>,
      ) => ClientReadableStream<Response<Methods<S>[K]>>
    : Methods<S>[K] extends { methodKind: "bidi_streaming" }
      ? () => ClientDuplexStream<RequestInit<Methods<S>[K]>, Response<Methods<S>[K]>>
      : {
          (request: RequestInit<Methods<S>[K]>, done: Done<Response<Methods<S>[K]>>): ClientUnaryCall;
          (
            request: RequestInit<Methods<S>[K]>,
            options: Partial<CallOptions>,
            done: Done<Response<Methods<S>[K]>>,
          ): ClientUnaryCall;
          (
            request: RequestInit<Methods<S>[K]>,
            metadata: Metadata,
            options: Partial<CallOptions>,
            done: Done<Response<Methods<S>[K]>>,
          ): ClientUnaryCall;
        };
};

/** The handlers that a server needs for service `S`; a response may be a plain object. */
export type ServiceHandlers<S> = {
  [K in keyof Methods<S>]: Methods<S>[K] extends { methodKind: "server_streaming" }
    ? handleServerStreamingCall<Request<Methods<S>[K]>, ResponseInit<Methods<S>[K]>>
    : handleUnaryCall<Request<Methods<S>[K]>, ResponseInit<Methods<S>[K]>>;
};

// an already built message passes through `create` unchanged
const serialize =
  <D extends DescMessage>(schema: D) =>
  (value: MessageInitShape<D>): Buffer => {
    const bytes = toBinary(schema, create(schema, value));
    return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  };

const deserialize =
  <D extends DescMessage>(schema: D) =>
  (bytes: Buffer): MessageShape<D> =>
    fromBinary(schema, bytes);

const methodDefinition = (
  method: DescMethod,
): MethodDefinition<MessageInitShape<DescMessage>, MessageInitShape<DescMessage>> => ({
  path: `/${method.parent.typeName}/${method.name}`,
  requestStream: method.methodKind === "client_streaming" || method.methodKind === "bidi_streaming",
  responseStream: method.methodKind === "server_streaming" || method.methodKind === "bidi_streaming",
  requestSerialize: serialize(method.input),
  requestDeserialize: deserialize(method.input),
  responseSerialize: serialize(method.output),
  responseDeserialize: deserialize(method.output),
  originalName: method.localName,
});

/** The method table of a service, for `server.addService` and for client constructors. */
export const serviceDefinition = (service: DescService): ServiceDefinition =>
  Object.fromEntries(service.methods.map((method) => [method.localName, methodDefinition(method)]));

/** Creates a client of `service`; it connects at the first call or at `waitForReady`. */
export const createClient = <S extends DescService>(
  service: S,
  target: string,
  credentials: ChannelCredentials,
): ServiceClient<S> => {
  const ClientOfService = makeGenericClientConstructor(serviceDefinition(service), service.typeName);
  const options = {
    // a wallet's history exceeds the default limit of 4 MB
    "grpc.max_receive_message_length": -1,
    // newer versions of Node refuse an IP address as a server name; the certificates are also valid for this name
    "grpc.ssl_target_name_override": "localhost",
  };
  return new ClientOfService(target, credentials, options) as unknown as ServiceClient<S>;
};
