/** A plain gRPC client for a running wallet daemon, for tests and benchmarks: calls methods by service and name. */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { DescService } from "@bufbuild/protobuf";
import type { Client, ClientReadableStream, ServiceError } from "@grpc/grpc-js";
import { credentials } from "@grpc/grpc-js";
import type { Methods, RequestInit, Response } from "#proto/grpc.ts";
import { createClient } from "#proto/grpc.ts";

/**
 * Maps each streaming method to its own name and the others to `never`, which disappears when the
 * result is indexed by all keys. `UnaryNames` is the remainder, so `call` and `stream` each reject
 * the other's methods at compile time.
 */
type StreamingNames<S> = {
  [K in keyof Methods<S>]: Methods<S>[K] extends { methodKind: "server_streaming" } ? K : never;
}[keyof Methods<S>];
type UnaryNames<S> = Exclude<keyof Methods<S>, StreamingNames<S>>;

export type TestClient = {
  call<S extends DescService, K extends UnaryNames<S>>(
    service: S,
    method: K,
    request?: RequestInit<Methods<S>[K]>,
  ): Promise<Response<Methods<S>[K]>>;
  stream<S extends DescService, K extends StreamingNames<S>>(
    service: S,
    method: K,
    request?: RequestInit<Methods<S>[K]>,
  ): ClientReadableStream<Response<Methods<S>[K]>>;
  close(): void;
};

/** `clientCertificate` is the PEM text that the daemon issued; without it, the client sends no certificate. */
export const connectTo = (appdata: string, address: string, clientCertificate?: string): TestClient => {
  // The same text serves as private key and as certificate chain, so it must contain both.
  // `createSsl` takes both or neither, hence `null` for the two without a certificate.
  const identity = clientCertificate ? Buffer.from(clientCertificate) : null;
  // Trusts the certificate in the wallet's directory, which must exist by now: a missing file
  // throws here.
  const channel = credentials.createSsl(readFileSync(join(appdata, "rpc.cert")), identity, identity);
  const clients = new Map<string, Client>();
  // Creates one client for each service at its first use and keeps it for later calls and for
  // `close`. The method is bound because it needs its client as `this` once it is detached.
  const function_ = (service: DescService, method: PropertyKey) => {
    let client = clients.get(service.typeName);
    if (!client) {
      client = createClient(service, address, channel);
      clients.set(service.typeName, client);
    }
    return (client as unknown as Record<PropertyKey, (...args: unknown[]) => unknown>)[method].bind(client);
  };
  return {
    call: (service, method, request) =>
      new Promise((resolve, reject) => {
        const done = (error: ServiceError | null, response: unknown): void =>
          error ? reject(error) : resolve(response as Awaited<ReturnType<TestClient["call"]>> as never);
        function_(service, method)(request ?? {}, done);
      }),
    // Returns at once; a failure arrives as the stream's "error" event, not as an exception or
    // rejection as in `call`.
    stream: (service, method, request) => function_(service, method)(request ?? {}) as never,
    close: () => {
      for (const client of clients.values()) client.close();
    },
  };
};
