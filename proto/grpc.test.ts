/*
 * Runs a real gRPC server and client in one process, so that requests and responses pass through
 * both directions of the generated method table. The server must be bound before the client is
 * created, because its port is known only then. The test shares both, and they are closed after
 * it.
 */
import { create } from "@bufbuild/protobuf";
import type { UntypedServiceImplementation } from "@grpc/grpc-js";
import { credentials, Server, ServerCredentials, status } from "@grpc/grpc-js";
import { afterAll, beforeAll, expect, it } from "vitest";
import { BestBlockResponseSchema, WalletService } from "./gen/walletrpc_pb.ts";
import type { ServiceClient, ServiceHandlers } from "./grpc.ts";
import { createClient, serviceDefinition } from "./grpc.ts";

const insecure = ServerCredentials.createInsecure();
const server = new Server();
let client: ServiceClient<typeof WalletService>;

beforeAll(async () => {
  const handlers: Partial<ServiceHandlers<typeof WalletService>> = {
    bestBlock: (_call, done) =>
      done(null, create(BestBlockResponseSchema, { height: 7, hash: new Uint8Array([1, 2]) })),
    balance: (call, done) => done({ code: status.NOT_FOUND, details: `no account ${call.request.accountNumber}` }),
    // Streams the heights from the requested one up to 2, then ends: a start at 1 gives 1 and 2.
    rescan: (call) => {
      for (let height = call.request.beginHeight; height < 3; height++) call.write({ rescannedThrough: height });
      call.end();
    },
  };
  server.addService(serviceDefinition(WalletService), handlers as UntypedServiceImplementation);
  // Port 0 lets the system choose a free port, so that parallel runs do not collide.
  const port = await new Promise<number>((resolve, reject) =>
    server.bindAsync("127.0.0.1:0", insecure, (error, bound) => (error ? reject(error) : resolve(bound))),
  );
  client = createClient(WalletService, `127.0.0.1:${port}`, credentials.createInsecure());
});

afterAll(() => {
  client.close();
  server.forceShutdown();
});

it("carries unary calls, their failures and streams in the generated types", async () => {
  // The error is ignored: a failed call resolves to `undefined`, which fails the expectation
  // below.
  const best = await new Promise((resolve) => client.bestBlock({}, (_error, response) => resolve(response)));
  expect(best).toMatchObject({ height: 7, hash: Buffer.from([1, 2]) });

  // `resolve` stands in the place of `done` and so receives its first argument, the error.
  const error = await new Promise((resolve) => client.balance({ accountNumber: 5 }, resolve));
  expect(error).toMatchObject({ code: status.NOT_FOUND, message: "5 NOT_FOUND: no account 5" });

  const heights: number[] = [];
  for await (const { rescannedThrough } of client.rescan({ beginHeight: 1 })) heights.push(rescannedThrough);
  expect(heights).toEqual([1, 2]);
});
